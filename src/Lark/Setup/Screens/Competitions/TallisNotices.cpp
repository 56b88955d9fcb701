#include "Lark/Setup/Screens/Competitions/TallisNotices.h"

#include <utility>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Screens/Competitions/TallisGameReload.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;
using Game::GameTimeUtils::GetAdjustedTimeForGroup;
using GameSession::GameIdType;
using GameSession::GameService;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

namespace {

// The organiser types it in: anything but a web page counts as none.
bool HasWebSite(Game::GameEvent const& game)
{
    return game.Links.Site.starts_with("https://") || game.Links.Site.starts_with("http://");
}

}

void TallisGameStateNotification::Open(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, AnalyticsCallback onOpenGame)
{
    if (game && round)
        Open({.EventId = game->Id(),
            .RoundId = round->Id(),
            .Name = Game::GameLocalizationExtensions::GetDisplayName(*game, round),
            .OnOpenGame = std::move(onOpenGame)});
}

void TallisGameStateNotification::Open(Results::LegacyRoundObject const& listedRound)
{
    Open(Request{.EventId = listedRound.EventId,
        .RoundId = listedRound.RoundId,
        .Name = listedRound.Name,
        .CoverUrl = listedRound.CoverImageURL,
        .IsListed = true});
}

void TallisGameStateNotification::Open(Request request)
{
    CloseTallisGameReloadOverlay(); // Fetching the game may have opened it, and the notice says the same.
    auto* const notice = Shell::AppCanvas::Instance()->OpenResourceToView<TallisGameStateNotification>(
        "UI/Elements/TallisGameStateNotification");
    notice->_request = std::move(request);
    TaskUtils::Forget(notice->Load());
}

Task<> TallisGameStateNotification::Load()
{
    _game = nullptr;
    _tournamentName->SetText(Outside(_request.Name));
    _state->ShowLoading();
    auto game = co_await _load.Only(
        Services::Need<GameService>().GameAPI.LoadById(std::to_string(_request.EventId), GameIdType::Event));
    // Without a network it has been opened from the phone's copy a moment ago.
    if (game.HasError() && Api::Connection::StatusOf(*game.Error()) == 0
        && GameManager::Current()->Id() == _request.EventId)
        game = GameManager::Current();
    if (game.HasError()) {
        game.Error()->Log("TallisGameStateNotification :: Couldn't load game data");
        _state->ShowFailed(game.Error());
        co_return;
    }
    _game = game.Value();
    if (auto const round = _game && _game->Id() == _request.EventId ? _game->GetRoundById(_request.RoundId) : nullptr)
        Show(*round);
    else
        OnClick_Close();
}

void TallisGameStateNotification::Show(Game::EventRound const& round)
{
    auto const course = _game->GetCourseById(round.CourseId());
    auto const ownGroup = round.IsConfigured ? _game->GetGroupByUserId(round.Id(), Shell::SignedInUserId()) : nullptr;
    bool const isPlayable = ownGroup && !round.GenericConfig.IsScoringDisabled;
    _isWatching = round.IsConfigured && !ownGroup;

    ShowOrHide(*_cover, _request.CoverUrl);
    _courseName->SetText(course ? Outside(course->Name) : "--");
    _noStartListElements->SetActive(!round.IsConfigured);
    _noStartListText->SetTerm(HasWebSite(*_game) ? "Tallis_Notification_NoStartList_Description"
                                                 : "Tallis_Notification_NoStartList_Description_NoSite");
    _infoElements->SetActive(_isWatching);
    auto const groups = _game->GetGroups(round.Id());
    _date->SetText(groups.empty()
            ? ""
            : Texts::Globalization::ToLocalizedDate(GetAdjustedTimeForGroup(*_game, groups.front()), "d"));
    _startListAvailableElements->SetActive(ownGroup != nullptr);
    if (ownGroup)
        ShowStartList(ownGroup, course.get());
    _scoringDisabled->SetActive(ownGroup && !isPlayable);
    _viewSite->SetActive(HasWebSite(*_game));
    _buttonText->SetTerm(_isWatching ? "SocialFeedElement_5" : "OpenGameElement_1");
    _button->SetInteractable(_isWatching || isPlayable);
    _state->ShowContent();
}

