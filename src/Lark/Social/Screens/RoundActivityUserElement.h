/*
 * Declares a row that shows one round and remembers it for its click handlers.
 */
#pragma once

#include "Lark/Api/Model/RoundActivity.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Play/Screens/Players/PlayerScoreComponent.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// A friend's round in a list: UI/Social/RoundActivityRow. It opens the round, and the picture opens the profile.
class RoundActivityUserElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Can be called again to reuse the row, because each call sets every visible part anew.
    void Setup(Api::RoundActivity const& activity);

private:
    // Both handlers read _activity, so they need an earlier Setup.
    void OnClick_OpenGame();
    void OnClick_OpenProfile();

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _userName;
    Handle<Stage::Node> _favoriteStar;
    Handle<Stage::Label> _gameName;
    Handle<Stage::Label> _infoLabel;
    Handle<Stage::Node> _simulatorIcon;
    Handle<Stage::Box> _thruBG;
    Handle<Stage::Label> _thruIcon;
    Handle<Stage::Label> _thruLabel;
    Handle<Play::PlayerScoreComponent> _score;

    // Kept by value, so clicks do not depend on the caller's object.
    Api::RoundActivity _activity;
};

}
