#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Label;
class ScrollView;

}

namespace Lark::Controls {

class OnboardingBubble;

// Leads a newcomer through a page that scrolls: a bubble explains one part after the other, which is scrolled into view
// and left bright. Meanwhile the page takes no touches. Any navigation and the back key end it.
class PageTour final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Step {
        Handle<Stage::Node> Target; // A step whose target doesn't show is left out.
        std::string TextTerm;
        std::string TitleTerm; // With a title comes a counter, "1/3".
        std::string Icon;
        std::function<void()> OnNext;
    };
    struct Plan {
        Handle<Stage::ScrollView> Scroll;
        std::vector<Step> Steps;
        int StartDelay = 0; // Milliseconds.
        std::function<void()> OnClose; // Once, however it ends.
    };
    static void Show(Plan plan);

private:
    void OnCreate() override;
    void OnDisable() override;

    Task<> Start();
    float ScrollOffsetFor(Stage::Node const& target) const;
    void OnEnterStep(int index);
    void ScrollTo(float offset);
    void OnClick_Next();
    Task<> Finish();

    Handle<OnboardingBubble> _bubble;
    Handle<Stage::Label> _icon;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _pageProgress;
    float _animTime = 0.3f;

    Plan _plan;
    int _stepIndex = 0;
    Stage::LatestLoad _wait{this, Stage::LatestLoad::Until::Released};
    Stage::TweenSlot _scrolling;
    Subscription _navigation;
};

}
