#include "Lark/Setup/Screens/TeeboxUtils.h"

#include <algorithm>

#include "Core/IdExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup::TeeboxUtils {

using namespace Game;
namespace ScriptLocalization = Texts::ScriptLocalization;

namespace {

Task<> Refuse(std::function<void()> pickAgain)
{
    co_await Shell::PopupManager::Ok(ScriptLocalization::Get("Popup_ChangeTeebox_InvalidTeeboxForHCPRound_Title"),
        ScriptLocalization::Get("Popup_ChangeTeebox_InvalidTeeboxForHCPRound_Content"));
    pickAgain();
}

// An answer of the server may have replaced the game's groups and players while the picker was open.
void Store(GameEvent& game, int64_t roundId, int64_t userId, int64_t teeboxId, bool includePlayerHandicap)
{
    auto const group = game.GetGroupByUserId(roundId, userId, /*includeDeleted=*/false);
    auto const player = game.GetPlayer(userId, /*includeDeleted=*/false);
    if (!group || !player)
        return;
    auto const hcp = includePlayerHandicap ? std::optional(player->Hcp) : std::nullopt;
    auto const status = group->GetPlayer(userId, /*includeDeleted=*/false).HcpStatus;
    group->UpdatePlayer(player, hcp, /*order=*/0, status, teeboxId);
}

}

void SelectTeebox(GameEventPtr const& game, int64_t roundId, RoundGroupPtr const& group, PlayerPtr const& player,
    bool includePlayerHandicap, std::function<void()> const& onTeeboxSelected, int indexOverride)
{
    auto const course = game ? game->GetCourseByRoundId(roundId) : nullptr;
    if (!course || !group || !player)
        return;
    auto const teeboxes = course->GetTeeboxes(player->Gender, /*onlyValid=*/false);
    auto const entry = group->GetPlayer(player->UserId, /*includeDeleted=*/false);
    if (teeboxes.empty() || !entry.IsValid())
        return;

    auto const onPicked = [=](int index) {
        auto const teeboxId = teeboxes.at(size_t(index)).Id;
        if (!Handicaps::WHSGameUtils::IsValidTeeboxForHCPRound(
                game, player->UserId, player->Gender, roundId, teeboxId, GameSession::GameManager::CurrentRoundId())) {
            TaskUtils::Forget(Refuse(
                [=] { SelectTeebox(game, roundId, group, player, includePlayerHandicap, onTeeboxSelected, index); }));
            return;
        }
        Store(*game, roundId, player->UserId, teeboxId, includePlayerHandicap);
        if (onTeeboxSelected)
            onTeeboxSelected();
    };
    std::vector<std::string> names;
    for (auto const& teebox : teeboxes)
        names.push_back(Texts::Outside(teebox.Name));
    int const start = indexOverride >= 0 ? indexOverride : IdExtensions::FindIndexById(teeboxes, entry.TeeboxId);
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<Controls::PickerString>("UI/Elements/PickerString")
        ->SetupForOrder(Text::ToUpper(ScriptLocalization::Get("PlayerCard_Teebox", "TEE BOX")), std::move(names),
            onPicked, {}, std::max(start, 0));
}

}
