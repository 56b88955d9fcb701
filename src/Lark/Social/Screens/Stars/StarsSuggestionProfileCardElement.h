#pragma once

#include <functional>

#include "Core/EnumNames.h"
#include "Core/Task.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Social/Screens/Stars/StarSuggestionScrollSnapper.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenSlot.h"

namespace Lark::Social {

// What a card tells below the name.
enum class LayoutFormat { None, ExpandedClubAndFollowers, ExpandedClubAndHandicap };
EnumNames const& NamesOf(LayoutFormat);

// A featured player, to follow or to hide: UI/Social/Stars/Card.
class StarsSuggestionProfileCardElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Only a card with `onIgnore` can be hidden. It has gone back to the pool when that is called.
    void Setup(LayoutFormat layoutFormat, Api::User user, StarSuggestionScrollSnapper* snapper = nullptr,
        std::function<void()> onIgnore = {});
    void UpdateStatus();

private:
    Task<> OnClick_FollowUser();
    void OnClick_IgnoreSuggestion();
    void OnClick_ViewProfile();
    void ShowDetails(LayoutFormat layoutFormat);
    void ShowHiding(float share);

    Handle<Media::UserAvatar> _userAvatar; // Shows the name, too.
    Handle<Stage::Label> _homeClubName;
    Handle<Stage::Label> _figureText; // The handicap, or the number of followers.
    Handle<Stage::Button> _followButton;
    Handle<Stage::Box> _followPlate;
    Handle<Stage::Label> _followText;
    Handle<Stage::Node> _ignoreButton;
    Handle<Stage::LayoutElement> _layoutElement;
    Handle<Stage::CanvasGroup> _canvasGroup;
    float _minWidth = 490;
    float _animationTime = 0.3f;
    float _fadeOutTime = 0.1f;

    Api::User _user;
    Handle<StarSuggestionScrollSnapper> _scrollSnapper;
    std::function<void()> _onIgnore;
    Stage::TweenSlot _hiding;
    Stage::LatestLoad _change{this, Stage::LatestLoad::Until::Released};
};

}
