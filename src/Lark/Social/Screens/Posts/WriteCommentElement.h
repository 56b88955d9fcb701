#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Input/UnsentText.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Social/Model/Post.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// The bar at the foot of the post screen, which comments on the post or answers one of its comments. The text and the
// comment that it answers stay until the server has taken it.
class WriteCommentElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // `postTarget` is the comment that is answered. An answer to one of its replies, the `commentTarget`, goes below
    // that comment too, and begins with the name of who wrote the reply, which is sent as a link.
    void Setup(PostPtr post, PostPtr postTarget = {}, PostPtr const& commentTarget = {});
    // Goes on with an answer to one of the post's comments that was begun earlier, unless something is typed already.
    void ResumeAnswer();
    void Reset(); // Discards the text.
    void Close(); // Keeps it for the next time that the same post or comment is commented on.
    Stage::InputField& Input() const { return *_inputField; }

private:
    void OnCreate() override;
    void FollowText();
    Task<> OnClick_Submit();
    void OnClick_RemoveTarget();

    Handle<Stage::InputField> _inputField;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Node> _targetBar;
    Handle<Stage::Label> _targetName;

    Controls::UnsentText _unsent;
    PostPtr _post;
    PostPtr _postTarget;
    PostPtr _commentTarget;
    Stage::LatestLoad _sending{this};
};

}
