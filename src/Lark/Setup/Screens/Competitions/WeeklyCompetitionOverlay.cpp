#include "Lark/Setup/Screens/Competitions/WeeklyCompetitionOverlay.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "Core/DateTimeExtensions.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Services/CompetitionService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;
using Handicaps::WHSProvider;
using Handicaps::WHSService;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

namespace {

Task<> ExplainHandicapError(ErrorPtr error)
{
    auto& whs = Services::Need<WHSService>();
    error->Log("WeeklyCompetitionOverlay::StartGame:HandleForcedHandicap: ");
    whs.Analytics.LogError(error);
    auto const is = [&](ErrorPtr const& other) {
        return error->Code == other->Code && error->SubCode == other->SubCode;
    };
    if (!is(Error::WHSLinkInvalid()) && !is(Error::WHSLinkInvalidLegacy())) {
        PopupManager::Error(error);
        co_return;
    }
    if (auto const provider = whs.Manager.ProviderType(); provider != WHSProvider::UHS && provider != WHSProvider::SGF)
        co_return;
    if (co_await PopupManager::Show("WeeklyHCPNotLinked") == "OK")
        whs.OpenProviderLogin(WHSService::RoutingIdentifierScoreEntry, whs.Rounds.OnHcpOverlayRequested);
}

Task<> HandleForcedHandicap(Game::GameEventPtr game)
{
    auto& whs = Services::Need<WHSService>();
    if (!game->Competition.ForceHandicapRound || whs.Manager.ProviderType() == WHSProvider::Lark)
        co_return;
    auto const roundId = GameManager::CurrentRoundId();
    if (auto const error = co_await whs.Rounds.ToggleHandicapRound(game, /*enabled=*/true, roundId))
        co_await ExplainHandicapError(error);
}

}

class WeeklyCompetitionListElement final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<WeeklyCompetitionListElement>({
            Field<&WeeklyCompetitionListElement::_name>(),
            Field<&WeeklyCompetitionListElement::_attempts>(),
            Field<&WeeklyCompetitionListElement::_duration>(),
            Field<&WeeklyCompetitionListElement::_selectedIcon>(),
            Field<&WeeklyCompetitionListElement::_borderElement>(),
            Handler<&WeeklyCompetitionListElement::OnClick_Select>(),
        });
        return table;
    }

    int64_t Id = 0;

    void Setup(CompetitionInfo const& competition, std::function<void(int64_t)> callback)
    {
        Id = competition.Id;
        _callback = std::move(callback);
        _name->SetText(Texts::Outside(competition.Name));
        int const days = (competition.EndTime - ServerTime::Time()).Days();
        _duration->SetText(days < 2 ? Get("Competitions_EndsToday")
                                    : Format::Text("{0} {1}", days, Get("Competitions_DaysRemaining")));
        _attempts->GetNode()->SetActive(competition.AttemptsRemaining.has_value());
        int const attempts = competition.AttemptsRemaining.value_or(0);
        _attempts->SetText(Format::Text("{0} {1}", attempts,
            Get(attempts == 1 ? "CompetitionsAvailable_AttemptRemaining" : "CompetitionsAvailable_AttemptsRemaining")));
    }

    void SetSelectState(bool selected)
    {
        _borderElement->SetActive(selected);
        _selectedIcon->SetIcon(selected ? "check_circle" : "radio_button_unchecked");
    }

private:
    void OnClick_Select() { _callback(Id); }

    Handle<Stage::Label> _name;
    Handle<Stage::Label> _attempts;
    Handle<Stage::Label> _duration;
    Handle<Stage::Label> _selectedIcon;
    Handle<Stage::Node> _borderElement;
    std::function<void(int64_t)> _callback;
};

bool WeeklyCompetitionOverlay::TryOpen(std::vector<CompetitionInfo> competitions, Courses::GameCoursePtr const& course)
{
    std::erase_if(competitions, [](auto const& competition) { return competition.AttemptsRemaining.value_or(1) <= 0; });
    if (competitions.empty() || !course)
        return false;
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<WeeklyCompetitionOverlay>("UI/Elements/WeeklyCompetitionOverlay")
        ->Setup(std::move(competitions), course);
    return true;
}

void WeeklyCompetitionOverlay::Setup(std::vector<CompetitionInfo> competitions, Courses::GameCoursePtr const& course)
{
    _competitions = std::move(competitions);
    _course = course;
    auto const catalogued = Services::Need<Courses::CourseAPI>().GetById(course->Id);
    _startTime =
        DateTimeExtensions::NormalizeForBackend(Game::GameTimeUtils::GetNextStartTimeForNewGame(catalogued.get()));
    Stage::PoolingSystem::Release(_rows, /*clearList=*/true);
    for (auto const& competition : _competitions) {
        auto* const row = Stage::PoolingExtensions::AddChildren(_content.Get(), _weeklyCompetitionListElement.Get());
        _rows.emplace_back(row->GetComponent<WeeklyCompetitionListElement>())->Setup(competition, [this](int64_t id) {
            Select(id == _selectedId ? 0 : id);
        });
    }
    Select(0);
    ShowPage(/*isStartPage=*/false);
}

