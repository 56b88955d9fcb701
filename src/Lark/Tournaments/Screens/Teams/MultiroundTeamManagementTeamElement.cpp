/*
 * Draws one team of the list: its header, its places and the swipe that uncovers the delete
 * button. Setup first seats the players by their order, then drops the empty places if the view is
 * read-only, and derives the height and the place elements from what remains. The two callbacks
 * lead back to the owner of the list, which does the renaming's follow-up and the deletion.
 */
#include "Lark/Tournaments/Screens/Teams/MultiroundTeamManagementTeamElement.h"

#include <algorithm>

#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;

namespace {

constexpr float HeaderHeight = 92;
constexpr float RowHeight = 264; // Of two players, with the space below them.

// A player whose order names no free slot takes the first that is left, so that nobody is hidden.
std::vector<PlayerPtr> Seat(std::vector<PlayerPtr> const& players, int teamSize)
{
    // A team may hold more players than teamSize, so the list grows to give everyone a slot.
    std::vector<PlayerPtr> slots(std::max(size_t(teamSize), players.size()));
    std::vector<PlayerPtr> others;
    for (auto const& player : players) {
        // An order of 0 becomes -1 and wraps to a huge index, so it fails the range test and the
        // player is seated later.
        auto const index = size_t(player->Team.Order - 1);
        if (index < slots.size() && !slots[index])
            slots[index] = player;
        else
            others.push_back(player);
    }
    // A free slot is always found, because there are at least as many slots as players and each
    // player takes one.
    for (auto const& player : others)
        *std::ranges::find(slots, nullptr) = player;
    return slots;
}

}

void MultiroundTeamManagementTeamElement::Setup(GameEventPtr const& game, TeamPtr const& team,
    Placement const& placement, int teamSize, std::function<void(bool)> onTyping, std::function<void()> onDelete)
{
    bool const canEdit = placement.IsEditing();
    _onDelete = std::move(onDelete);
    // The element may be filled again for another team, so a swipe left open must not carry over.
    _swipe->ToggleSideContent(/*show=*/false, /*skipAnimation=*/true);
    _swipe->SetEnabled(canEdit);
    _header->Setup(team,
        {.DefaultName = std::string(TeamUtils::TeamName),
            .Color = Shell::ColorManager::GetColor(canEdit ? "CVGREEN" : "CV_TEXT_DARK_GRAY"),
            .OnTyping = canEdit ? std::move(onTyping) : nullptr});

    auto slots = Seat(game->GetPlayersByTeamId(team->Id), teamSize);
    if (!canEdit)
        std::erase(slots, nullptr); // Nobody can take them.
    // Two places share a row, rounded up: 3 or 4 slots make 2 rows, thus 92 + 2 * 264 = 620.
    GetNode()->SetHeight(HeaderHeight + RowHeight * float((slots.size() + 1) / 2));
    for (size_t index = 0; index < _playerElements.size(); ++index) {
        auto& element = *_playerElements[index];
        if (index < slots.size())
            element.Setup(PlayerFacts::Of(slots[index]), {.TeamId = team->Id, .Order = int(index) + 1}, placement);
        else
            element.GetNode()->SetActive(false);
    }
}

void MultiroundTeamManagementTeamElement::OnClick_Delete()
{
    // The owner may ask first and be refused, in which case the row stays and should be closed.
    _swipe->ToggleSideContent(/*show=*/false);
    _onDelete();
}

MemberTable const& MultiroundTeamManagementTeamElement::Members()
{
    static auto const table = MemberTable::Of<MultiroundTeamManagementTeamElement>({
        Field<&MultiroundTeamManagementTeamElement::_header>(),
        Field<&MultiroundTeamManagementTeamElement::_playerElements>(),
        Field<&MultiroundTeamManagementTeamElement::_swipe>(),
        Handler<&MultiroundTeamManagementTeamElement::OnClick_Delete>(),
    });
    return table;
}

static auto const Registered =
    Stage::ComponentType::Add<MultiroundTeamManagementTeamElement>("MultiroundTeamManagementTeamElement");

}