void TallisGameStateNotification::ShowStartList(Game::RoundGroupPtr const& group, Courses::GameCourse const* course)
{
    auto const start = GetAdjustedTimeForGroup(*_game, group);
    _teeDate->SetText(Texts::Globalization::ToLocalizedDate(start, "d"));
    _teeTime->SetText(Format::Date(start, "HH:mm"));
    _startHole->SetText(std::to_string(group->StartHole()));
    auto const entries = group->GetPlayersInOrder();
    for (size_t row = 0; row < _playerNames.size(); ++row) {
        _playerNames[row]->GetNode()->Parent()->SetActive(row < entries.size());
        if (row >= entries.size())
            continue;
        auto const player = _game->GetPlayer(entries[row].UserId);
        auto const tee = course ? Courses::TeeName(course->GetTeeboxById(entries[row].TeeboxId).Name) : "";
        _playerNames[row]->SetText(player ? Outside(player->FullName()) : "");
        _teeNames.at(row)->SetText(tee.empty() ? "--" : Outside(tee));
    }
}

Task<> TallisGameStateNotification::OnClick_OpenGame()
{
    if (!_isWatching && _request.IsListed && _game->IsMultiround) {
        if (!co_await _load.Only(Shell::PopupManager::Confirm(Outside(_request.Name),
                Get("Popup_MultiroundNotification_Content"), Get("OpenGameElement_1"), Get("Cancel"))))
            co_return;
    }
    auto& games = Services::Need<GameService>();
    games.Analytics.Log(_game, "TallisGameStateOpenGameButton");
    if (_request.OnOpenGame)
        _request.OnOpenGame(_game, _game->GetRoundById(_request.RoundId));
    OnClick_Close();
    GameManager::Load(_game, _request.RoundId, {.Spectate = _isWatching, .RouteToGame = true});
    if (_isWatching)
        games.Routing.RouteToLeaderboards();
    else
        games.Routing.RouteToEnterScore();
}

void TallisGameStateNotification::OnClick_OpenSite() { Shell::URL::Open(_game->Links.Site, "Tallis_Site_Open"); }

void TallisGameStateNotification::OnClick_Close() { Stage::PoolingSystem::Release(this); }

void TallisGameInfo::Setup(Api::UserEvent const& event, std::string const& details)
{
    ShowOrHide(*_cover, event.CoverURL);
    ShowOrHide(*_logo, event.LogoURL);
    _tournamentName->SetText(Outside(event.Name));
    _details->SetText(details);
}

MemberTable const& TallisGameStateNotification::Members()
{
    static auto const table = MemberTable::Of<TallisGameStateNotification>({
        Field<&TallisGameStateNotification::_state>(),
        Field<&TallisGameStateNotification::_cover>(),
        Field<&TallisGameStateNotification::_tournamentName>(),
        Field<&TallisGameStateNotification::_courseName>(),
        Field<&TallisGameStateNotification::_startListAvailableElements>(),
        Field<&TallisGameStateNotification::_teeDate>(),
        Field<&TallisGameStateNotification::_teeTime>(),
        Field<&TallisGameStateNotification::_startHole>(),
        Field<&TallisGameStateNotification::_playerNames>(),
        Field<&TallisGameStateNotification::_teeNames>(),
        Field<&TallisGameStateNotification::_infoElements>(),
        Field<&TallisGameStateNotification::_date>(),
        Field<&TallisGameStateNotification::_noStartListElements>(),
        Field<&TallisGameStateNotification::_noStartListText>(),
        Field<&TallisGameStateNotification::_scoringDisabled>(),
        Field<&TallisGameStateNotification::_viewSite>(),
        Field<&TallisGameStateNotification::_button>(),
        Field<&TallisGameStateNotification::_buttonText>(),
        Handler<&TallisGameStateNotification::Load>(),
        Handler<&TallisGameStateNotification::OnClick_OpenGame>(),
        Handler<&TallisGameStateNotification::OnClick_OpenSite>(),
        Handler<&TallisGameStateNotification::OnClick_Close>(),
    });
    return table;
}

MemberTable const& TallisGameInfo::Members()
{
    static auto const table = MemberTable::Of<TallisGameInfo>({
        Field<&TallisGameInfo::_cover>(),
        Field<&TallisGameInfo::_logo>(),
        Field<&TallisGameInfo::_tournamentName>(),
        Field<&TallisGameInfo::_details>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<TallisGameStateNotification>("TallisGameStateNotification"),
    Stage::ComponentType::Add<TallisGameInfo>("TallisGameInfo"),
};

}
