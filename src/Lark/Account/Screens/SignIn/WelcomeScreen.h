#pragma once

#include <functional>
#include <string>

#include "Core/Task.h"
#include "Lark/Base/Gender.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Account {

// Greets a user who has just signed in or registered. The home page's tour can follow it.
class WelcomeScreen : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(Gender gender, bool showOnboarding);
    // For the home page: whether a link has led away from the greeting before the tour. True once.
    static bool TakeMissedTour();

private:
    Task<> Setup(Gender gender);
    static void ResetPosition(Stage::Node* rect);
    void SlideAlignment(Stage::Node* rect, std::function<void()> onComplete);
    Task<> DelaydClose();
    void Close();

    Handle<Stage::Node> _titleRect;
    Handle<Stage::Node> _subTitleRect;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subtitle;
    std::string _titleTerm;
    std::string _subtitleTerm;
    float _animationDuration = 0.8f;
    int _closingDelay = 1200; // Milliseconds.
};

}
