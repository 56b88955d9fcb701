#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Stage/Component.h"

namespace Lark::Api {
template<typename T>
class Pager;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Social {

struct Aggregate;
struct PostReaction;
class ReactionElement;
struct Reactor;

// The types of reactions that were given, and how many in all: resources/UI/Social/ReactionsRow.xml.
class ReactionsRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Null shows nothing.
    void Refresh(Aggregate const* aggregate);
    void Refresh(Api::Pager<Reactor> const* pager); // Shows the kinds of those that are loaded.
    void Refresh(std::vector<PostReaction> const& likes);
    void Reset();

private:
    void Show(int64_t total, std::function<bool(std::string const& type)> const& isGiven);

    Handle<Stage::Label> _reactionCountText;
    std::vector<Handle<ReactionElement>> _reactionElements;
    bool _includeLikesTerm = false;
};

}
