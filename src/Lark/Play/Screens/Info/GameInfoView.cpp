#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/PlatformUtils.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Ads/Screens/TopBarAdController.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Screens/GameViewTopBar.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Media/Screens/Gallery/GameMediaElement.h"
#include "Lark/Play/Screens/Info/CourseInfoWidget.h"
#include "Lark/Setup/Screens/Players/GamePlayersWidget.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using namespace Game;
using Shell::Router;
namespace GameManager = GameSession::GameManager;

// The Info tab, which spectators have: the course, the players and the links of a game.
class GameInfoView final : public GameSession::GameView, public Ads::ICornerAdView {
public:
    static MemberTable const& Members();

    void OnTabTappedAgain() override { _scrollRect->Content->SetAnchoredY(0); }
    Ads::InHouseAdUnit CornerAdUnit() const override { return Ads::InHouseAdUnit::GameInfoCorner; }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnCurrentGameChanged(
        GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void RefreshView(GameEventPtr const& game, EventRoundPtr const& round);

    void OnClick_CourseMap();
    Task<> OnClick_Directions();
    void OnClick_OpenUserTournament();
    void OnClick_OpenSite() { Shell::URL::Open(GameManager::Current()->Links.Site, "Tallis_Site_Open"); }

    Handle<GameSession::GameViewTopBar> _topBar;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Node> _noGame;
    Handle<CourseInfoWidget> _courseInfo;
    Handle<Setup::GamePlayersWidget> _gamePlayers;
    Handle<Media::GameMediaElement> _media;
    Handle<Stage::Node> _tallisLinkButton;
    Handle<Stage::Node> _userTournamentButton;
    Handle<Stage::Node> _simulatorIndicator;
    Handle<Ads::AdElement> _sponsorElement;
    int64_t _roundId = 0;
    int64_t _courseId = 0;
    Stage::LatestLoad _load{this};
};

namespace {

void ShowNoGPSPopup()
{
    using Texts::ScriptLocalization::Get;
    (void)Shell::PopupManager::Ok(Get("Popup_GPS_Unavailable_Title"), Get("Popup_GPS_Unavailable_Content"));
}

}

void GameInfoView::OnOpen(Shell::ViewContext const& /*context*/, bool /*isPrevious*/, GameEventPtr const& game,
    EventRoundPtr const& round, RoundGroupPtr const& group)
{
    OnCurrentGameChanged(game, round, group);
}

void GameInfoView::OnCurrentGameChanged(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    _topBar->Init(game, round, group, {.HideContestButton = true});
    _scrollRect->GetNode()->SetActive(game && round);
    _noGame->SetActive(!game || !round);
    if (!game || !round)
        return;
    _courseInfo->Setup(game, round);
    _gamePlayers->Setup(game, round);
    auto const type = game->GetGameEventType();
    _simulatorIndicator->SetActive(round->IsSimulator());
    _tallisLinkButton->SetActive(game->Links.HasSite());
    _userTournamentButton->SetActive(type == GameEventType::UserTournament || type == GameEventType::RedsVsBlue);
    if (round->Id() != _roundId || round->CourseId() != _courseId)
        RefreshView(game, round);
}

void GameInfoView::RefreshView(GameEventPtr const& game, EventRoundPtr const& round)
{
    _roundId = round->Id();
    _courseId = round->CourseId();
    TaskUtils::Forget(_media->Setup(_roundId));
    _sponsorElement->TryShowAdFile(Ads::PlacementLark::appSponsorGameInfo, game->GetSponsorAd("appSponsorGameInfo"));
    _scrollRect->Content->SetAnchoredY(0);
}

void GameInfoView::OnClick_CourseMap()
{
    auto const course = Services::Need<Courses::CourseAPI>().GetById(_courseId);
    if (course && course->Geolocation.IsValid())
        Router::Next(Format::Text("/courses/gpsview/{0}", _courseId));
    else
        ShowNoGPSPopup();
}

Task<> GameInfoView::OnClick_Directions()
{
    auto const course = co_await _load.Only(Services::Need<Courses::CourseAPI>().FetchById(_courseId));
    if (course.HasError())
        Shell::PopupManager::Error(course.Error());
    else if (!course.Value() || !course.Value()->Geolocation.IsValid())
        ShowNoGPSPopup();
    else
        Device::PlatformUtils::OpenGPSCoords(
            course.Value()->Geolocation.Latidute, course.Value()->Geolocation.Longitude);
}

void GameInfoView::OnClick_OpenUserTournament()
{
    auto const& game = *GameManager::Current();
    Router::Next(game.GetGameEventType() == GameEventType::RedsVsBlue
            ? Format::Text("/rvb/landingpage/{0}", game.Parent.Id)
            : "/multiround/landingpage");
}

MemberTable const& GameInfoView::Members()
{
    static auto const table = MemberTable::Of<GameInfoView, GameView>({
        Field<&GameInfoView::_topBar>(),
        Field<&GameInfoView::_scrollRect>(),
        Field<&GameInfoView::_noGame>(),
        Field<&GameInfoView::_courseInfo>(),
        Field<&GameInfoView::_gamePlayers>(),
        Field<&GameInfoView::_media>(),
        Field<&GameInfoView::_tallisLinkButton>(),
        Field<&GameInfoView::_userTournamentButton>(),
        Field<&GameInfoView::_simulatorIndicator>(),
        Field<&GameInfoView::_sponsorElement>(),
        Handler<&GameInfoView::OnClick_CourseMap>(),
        Handler<&GameInfoView::OnClick_Directions>(),
        Handler<&GameInfoView::OnClick_OpenUserTournament>(),
        Handler<&GameInfoView::OnClick_OpenSite>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GameInfoView>("GameInfoView");

}
