/*
 * Declares the overlay whose only public way in is the static TryOpen, which leads through the
 * queue to Open and then to Setup on the instance. The instance ends with Close, reached from the
 * back key, a change of user or the template. Between the two, the cards, the user id and the
 * history subscription make up its state.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class SlideAnimationComponent;

}

namespace Lark::Stage {

class CanvasGroup;
class Graphic;
class Label;
class LayoutElement;

}

namespace Lark::Achievements {

class AchievementCardElement;

// The sheet over the home page with the achievements that wait to be collected. Each is offered once in a session.
class AchievementsEarnedOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Static because no overlay exists yet at this point. Open creates or reuses one only when
    // there is something to show.
    static Task<> TryOpen(int64_t userId, bool forceRefresh); // Through the ActionQueue.

    // The back key does not go through the default closing. It arrives at
    // OnBackNavigationRequested, where Close also frees the action queue.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { Close(); }

private:
    static Task<> Open(int64_t userId);
    void Setup(int64_t userId, std::vector<Achievement> const& achievements);
    void ShowCards(std::vector<Achievement> const& achievements);
    Task<> RefreshCards();
    void OnHistoryUpdated(std::string const& uri);
    void SetLocked(bool isLocked);
    Task<> OnClick_CollectAll();
    void OnClick_Dismiss();
    void Close();

    Handle<Controls::SlideAnimationComponent> _slideAnimation;
    Handle<Stage::CanvasGroup> _controls;
    Handle<Stage::Label> _title;
    Handle<Stage::Node> _collectAllButtonContainer;
    Handle<Stage::Graphic> _bottomButtonBackground;
    Handle<Stage::Label> _bottomButtonText;
    Stage::Color _bottomButtonNormalColor;
    Stage::Color _bottomButtonDoneColor;
    Stage::Color _bottomButtonTextColor;
    Stage::Color _bottomButtonTextColorDone;
    Handle<AchievementCardElement> _achievementCardTemplate;
    Handle<Stage::Node> _achievementCardsContainer;
    Handle<Stage::LayoutElement> _achievementCardsContainerLayoutElement;
    // Starting values for the container height. Both are listed in Members, so the template can
    // set others.
    float _achievementCardsSingleRowHeight = 625;
    float _achievementCardsMultiRowHeight = 1187;

    // Borrowed from the pool, so they must be released and not just cleared. ShowCards and Close
    // do this.
    std::vector<Handle<AchievementCardElement>> _achievementCards;
    int64_t _userId = 0;
    // Collect animations still to finish. It is reset at the start of each collection's
    // animations.
    int _runningAnimations = 0;
    Subscription _history;
    // Refreshing and collecting each have a load of their own, so one does not take the place of
    // the other.
    Stage::LatestLoad _refresh{this, Stage::LatestLoad::Until::Released};
    Stage::LatestLoad _collecting{this, Stage::LatestLoad::Until::Released};
};

}
