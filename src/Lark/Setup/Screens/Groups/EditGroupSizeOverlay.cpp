/*
 * Lets the golfer step the group size of the current round up and down and stores it on exit. Init
 * derives the limits from the round's two formats and the kind of game, and SetSize keeps the
 * pending size within them. The round itself is untouched until OnClick_Exit, which asks first if
 * some group already takes more places than the new size allows.
 */
#include "Lark/Setup/Screens/Groups/EditGroupSizeOverlay.h"

#include <algorithm>

#include "Device/Haptics.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameFormatSettings;
namespace GameManager = GameSession::GameManager;
namespace ScriptLocalization = Texts::ScriptLocalization;

void EditGroupSizeOverlay::Open(std::function<void()> onChanged)
{
    // Init dereferences the current round, so the overlay is not even created without one.
    if (GameManager::CurrentRound()) {
        Shell::AppCanvas::Instance()
            ->OpenResourceToView<EditGroupSizeOverlay>("UI/Overlays/EditGroupSizeOverlay")
            ->Init(std::move(onChanged));
    }
}

void EditGroupSizeOverlay::Init(std::function<void()> onChanged)
{
    _callback = std::move(onChanged);
    auto const round = GameManager::CurrentRound();
    auto const formats = {round->PrimaryGame(), round->SecondaryGame()};
    _isPairFormat = IsPairFormat(formats);
    // A pair format or a user tournament brings the lower of two upper limits into play; the lower
    // limit depends on the formats alone.
    bool const isLimited = _isPairFormat || TournamentUtils::IsUserTournament(GameManager::Current().get());
    _maxSize = isLimited ? MAX_GROUP_SIZE_PAIR_FORMAT : MAX_GROUP_SIZE;
    _minSize = _isPairFormat ? MIN_GROUP_SIZE_PAIR_FORMAT : MIN_GROUP_SIZE;
    // The stricter of the two formats wins. If one needs 3 players in a team and the other 2, the
    // minimum is at least 3. An id without settings counts as 1 and so raises nothing.
    if (!_isPairFormat && IsTeamGame(formats)) {
        for (auto const id : formats)
            _minSize = std::max({_minSize, MIN_GROUP_SIZE_TEAM_FORMAT, Get(id) ? Get(id)->MinPlayersInTeam : 1});
    }
    // A stored size outside the limits is moved inside at once: with limits of 2 and 4, a stored 5
    // opens as 4, and saving without a step then stores 4.
    SetSize(round->GroupSize());
}

void EditGroupSizeOverlay::SetSize(int size)
{
    _newGroupSize = std::clamp(size, _minSize, _maxSize);
    _groupSize->SetText(std::to_string(_newGroupSize));
    // At a limit the button that would cross it is disabled; if both limits are equal, both are.
    _addButton->SetInteractable(_newGroupSize < _maxSize);
    _subtractButton->SetInteractable(_newGroupSize > _minSize);
}

void EditGroupSizeOverlay::Step(int direction)
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    // Pairs are added or taken whole: from 2 the next size is 4, not 3. SetSize cuts off a step
    // that would pass a limit.
    SetSize(_newGroupSize + direction * (_isPairFormat ? 2 : 1));
}

int EditGroupSizeOverlay::GetMostPlayersInRoundGroups() const
{
    auto const& game = *GameManager::Current();
    auto const hasPlayers = [&](TeamPtr const& team) { return TeamUtils::HasPlayers(game, team->Id); };
    int most = 0;
    for (auto const& group : game.GetGroups(GameManager::CurrentRoundId())) {
        // In a pair format a team with at least one player takes two places, since its partner's
        // place is kept. Three teams with one player each need 6 places, though only 3 golfers are
        // there.
        auto const places = _isPairFormat ? 2 * std::ranges::count_if(game.GetTeamsByGroupId(group->Id()), hasPlayers)
                                          : std::ssize(group->GetPlayers());
        most = std::max(most, int(places));
    }
    return most;
}

Task<> EditGroupSizeOverlay::OnClick_Exit(bool saveChanges)
{
    auto const round = GameManager::CurrentRound();
    if (saveChanges && round && round->GroupSize() != _newGroupSize) {
        // Only a size that is too small for an existing group needs the question; other changes
        // are stored directly.
        if (_newGroupSize < GetMostPlayersInRoundGroups()) {
            bool const isConfirmed =
                co_await Shell::PopupManager::Confirm(ScriptLocalization::Get("EditGroupSize_TooSmall_Title"),
                    ScriptLocalization::Get("EditGroupSize_TooSmall_Text"));
            // The round is looked up again because it may have gone while the question was open.
            // After a "no" the overlay stays, so that another size can be picked.
            if (!isConfirmed || !GameManager::CurrentRound())
                co_return;
            GameManager::CurrentRound()->SetGroupSize(_newGroupSize);
            co_await GameManager::ForceIndependentSync(); // After a failure the size is sent with the next change.
        } else {
            round->SetGroupSize(_newGroupSize);
        }
        // Reached only after a new size was stored, not when the overlay is left without a change.
        if (_callback)
            _callback();
    }
    // Comes last, because the callback above is still a member of this overlay.
    Stage::PoolingSystem::Release(this);
}

MemberTable const& EditGroupSizeOverlay::Members()
{
    static auto const table = MemberTable::Of<EditGroupSizeOverlay>({
        Field<&EditGroupSizeOverlay::_groupSize>(),
        Field<&EditGroupSizeOverlay::_addButton>(),
        Field<&EditGroupSizeOverlay::_subtractButton>(),
        Handler<&EditGroupSizeOverlay::OnClick_IncreaseGroupSize>(),
        Handler<&EditGroupSizeOverlay::OnClick_DecreaseGroupSize>(),
        Handler<&EditGroupSizeOverlay::OnClick_Exit>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<EditGroupSizeOverlay>("EditGroupSizeOverlay");

}
