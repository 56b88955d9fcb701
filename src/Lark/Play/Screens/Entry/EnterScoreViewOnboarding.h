#pragma once

#include <string>
#include <string_view>

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

class FadeOverlayCutOut;

}

namespace Lark::Maps {

class ScoreEntryGPS;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

class ScoreSheet;

enum class OnboardingState {
    None = -1,
    Scoring = 0,
    ChangeHole = 1,
    Leaderboard = 2,
    Statistics = 3,
    GPS = 4,
    Finished = 5
};
EnumNames const& NamesOf(OnboardingState);

// The hints of score entry for a new golfer: UI/Play/Entry/Onboarding. Each explains one control, and shows once.
class EnterScoreViewOnboarding final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Shows the hint that is due on arriving at this hole, if there is one.
    void TryShowOnboarding(Game::EventRound const& round, Game::RoundGroupPtr const& group, int hole);
    void Close();
    bool IsOnboarding() const
    {
        return _currentState != OnboardingState::None && _currentState != OnboardingState::Finished;
    }

    bool AllowClose() const override { return !IsOnboarding(); }
    void OnBackNavigationRequested() override { Close(); }

private:
    bool TryShowOnStartHole();
    Task<> Show(OnboardingState state, std::string_view trigger);
    Stage::Node* Target() const;
    void PointAt(Stage::Node const& target);
    void StartSwipeHint();

    void OnClick_Next();
    void OnClick_Target();

    Handle<Stage::Node> _inputBlock;
    Handle<Stage::CanvasGroup> _canvas;
    Handle<Controls::FadeOverlayCutOut> _dimmer;
    Handle<Stage::Node> _rect; // The bubble.
    Handle<Stage::Node> _arrowRect;
    Handle<Stage::Label> _text;
    Handle<Stage::Node> _hand;
    Handle<ScoreSheet> _sheet;
    Handle<Stage::Node> _holeScoresRect; // The hole numbers.
    Handle<Stage::Node> _statisticsRect;
    Handle<Maps::ScoreEntryGPS> _gps;
    float _animTime = 0.3f;
    int _startDelay = 850; // Milliseconds.
    float _marginToElements = 69;
    float _handPos = 100;

    OnboardingState _currentState = OnboardingState::None;
    Stage::LatestLoad _showing{this};
    Stage::TweenSlot _fade;
    Stage::TweenSlot _swipe;
};

}
