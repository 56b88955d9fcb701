#include "Lark/Results/Screens/Summary/RoundSummaryPostGameEditMenu.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

#include <algorithm>

namespace Lark::Results::RoundSummaryPostGameEditMenu {

using namespace Game;
using Controls::ButtonListType;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

namespace {

std::string CreatorOnlyText(GameEvent const& game)
{
    std::string name;
    if (auto const player = game.GetPlayer(game.CreatorId, /*includeDeleted=*/true))
        name = player->FullName();
    else if (auto const user = Services::Need<Api::UserAPI>().GetByIDNoFetch(game.CreatorId))
        name = user->FullName();
    if (name.empty())
        return Get("EditGame_Info_CreatorOnly");
    return Get("EditGame_Info_CreatorOnly_WithName",
        "Only game creator <b>{0}</b> can edit game settings for closed rounds.", Texts::Outside(name));
}

// Editing begins only here, so a menu or a question that is dismissed leaves none behind.
Task<> Edit(std::string route, bool affectsHandicap)
{
    if (affectsHandicap
        && !co_await PopupManager::Confirm(
            Get("EditScores_Error_HCPRound_Title"), Get("EditScores_Error_HCPRound"), Get("Confirm"), Get("Cancel")))
        co_return;
    GameSession::GameManager::SetIsEditing(true);
    if (!Shell::Router::Next(route))
        GameSession::GameManager::SetIsEditing(false);
}

void OpenGameSettings(GameEventPtr const& game, EventRoundPtr const& round)
{
    std::string route = "/gamesetup/closedgame";
    if (game->GetGameEventType() == GameEventType::RedsVsBlue)
        route = Format::Text("/rvb/roundmanagement/{0}", round->Id());
    else if (game->GetGameEventType() == GameEventType::UserTournament)
        route = Format::Text("/multiround/roundmanagement/{0}", round->Id());
    OpenSettings(*game, *round, route);
}

void DeleteRound(GameEventPtr const& game, EventRoundPtr const& round)
{
    // The golfer may be setting up the next round when the answer comes.
    auto const onDelete = Shell::WhilePageIsOpen([] {
        GameSession::GameManager::Clear();
        Shell::Router::PreviousOrDefault();
    });
    TaskUtils::Forget(Services::Need<UserRoundsService>().DeleteRound(
        LegacyRoundObject::Create(game.get(), round.get()), onDelete, /*onCancel=*/{}, "RoundSummaryPostGameEditMenu"));
}

}

std::string Explain(PostGameEditRights::Reason reason, GameEvent const& game)
{
    using enum PostGameEditRights::Reason;
    switch (reason) {
    case Organizer:
        return Get("EditGame_Info_Tallis");
    case TooOld:
        return Get("EditGame_Info_RoundTooOld");
    case Ended:
        return Get("EditGame_Info_RoundEnded");
    case Competition:
        return Get("EditGame_Info_Competition");
    default:
        return CreatorOnlyText(game);
    }
}

void OpenScoresAndStats(GameEventPtr const& game, EventRoundPtr const& round)
{
    bool const isHandicapRound = Services::Need<Handicaps::WHSService>().GameUtils.IsOwnHCPRound(game, round->Id());
    TaskUtils::Forget(Edit(Format::Text("/editscores/{0}", round->Id()), isHandicapRound));
}

void OpenSettings(GameEvent const& game, EventRound const& round, std::string route)
{
    auto const group = game.GetGroupByUserId(round.Id(), Shell::SignedInUserId());
    auto const playsForHandicap = [](PlayerRef const& player) {
        return player.HcpStatus != Handicaps::WHSRoundStatus::NONE;
    };
    TaskUtils::Forget(Edit(std::move(route), group && std::ranges::any_of(group->GetPlayers(), playsForHandicap)));
}

void Open(GameEventPtr const& game, EventRoundPtr const& round)
{
    auto const rights = PostGameEditRights::For(*game, round, Shell::SignedInUserId());
    auto const refuse = [text = Explain(rights.WhyNot, *game)](bool) {
        TaskUtils::Forget(PopupManager::Ok(Get("EditGame_Info_NotAllowed"), text, Get("Close")));
    };

    std::vector<Controls::ButtonListButtonConfig> rows;
    auto const add = [&](bool isAllowed, ButtonListType enabled, ButtonListType disabled, auto action) {
        auto const row = isAllowed ? Controls::ButtonListHelper::Get(enabled, [=](bool) { action(game, round); })
                                   : Controls::ButtonListHelper::Get(disabled, refuse);
        rows.push_back(row.value());
    };
    add(rights.CanEditScores, ButtonListType::ScoresAndStats, ButtonListType::ScoresAndStatsDisabled,
        OpenScoresAndStats);
    add(rights.CanEditGame, ButtonListType::GameSettings, ButtonListType::GameSettingsDisabled, OpenGameSettings);
    add(rights.CanDelete, ButtonListType::DeleteRound, ButtonListType::DeleteRoundDisabled, DeleteRound);
    Controls::BottomMenuOverlay::Open(Get("Edit"), /*showCloseButton=*/true, rows);
}

}
