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

private:
    Task<> Setup(Gender gender, bool showOnboarding);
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
    bool _showOnboarding = false;
};

}
