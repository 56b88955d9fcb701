#include "Lark/Setup/Screens/TeeboxUtils.h"

#include <algorithm>

#include "Core/IdExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup::TeeboxUtils {

using namespace Game;
using Courses::Teebox;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

namespace {

void OpenPicker(std::vector<Teebox> const& teeboxes, int startIndex, std::string const& subtitle,
    std::function<void(int index)> onPicked)
{
    std::vector<std::string> names;
    for (auto const& teebox : teeboxes)
        names.push_back(Texts::Outside(Courses::TeeName(teebox.Name)));
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<Controls::PickerString>("UI/Elements/PickerString")
        ->SetupForOrder(
            Get("PlayerCard_Teebox"), std::move(names), std::move(onPicked), subtitle, std::max(startIndex, 0));
}

Task<> Refuse(std::function<void()> pickAgain)
{
    co_await PopupManager::Ok(Get("Popup_ChangeTeebox_InvalidTeeboxForHCPRound_Title"),
        Get("Popup_ChangeTeebox_InvalidTeeboxForHCPRound_Content"));
    pickAgain();
}

// While the picker was open, another phone may have moved the round to a course that has a tee of the same name.
std::optional<Teebox> FindOnCourse(GameEvent const& game, int64_t roundId, Teebox const& picked)
{
    auto const course = game.GetCourseByRoundId(roundId);
    auto const teeboxes = course ? course->Teeboxes : std::vector<Teebox>();
    auto found = std::ranges::find(teeboxes, picked.Id, &Teebox::Id);
    if (found == teeboxes.end())
        found = std::ranges::find(teeboxes, picked.Name, &Teebox::Name);
    return found == teeboxes.end() ? std::nullopt : std::optional(*found);
}

// An answer of the server may have replaced the game's groups and players while the picker was open.
void Store(GameEvent& game, int64_t roundId, int64_t userId, int64_t teeboxId, bool includePlayerHandicap)
{
    auto const group = game.GetGroupByUserId(roundId, userId);
    auto const player = game.GetPlayer(userId);
    if (!group || !player)
        return;
    auto const hcp = includePlayerHandicap ? std::optional(player->Hcp) : std::nullopt;
    game.UpdateGroupPlayer(player, group->Id(), hcp, group->GetPlayer(userId).HcpStatus, teeboxId);
}

bool DoAllPlayersHaveTeebox(GameEvent const& game, Gender gender, int64_t teeboxId)
{
    for (auto const& group : game.GetGroups(GameManager::CurrentRoundId())) {
        for (auto const& entry : group->GetPlayers()) {
            auto const player = game.GetPlayer(entry.UserId);
            if (player && player->Gender == gender && entry.TeeboxId != teeboxId)
                return false;
        }
    }
    return true;
}

Task<> SetDefaultTeebox(Gender gender, Teebox teebox, std::function<void(Teebox const&)> onChanged)
{
    auto const game = GameManager::Current();
    bool const isFemale = gender == Gender::female;
    if (game->IsConfigured() && !DoAllPlayersHaveTeebox(*game, gender, teebox.Id)) {
        auto const question = Get(isFemale ? "ChangeTeeboxPopupTextFemale" : "ChangeTeeboxPopupTextMale");
        bool const isConfirmed = co_await PopupManager::Confirm(Get("ChangeTeeboxPopupHeader"), question);
        if (!isConfirmed || game != GameManager::Current())
            co_return;
        if (!game->TryChangeAllPlayerTeeboxes(
                gender, GameManager::CurrentRoundId(), teebox.Id, teebox.IsValid(gender))) {
            PopupManager::Ok(Get("Popup_ChangeAllTeeboxes_InvalidTeeboxForHCPRound_Title"),
                Get("Popup_ChangeAllTeeboxes_InvalidTeeboxForHCPRound_Content"));
        }
    }
    auto const round = GameManager::CurrentRound();
    if (!round)
        co_return;
    auto defaults = round->DefaultTeeboxId();
    (isFemale ? defaults.Women : defaults.Men) = teebox.Id;
    round->SetDefaultTeeboxId(defaults);
    if (onChanged)
        onChanged(teebox);
}

}

void SelectTeebox(GameEventPtr const& game, int64_t roundId, RoundGroupPtr const& group, PlayerPtr const& player,
    bool includePlayerHandicap, std::function<void()> const& onTeeboxSelected, int indexOverride)
{
    auto const course = game ? game->GetCourseByRoundId(roundId) : nullptr;
    if (!course || !group || !player)
        return;
    auto const teeboxes = course->GetTeeboxes(player->Gender, /*onlyValid=*/false);
    auto const entry = group->GetPlayer(player->UserId);
    if (teeboxes.empty() || !entry.IsValid())
        return;

    auto const onPicked = [=](int index) {
        auto const teebox = FindOnCourse(*game, roundId, teeboxes.at(size_t(index)));
        if (!teebox)
            return;
        if (!Handicaps::WHSGameUtils::IsValidTeeboxForHCPRound(
                game, player->UserId, player->Gender, roundId, teebox->Id, GameManager::CurrentRoundId())) {
            TaskUtils::Forget(Refuse(
                [=] { SelectTeebox(game, roundId, group, player, includePlayerHandicap, onTeeboxSelected, index); }));
            return;
        }
        Store(*game, roundId, player->UserId, teebox->Id, includePlayerHandicap);
        if (onTeeboxSelected)
            onTeeboxSelected();
    };
    int const start = indexOverride >= 0 ? indexOverride : IdExtensions::FindIndexById(teeboxes, entry.TeeboxId);
    OpenPicker(teeboxes, start, /*subtitle=*/{}, onPicked);
}

void SelectDefaultTeebox(Gender gender, std::function<void(Teebox const&)> onChanged)
{
    auto const round = GameManager::CurrentRound();
    auto const course = round ? GameManager::Current()->GetCourseById(round->CourseId()) : nullptr;
    if (!course || course->Teeboxes.empty())
        return;
    auto const teeboxes = course->GetTeeboxes(gender, /*onlyValid=*/false);
    auto const currentId = round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(gender);
    auto const onPicked = [=](int index) {
        auto const& picked = teeboxes.at(size_t(index));
        if (auto const teebox = FindOnCourse(*GameManager::Current(), GameManager::CurrentRoundId(), picked))
            TaskUtils::Forget(SetDefaultTeebox(gender, *teebox, onChanged));
    };
    OpenPicker(teeboxes, IdExtensions::FindIndexById(teeboxes, currentId), Get("CourseSetup_SelectTeebox_Description"),
        onPicked);
}

}
