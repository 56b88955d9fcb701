#pragma once

#include "Lark/Api/Model/RoundActivity.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Play/Screens/Players/PlayerScoreComponent.h"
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
    void Setup(Api::RoundActivity const& activity, Api::RoundActivity const* previous, Api::RoundActivity const* next);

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

    Api::RoundActivity _activity;
};

}
