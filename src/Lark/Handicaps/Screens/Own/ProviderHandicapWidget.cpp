/*
 * Draws the handicap tile on the home page and sends a tap on it to the matching screen.
 * Federation events, a change of language and a refresh of the user all end in Setup, which picks
 * one of four faces and then refills the labels and the chart from the manager, so no handicap
 * values are kept here. LoadMissingData puts a fetch between two runs of Setup when a logged-in
 * account has no data yet. The two share _load, through which Setup learns that the fetch is still
 * under way.
 */
#include <algorithm>
#include <span>

#include "Stage/LatestLoad.h"
#include "Core/TaskUtils.h"
#include "Core/Event.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/History/HandicapChart.h"
#include "Lark/Handicaps/Screens/Own/HandicapOverlay.h"
#include "Lark/Handicaps/Screens/Own/ProviderHandicapOverlay.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Text/Terms.h"

namespace Lark::Handicaps {

using namespace Stage;

// The handicap on the home page: the federation's with its course of the season, an invitation to link the account, or
// the one that Lark keeps.
class ProviderHandicapWidget final : public Component {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override;
    Task<> LoadMissingData();
    void Setup();
    void ShowFace(Node const& face);
    void ShowOwnHandicap();
    void SetHandicapChart();
    void SetHandicapStatsForProvider();

    void OnClick_Main();
    void OnClick_Info() { ShowInfo("WHSInfoTile", "WHSInfoContent"); }

