#pragma once

#include <memory>

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DraggablePanel.h"
#include "Lark/Courses/Model/CourseReview.h"
#include "Lark/Courses/Screens/CourseRatingElement.h"
#include "Stage/Text/Label.h"

namespace Lark::Game {

class GameEvent;
class RoundGroup;

}

namespace Lark::Courses {

// After a round, asks for a review of its course, or to bring an old one up to date. At most every 60 days for a course.
class CourseReviewSuggestionOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // False when the round gives no reason to ask. Else it waits its turn among the prompts, and stays away then if the
    // golfer's review is a recent one.
    static bool Enqueue(std::shared_ptr<Game::GameEvent> const& game, std::shared_ptr<Game::RoundGroup> const& group);

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Close(); }

private:
    static Task<> TryOpen(int64_t courseId);
    void OnCreate() override;
    void Open(int64_t courseId, ReviewRatingDataPtr const& ownReview, bool isFirstRound);
    void OnClick_UpdateOrWriteReview(int starAmount);
    void OnClick_UpdateExistingReview() { OnClick_UpdateOrWriteReview(_existingStars); }
    void OnClick_Close();
    void OnClose();

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _description;
    Handle<Controls::DraggablePanel> _draggablePanel;
    Handle<Controls::SlideAnimationComponent> _slideAnimation;
    Handle<CourseRatingElement> _courseRatingElement;
    Handle<Stage::Node> _updateButtonsContainer;

    int64_t _courseId = 0;
    int _existingStars = 0;
    bool _isClosing = false;
};

}
