#pragma once

#include <functional>

#include "Lark/Setup/Screens/Formats/GameFormatDetails.h"
#include "Stage/Component.h"

namespace Lark::Tournaments {

// The page with a round's two formats and its contests: UI/Tournaments/Rounds/FormatsPage.
class MultiroundRoundGameFormats final : public Stage::Component {
public:
    struct Options {
        bool IsCreatingRound = false; // Contests have a step of their own then.
        bool CanEdit = false;
        bool CanReplaceFormats = false;
        Setup::GameFormatDetailsElement::OnGameFormatAdjust OnEditGameFormat;
        Setup::GameFormatDetailsElement::OnGameFormatAdjust OnChangeGameFormat;
        std::function<void()> OnEditContests;
    };

    static MemberTable const& Members();

    void Setup(Game::EventRound const& round, Options options);

private:
    void OnClick_EditContests();

    Handle<Setup::GameFormatDetailsElement> _primaryDetails;
    Handle<Setup::GameFormatDetailsElement> _sideDetails;
    Handle<Stage::Node> _contestCard;
    Handle<Stage::Label> _contests;
    Handle<Stage::Node> _editContestsButton;
    Handle<Stage::Label> _editContestsLabel;
    std::function<void()> _editContests;
};

}