void WeeklyCompetitionOverlay::Select(int64_t competitionId)
{
    _selectedId = competitionId;
    for (auto const& row : _rows)
        row->SetSelectState(row->Id == competitionId);
    _participateButton->SetInteractable(competitionId > 0);
}

void WeeklyCompetitionOverlay::ShowPage(bool isStartPage)
{
    _titleText->SetTerm(isStartPage ? "GoodLuck" : "CompetitionsAvailable_Title");
    _descriptionText->SetTerm(
        isStartPage ? "CompetitionsAvailable_Description_2" : "CompetitionsAvailable_Description");
    _selectCompetitionElements->SetActive(!isStartPage);
    _selectGameOptionsElement->SetActive(isStartPage);
}

void WeeklyCompetitionOverlay::OnClick_Participate()
{
    auto const competition = std::ranges::find(_competitions, _selectedId, &CompetitionInfo::Id);
    if (competition == _competitions.end())
        return;
    auto const line = [](std::string_view term, std::string const& value) {
        return Format::Text("{0}: <b>{1}</b>", Get(term), value);
    };
    Game::GameFormatLocalizer const texts;
    auto summary = line("PrimaryGame", texts.GetFullTitle(competition->PrimaryGame)) + "\n"
        + line("SideGame", texts.GetFullTitle(competition->SecondaryGame));
    auto teeboxId = competition->UserParams.TeeboxId;
    if (auto const user = Shell::SignedInUser(); teeboxId == 0 && user)
        teeboxId = competition->DefaultTeeboxId.GetDefaultTeeboxIdByGender(user->Gender);
    if (teeboxId != 0) {
        auto const name = Courses::TeeName(_course->GetTeeboxById(teeboxId).Name);
        summary += "\n" + line("Teebox", name.empty() ? "--" : Texts::Outside(name));
    }
    _summary->SetText(summary);
    ShowPage(/*isStartPage=*/true);
}

void WeeklyCompetitionOverlay::OnClick_Skip()
{
    GameManager::Current()->SetIsConfigured(true);
    Stage::PoolingSystem::Release(this);
    Shell::Router::Next("/gamesetup/wizard");
}

Task<> WeeklyCompetitionOverlay::OnClick_Start()
{
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const competitionId = _selectedId;
    auto const game = co_await _start.Only(FetchNewGame()); // Whoever closes this first finds it among the open rounds.
    if (!game.HasError() || !game.Error()->IsTransient())
        Services::Need<CompetitionService>().API.NoteOpened(competitionId);
    if (game.HasError()) {
        ReportError(game.Error(), "WeeklyCompetitionOverlay", "StartGame");
        co_return;
    }
    auto& games = Services::Need<GameSession::GameService>();
    auto const current = GameManager::Load(game.Value(), /*roundId=*/{}, {.RouteToGame = true});
    TaskUtils::Forget(games.Analytics.LogStartGame(current, GameManager::CurrentRound()));
    Stage::PoolingSystem::Release(this);
    games.Routing.RouteToEnterScore();
    TaskUtils::Forget(HandleForcedHandicap(current));
}

Task<Result<Game::GameEventPtr>> WeeklyCompetitionOverlay::FetchNewGame()
{
    auto const round = co_await Services::Need<CompetitionService>().API.CreateRound(
        {.competitionId = _selectedId, .courseId = _course->Id, .startTime = _startTime});
    if (round.HasError())
        co_return round.Error();
    auto& api = Services::Need<GameSession::GameService>().GameAPI;
    auto const game = co_await api.LoadById(round.Value().GameId, GameSession::GameIdType::Event);
    if (!game.HasError() && !game.Value())
        co_return Error::GameConfigurationFailed();
    co_return game;
}

MemberTable const& WeeklyCompetitionOverlay::Members()
{
    static auto const table = MemberTable::Of<WeeklyCompetitionOverlay>({
        Field<&WeeklyCompetitionOverlay::_titleText>(),
        Field<&WeeklyCompetitionOverlay::_descriptionText>(),
        Field<&WeeklyCompetitionOverlay::_participateButton>(),
        Field<&WeeklyCompetitionOverlay::_selectCompetitionElements>(),
        Field<&WeeklyCompetitionOverlay::_selectGameOptionsElement>(),
        Field<&WeeklyCompetitionOverlay::_summary>(),
        Field<&WeeklyCompetitionOverlay::_content>(),
        Field<&WeeklyCompetitionOverlay::_weeklyCompetitionListElement>(),
        Handler<&WeeklyCompetitionOverlay::OnClick_Participate>(),
        Handler<&WeeklyCompetitionOverlay::OnClick_Back>(),
        Handler<&WeeklyCompetitionOverlay::OnClick_Skip>(),
        Handler<&WeeklyCompetitionOverlay::OnClick_Start>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<WeeklyCompetitionListElement>("WeeklyCompetitionListElement"),
    Stage::ComponentType::Add<WeeklyCompetitionOverlay>("WeeklyCompetitionOverlay"),
};

}
