/*
 * Declares a list row for one participant: Setup takes the participant, whether it is selected and
 * a callback, and a click runs that callback, so the choice itself is kept by the caller.
 */
#pragma once

#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Stage/Component.h"

#include <functional>
#include <vector>

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Play {

// A golfer who can take over a round.
class NewCreatorListElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Results::RoundParticipant const& participant, bool isSelected, std::function<void()> onSelect);

private:
    void OnClick_Select() { _onSelect(); }

    Handle<Media::UserAvatar> _avatar;
    std::vector<Handle<Stage::Node>> _shownWhenSelected;
    std::function<void()> _onSelect;
};

}
