#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Social/Model/Post.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

class UIPagingComponent;

}

namespace Lark::Stage {

class Button;
class CanvasGroup;
class Label;

}

namespace Lark::Media {

class RoundSummaryMediaElement;
class UserAvatar;

// The photos and videos of a round, to swipe through (template UI/Media/Gallery/RoundSummary).
class RoundSummaryMediaWidget final : public Stage::Component {
public:
    static constexpr int ShowEmptyElementDayCount = 14; // For so long it invites the player to add some.

    static MemberTable const& Members();

    // Without populateWidget it takes what has been fetched, and stays on its page.
    void Setup(Game::GameEvent const& game, Game::EventRoundPtr const& round, bool populateWidget, bool isOwnRound);
    void OnClose();

private:
    Task<> PopulateMediaElements(bool forceUpdate);
    void ShowMedia(std::vector<Social::PostPtr> media);
    void SetWidgetElements(int postCount);
    void OnPageChanged();
    Social::PostPtr CurrentPost() const;

    void OnClick_AddMedia();
    void OnClick_ViewProfile();
    void OnClick_ViewLikes();
    void OnClick_ViewComments();
    void OnClick_OpenGallery();

    Handle<Controls::UIPagingComponent> _pagingComponent;
    Handle<Stage::Node> _container;
    Handle<RoundSummaryMediaElement> _mediaElement;
    Handle<Stage::Node> _regularElements;
    Handle<Stage::Node> _emptyElements;
    Handle<UserAvatar> _avatar;
    Handle<Stage::Label> _name;
    Handle<Stage::Button> _profileButton;
    Handle<Stage::CanvasGroup> _pageNumberElement;
    Handle<Stage::Label> _pageNumber;
    Handle<Stage::Node> _pageIndicators;
    Handle<Stage::Label> _likes;
    Handle<Stage::Label> _comments;
    Handle<Stage::Node> _galleryButton;
    Handle<Stage::Node> _addButton;
    float _animationDuration = 0.5f;
    float _pageNumberFadeDelay = 2;

    int64_t _roundId = 0;
    bool _isOwnRound = false;
    bool _roundTooOldForNewMedia = false;
    std::vector<Social::PostPtr> _media;
    Subscription _feedChanged;
    Subscription _mediaChanged;
    Stage::TweenSlot _pageNumberFade;
    Stage::LatestLoad _load{this};
};

}
