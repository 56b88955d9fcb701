#pragma once

#include <functional>

#include "Lark/Social/Model/Post.h"
#include "Stage/Node.h"

namespace Lark::Social {

// A view with a comment field, to which its post and its comments hand the keyboard.
class ICommentHost {
public:
    virtual ~ICommentHost() = default;

    struct Answer {
        PostPtr Thread; // The comment below which it is to stand.
        PostPtr Reply; // The reply that it answers, if any.
        Stage::Node* Focus = nullptr; // Is scrolled to.
        std::function<void()> OnCloseKeyboard;
    };

    virtual void StartComment() = 0;
    virtual void StartAnswer(Answer answer) = 0;
};

}
