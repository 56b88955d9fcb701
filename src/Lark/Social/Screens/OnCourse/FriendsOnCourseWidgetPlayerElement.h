#pragma once

#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Play/Screens/Players/PlayerScoreComponent.h"
#include "Lark/Social/Model/RoundActivity.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// A friend in the strip on the home page. The ring shows how much of the round is played, and a band joins those of the
// same round.
class FriendsOnCourseWidgetPlayerElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The neighbours may be null.
    void Setup(RoundActivity const& activity, RoundActivity const* previous, RoundActivity const* next);

private:
    void OnClick_ViewGame();

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _name;
    Handle<Play::PlayerScoreComponent> _score;
    Handle<Stage::Node> _ring;
    Handle<Stage::Arc> _throughProgressImage;
    Handle<Stage::Node> _simulatorIcon;
    Handle<Stage::Box> _bandBefore;
    Handle<Stage::Box> _bandAfter;

    RoundActivity _activity;
};

}
