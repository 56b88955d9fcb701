/*
 * Leads a round's creator through four pages of one overlay to a single answer. Open shows the
 * first page and returns the task from Ask; the other pages are reached through the Setup methods,
 * which share ShowPage for the texts and for switching the nodes. On the selection page
 * SetNewCreator holds the choice and rebuilds the list around it. The flow ends in Answer, with a
 * removal for the user alone, a removal for all, or nothing after a cancel.
 */
#include "Lark/Play/Screens/Rounds/RemoveRoundAsCreatorOverlay.h"

#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Play/Screens/Rounds/NewCreatorListElement.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using Results::RoundRemoval;
using Texts::ScriptLocalization::Get;

// This is a plain function and not a coroutine, so the overlay is up as soon as it is called, even
// before the task is awaited.
Task<std::optional<RoundRemoval>> RemoveRoundAsCreatorOverlay::Open(Results::LegacyRoundPtr round)
{
    auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView<RemoveRoundAsCreatorOverlay>(
        "UI/Elements/RemoveRoundAsCreatorOverlay", /*ignoreStatusBarAndSafeArea=*/true);
    // The round has to be in place before the first page is set up, because ShowPage puts its name
    // into the title.
    overlay->_round = std::move(round);
    overlay->SetupAsInitialActionQuery();
    return overlay->Ask();
}

// The page must be one of the four nodes in the loop below, since each of them that is not the
// given page is switched off.
void RemoveRoundAsCreatorOverlay::ShowPage(
    Handle<Stage::Node> const& page, char const* titleTerm, char const* descriptionTerm)
{
    _title->SetText(Get(titleTerm, "{0}", Texts::Outside(_round->Name)));
    _description->SetText(Get(descriptionTerm));
    // The first page has none before it to go back to.
    _backButton->SetActive(page != _actionQuery);
    for (auto const& other : {_actionQuery, _removeSelfConfirmation, _deleteGameConfirmation, _newCreatorSelection})
        other->SetActive(other == page);
}

void RemoveRoundAsCreatorOverlay::SetupAsInitialActionQuery()
{
    ShowPage(_actionQuery, "RemoveRoundAsCreatorOverlay_Title_1", "RemoveRoundAsCreatorOverlay_Content_1");
}

void RemoveRoundAsCreatorOverlay::SetupAsRemoveSelfConfirmation()
{
    ShowPage(_removeSelfConfirmation, "RemoveRoundAsCreatorOverlay_Title_2", "RemoveRoundAsCreatorOverlay_Content_2");
}

void RemoveRoundAsCreatorOverlay::SetupAsDeleteGameConfirmation()
{
    ShowPage(_deleteGameConfirmation, "RemoveRoundAsCreatorOverlay_Title_3", "RemoveRoundAsCreatorOverlay_Content_3");
}

void RemoveRoundAsCreatorOverlay::SetupNewCreatorSelection()
{
    ShowPage(_newCreatorSelection, "SelectNewOwner", "RemoveRoundAsCreatorOverlay_Content_4");
    // Entering the page starts with nobody chosen, so a choice made on an earlier visit does not
    // linger.
    SetNewCreator(0);
    // Scrolling is done here and not in SetNewCreator, which runs at each tap and would throw the
    // list back to its top.
    _players->ScrollToStart();
}

// Keeps the choice and then rebuilds the rows, so that the mark moves from the old player to the
// new one. Confirming is possible just while somebody is chosen.
void RemoveRoundAsCreatorOverlay::SetNewCreator(int64_t userId)
{
    _newCreatorId = userId;
    _confirmButton->SetInteractable(userId != 0);
    Controls::RowList rows;
    for (auto const& player : _round->WithPlayers) {
        auto const id = player.ProfileId;
        // Temporary players are not offered either. If nobody remains, the list is empty and the
        // confirm button stays disabled.
        if (player.IsTemporary || id == Shell::SignedInUserId()) // A round made from the game lists the golfer too.
            continue;
        // A second tap on the chosen player clears the choice: with 7 chosen, a tap on 7 passes 0
        // and a tap on 9 passes 9. The ids are captured by value because the callback outlives
        // this call.
        rows.Add(_newCreatorListElement, player, id == userId, [=, this] { SetNewCreator(id == userId ? 0 : id); });
    }
    _players->Show(std::move(rows));
}

// Sends the choice as it is held, 0 if nobody was chosen, and leaves IsForAll at its default.
void RemoveRoundAsCreatorOverlay::OnClick_DeleteGameForUser()
{
    Answer(RoundRemoval{.EventId = _round->EventId, .NewCreatorId = _newCreatorId});
}

void RemoveRoundAsCreatorOverlay::DeleteGame() { Answer(RoundRemoval{.EventId = _round->EventId, .IsForAll = true}); }

MemberTable const& RemoveRoundAsCreatorOverlay::Members()
{
    // The Setup methods are listed as handlers too, so a button can change the page by calling one
    // directly.
    static auto const table = MemberTable::Of<RemoveRoundAsCreatorOverlay>({
        Field<&RemoveRoundAsCreatorOverlay::_title>(),
        Field<&RemoveRoundAsCreatorOverlay::_description>(),
        Field<&RemoveRoundAsCreatorOverlay::_backButton>(),
        Field<&RemoveRoundAsCreatorOverlay::_actionQuery>(),
        Field<&RemoveRoundAsCreatorOverlay::_removeSelfConfirmation>(),
        Field<&RemoveRoundAsCreatorOverlay::_deleteGameConfirmation>(),
        Field<&RemoveRoundAsCreatorOverlay::_newCreatorSelection>(),
        Field<&RemoveRoundAsCreatorOverlay::_players>(),
        Field<&RemoveRoundAsCreatorOverlay::_newCreatorListElement>(),
        Field<&RemoveRoundAsCreatorOverlay::_confirmButton>(),
        Handler<&RemoveRoundAsCreatorOverlay::SetupAsInitialActionQuery>(),
        Handler<&RemoveRoundAsCreatorOverlay::SetupAsRemoveSelfConfirmation>(),
        Handler<&RemoveRoundAsCreatorOverlay::SetupAsDeleteGameConfirmation>(),
        Handler<&RemoveRoundAsCreatorOverlay::SetupNewCreatorSelection>(),
        Handler<&RemoveRoundAsCreatorOverlay::OnClick_DeleteGameForUser>(),
        Handler<&RemoveRoundAsCreatorOverlay::DeleteGame>(),
        Handler<&RemoveRoundAsCreatorOverlay::OnClick_Cancel>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RemoveRoundAsCreatorOverlay>("RemoveRoundAsCreatorOverlay");

}
