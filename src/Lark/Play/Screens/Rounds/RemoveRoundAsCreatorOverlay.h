/*
 * Declares an overlay that yields one optional RoundRemoval, which Open gives its caller as a
 * task. The private methods switch pages or answer, and they share two pieces of state: the round
 * in question and the id of the chosen new creator.
 */
#pragma once

#include "Lark/Controls/Overlays/AnswerOverlay.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Lark/Results/Model/RoundRemoval.h"

#include <optional>

namespace Lark::Controls {
class ItemList;
}

namespace Lark::Stage {
class Button;
class Label;
}

namespace Lark::Play {

class NewCreatorListElement;

// Asks the creator of a round with other golfers whether to leave it to a new owner, or to delete it for all.
class RemoveRoundAsCreatorOverlay final : public Controls::AnswerOverlay<std::optional<Results::RoundRemoval>> {
public:
    static MemberTable const& Members();

    static Task<std::optional<Results::RoundRemoval>> Open(Results::LegacyRoundPtr round); // None if cancelled.

private:
    void ShowPage(Handle<Stage::Node> const& page, char const* titleTerm, char const* descriptionTerm);
    void SetupAsInitialActionQuery();
    void SetupAsRemoveSelfConfirmation();
    void SetupAsDeleteGameConfirmation();
    void SetupNewCreatorSelection();
    void SetNewCreator(int64_t userId); // 0 for nobody.
    void OnClick_DeleteGameForUser();
    void DeleteGame();
    void OnClick_Cancel() { Answer(std::nullopt); }

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _description;
    Handle<Stage::Node> _backButton;
    // This node and the next three are the pages; ShowPage activates one and switches the others
    // off.
    Handle<Stage::Node> _actionQuery;
    Handle<Stage::Node> _removeSelfConfirmation;
    Handle<Stage::Node> _deleteGameConfirmation;
    Handle<Stage::Node> _newCreatorSelection;
    Handle<Controls::ItemList> _players;
    Handle<NewCreatorListElement> _newCreatorListElement;
    Handle<Stage::Button> _confirmButton;
    // Set by Open before the first page is shown, and read for the titles, the list of players and
    // the answer.
    Results::LegacyRoundPtr _round;
    // Set back to 0 each time the selection page is entered.
    int64_t _newCreatorId = 0;
};

}