    Handle<Node> _liteProviderOverlay;
    Handle<Node> _graphOverlay;
    Handle<Node> _linkLoginOverlay;
    Handle<Node> _fetchingDataOverlay;
    Handle<Label> _federation;
    Handle<Node> _syncOnElement;
    Handle<Node> _adjustButton;
    Handle<Node> _activateButton;
    Handle<Label> _hcpText;
    Handle<Label> _currentHandicap;
    Handle<Node> _upArrow;
    Handle<Node> _downArrow;
    Handle<HandicapChart> _chart;
    Handle<Label> _seasonRounds;
    Handle<Label> _seasonStartHandicap;
    Handle<Label> _seasonLowHandicap;
    // Setup asks it whether a fetch is still running, so it has to outlast the single call that
    // starts the fetch.
    LatestLoad _load{this, LatestLoad::Until::Released};
    Subscriptions _subscriptions;
};

void ProviderHandicapWidget::OnCreate()
{
    auto& manager = Whs().Manager;
    // A braced list needs one element type, so another event fits in here only if its pointer type
    // equals that of the others.
    for (auto const event : {&manager.OnLoggedIn, &manager.OnLoggedOut, &manager.OnProviderChange,
             &manager.OnProviderDataChanged, &ProviderAPI::OnProvidersChanged()})
        _subscriptions += event->Add([this] { Setup(); });
    _subscriptions += Terms::OnLanguageChanged.Add([this] { Setup(); });
    // A refreshed user goes through LoadMissingData instead of Setup, so that data still missing
    // is asked for again. With the data in place this comes down to a plain Setup.
    _subscriptions += Services::Need<Shell::CurrentUser>().OnRefresh.Add(
        [this](auto const&) { TaskUtils::Forget(LoadMissingData()); });
    TaskUtils::Forget(LoadMissingData());
}

Task<> ProviderHandicapWidget::LoadMissingData()
{
    auto& manager = Whs().Manager;
    if (manager.IsLoggedIn() && !manager.HasData()) {
        // Fills the labels first. It can't choose the fetching face yet, because _load waits only
        // from the co_await on, so ShowFace does that by hand.
        Setup();
        ShowFace(*_fetchingDataOverlay);
        auto const error = co_await _load.Only(manager.UpdateAllData());
        // An error doesn't end the method: the Setup below still runs and chooses the face anew
        // from what the manager has by then.
        ReportError(error, "ProviderHandicapWidget::LoadMissingData");
    }
    Setup();
}

// Compares addresses, so the face must be one of the four nodes in the list. A different node
// would hide them all.
void ProviderHandicapWidget::ShowFace(Node const& face)
{
    for (auto const& other : {_liteProviderOverlay, _graphOverlay, _linkLoginOverlay, _fetchingDataOverlay})
        other->SetActive(other.Get() == &face);
}

void ProviderHandicapWidget::Setup()
{
    auto const& manager = Whs().Manager;
    bool const isActive = HasActiveProvider();
    // Tested first, so that an event arriving in the middle of the fetch doesn't replace the
    // fetching face.
    if (manager.IsLoggedIn() && _load.IsWaiting())
        ShowFace(*_fetchingDataOverlay);
    else if (isActive && !Whs().IsLiteProvider() && manager.IsReady())
        ShowFace(*_graphOverlay);
    else if (isActive && !Whs().IsLiteProvider() && ProviderAPI::IsReady() && !manager.IsLoggedIn())
        ShowFace(*_linkLoginOverlay);
    else // Also while the federation can't be reached.
        ShowFace(*_liteProviderOverlay);
    _federation->SetText(isActive ? FederationName() : "");
    _federation->GetNode()->SetActive(isActive);
    // These three run whichever face is showing, so they must cope with a manager that has no
    // data.
    ShowOwnHandicap();
    SetHandicapChart();
    SetHandicapStatsForProvider();
}

void ProviderHandicapWidget::ShowOwnHandicap()
{
    bool const isActive = HasActiveProvider();
    bool const isSynced = isActive && Whs().Manager.IsReady();
    auto const user = Shell::SignedInUser();
    // The federation's value wins when synced, then the one in the user's profile. The dash is
    // left for when nobody is signed in.
    _hcpText->SetText(isSynced ? Whs().Manager.Hcp() : user ? Handicap::HcpToUserString(user->Hcp, "N1") : "-");
    _syncOnElement->SetActive(isSynced);
    // This button needs an active federation and the next one needs none, so the two never show
    // together. Both are hidden once the account is logged in.
    _activateButton->SetActive(isActive && ProviderAPI::IsReady() && !Whs().Manager.IsLoggedIn());
    _adjustButton->SetActive(!isActive);
}

void ProviderHandicapWidget::SetHandicapChart()
{
    using HandicapHistory::Shown;
    auto const& history = Whs().Manager.RoundHistory();
    // A span may not be cut longer than it is, hence the min. The result is a view into history
    // and not a copy, with the latest round at index 0.
    auto const rounds = std::span(history).first(std::min(history.size(), HandicapHistory::FullRecord));
    // Both values pass through Shown before the subtraction, so the arrow follows those results
    // and not the raw numbers. If they are 12.4 now and 12.9 before, the change is -0.5 and the
    // down arrow shows. A single round gives 0 and no arrow.
    auto const change = rounds.size() > 1 ? Shown(rounds[0].HCPNew) - Shown(rounds[1].HCPNew) : 0;
    _upArrow->SetActive(change > 0);
    _downArrow->SetActive(change < 0);
    _chart->GetNode()->SetActive(!rounds.empty());
    if (rounds.empty())
        return;
    _chart->Setup(rounds, HandicapHistory::WidgetScale(rounds), Whs().Manager.SeasonLowest());
    // Twelve rounds scroll to 7, three stay at 0. The size becomes a float before 5 is taken off,
    // since an unsigned difference would wrap around for short histories.
    _chart->SetScroll(std::max(0.f, float(rounds.size()) - 5));
}

void ProviderHandicapWidget::SetHandicapStatsForProvider()
{
    auto const& manager = Whs().Manager;
    auto const year = ServerTime::ThisYear();
    auto const lowest = manager.SeasonLowest();
    _currentHandicap->SetText(manager.Hcp());
    // The dash means that no data has been loaded, as opposed to a 0 for a year without rounds.
    _seasonRounds->SetText(
        manager.HasData() ? std::to_string(HandicapHistory::CountInYear(manager.RoundHistory(), year)) : "-");
    _seasonStartHandicap->SetText(HandicapHistory::SeasonStart(manager.RoundHistory(), year));
    _seasonLowHandicap->SetText(lowest ? Handicap::HcpToUserString(*lowest, "N1") + "<color=#12E274>*" : "-");
}

// The order matters: a lite provider is sorted out before the login is looked at, so it gets its
// own overlay even when logged in.
void ProviderHandicapWidget::OnClick_Main()
{
    if (!HasActiveProvider())
        HandicapOverlay::Open();
    else if (Whs().IsLiteProvider())
        ProviderHandicapOverlay::Open();
    else if (Whs().Manager.IsLoggedIn())
        Whs().OpenHistory();
    else
        Whs().OpenProvider();
}

MemberTable const& ProviderHandicapWidget::Members()
{
    // Built once, on the first call. Each Handle of the class is listed, while _load and
    // _subscriptions are plain members that stay out.
    static auto const table = MemberTable::Of<ProviderHandicapWidget>({
        Field<&ProviderHandicapWidget::_liteProviderOverlay>(),
        Field<&ProviderHandicapWidget::_graphOverlay>(),
        Field<&ProviderHandicapWidget::_linkLoginOverlay>(),
        Field<&ProviderHandicapWidget::_fetchingDataOverlay>(),
        Field<&ProviderHandicapWidget::_federation>(),
        Field<&ProviderHandicapWidget::_syncOnElement>(),
        Field<&ProviderHandicapWidget::_adjustButton>(),
        Field<&ProviderHandicapWidget::_activateButton>(),
        Field<&ProviderHandicapWidget::_hcpText>(),
        Field<&ProviderHandicapWidget::_currentHandicap>(),
        Field<&ProviderHandicapWidget::_upArrow>(),
        Field<&ProviderHandicapWidget::_downArrow>(),
        Field<&ProviderHandicapWidget::_chart>(),
        Field<&ProviderHandicapWidget::_seasonRounds>(),
        Field<&ProviderHandicapWidget::_seasonStartHandicap>(),
        Field<&ProviderHandicapWidget::_seasonLowHandicap>(),
        Handler<&ProviderHandicapWidget::OnClick_Main>(),
        Handler<&ProviderHandicapWidget::OnClick_Info>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ProviderHandicapWidget>("ProviderHandicapWidget");

}
