#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Achievements/Screens/Challenges/Details/ChallengeDetailsHeader.h"
#include "Lark/Achievements/Screens/Challenges/Details/ChallengeLeaderboardElement.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Controls/Lists/ScrollFades.h"
#include "Lark/GameSession/Model/Leaderboard.h"
#include "Lark/GameSession/Services/LeaderboardsAPI.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;

// One challenge, with the leaderboard of everyone or of the golfer's friends.
class ChallengeDetailsView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    using Entries = ChallengeDetailsHeader::Entries;

    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    Task<> FetchChallenge(bool isPrevious, bool forceRefresh);
    Task<> LoadLeaderboard();
    void ShowRows();
    Entries Board(std::string_view type) const;
    std::string OwnRankingPosition() const;
    ChallengeCallback ForShownChallenge(void (ChallengeDetailsView::*handler)());
    void ChallengeJoined();
    void ChallengeLeft();
    void ChangeTab(bool everyone);
    Task<> Refresh();
    void OnScroll();
    void OnClick_Close() { Router::PreviousOrDefault(); }
    void OnClick_ShowInfo();

    Handle<ChallengeDetailsHeader> _challengeDetailsHeader;
    Handle<ChallengeLeaderboardElement> _challengeLeaderboardElement;
    Handle<Node> _emptyLeaderboard;
    Handle<Node> _loadingLeaderboard;
    Handle<Controls::FailureNotice> _failedLeaderboard;
    Handle<Controls::ItemList> _list;
    Handle<Controls::ListScrollRect> _scrollRect;
    Handle<Controls::OnScrollFader> _scrollFader;
    float _contentBGOffset = 570;

    std::string _challengeId;
    int64_t _viewerId = 0; // Whose progress and friends are held.
    ChallengePtr _challenge;
    GameSession::LeaderboardListPtr _leaderboards;
    bool _isLeaderboardPending = false;
    ErrorPtr _leaderboardError;
    bool _filterEveryone = true;
    bool _isSideChosen = false; // By the golfer, or by the first boards of this opening.
    LatestLoad _load{this};
};

namespace {

Task<> MarkAsSeen(ChallengePtr challenge)
{
    auto const error = co_await Services::Need<ChallengesAPI>().MarkAsSeen(challenge);
    if (error)
        error->DebugLog("ChallengeDetailsView::FetchChallenge: ");
}

}

void ChallengeDetailsView::OnCreate()
{
    ViewBase::OnCreate();
    ReloadAfter({Happening::Round},
        [this] { TaskUtils::Forget(FetchChallenge(/*isPrevious=*/false, /*forceRefresh=*/false)); });
}

void ChallengeDetailsView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    auto const id = context.GetParam("challengeid");
    bool const isSame = id == _challengeId && _viewerId == Shell::SignedInUserId();
    if (!isSame) {
        _challengeId = id;
        _viewerId = Shell::SignedInUserId();
        _challenge = nullptr;
        _leaderboards = nullptr;
        _list->ShowLoading();
    }
    if (!isSame || !isPrevious) {
        _isSideChosen = false;
        _list->ScrollToStart();
        _scrollFader->Reset();
    }
    TaskUtils::Forget(FetchChallenge(isPrevious && isSame, /*forceRefresh=*/false));
}

Task<> ChallengeDetailsView::FetchChallenge(bool isPrevious, bool forceRefresh)
{
    auto const challenge = co_await _load.Only(Services::Need<ChallengesAPI>().Get(_challengeId, forceRefresh));
    if (challenge.HasError() || !challenge.Value()) {
        auto const error = challenge.HasError() ? challenge.Error() : Error::ChallengeInvalid();
        error->DebugLog("ChallengeDetailsView::FetchChallenge: ");
        Analytics::LogError(error);
        co_return _list->ShowFailed(error);
    }
    _challenge = challenge.Value();
    TaskUtils::Forget(MarkAsSeen(_challenge));
    if (!isPrevious || !_leaderboards || _isLeaderboardPending) // Leaving the page has cut a load off.
        co_await LoadLeaderboard();
    else
        ShowRows();
}

// After a failure the former boards stay.
Task<> ChallengeDetailsView::LoadLeaderboard()
{
    if (!_challenge) // The notice of the challenge before this one has tried again.
        co_return;
    _isLeaderboardPending = true;
    ShowRows();
    auto const boards =
        co_await _load.Only(GameSession::LeaderboardsAPI::ForChallengeById(_challengeId, /*force=*/true));
    _isLeaderboardPending = false;
    _leaderboardError = boards.Error();
    if (!boards.HasError())
        _leaderboards = boards.Value();
    ShowRows();
    _isSideChosen |= !boards.HasError();
}

void ChallengeDetailsView::ShowRows()
{
    if (!_isSideChosen)
        _filterEveryone = Board("friends").empty();
    Controls::RowList rows;
    rows.Add(_challengeDetailsHeader, _challenge,
        ChallengeDetailsHeader::Standing{OwnRankingPosition(), Board("friends"), _filterEveryone},
        ChallengeDetailsHeader::Callbacks{.OnJoined = ForShownChallenge(&ChallengeDetailsView::ChallengeJoined),
            .OnLeft = ForShownChallenge(&ChallengeDetailsView::ChallengeLeft),
            .OnTabChanged = [this](bool everyone) { ChangeTab(everyone); }});
    auto const entries = Board(_filterEveryone ? "all" : "friends");
    for (auto const& entry : entries)
        rows.Add(_challengeLeaderboardElement, entry, _challenge->ZeroValue.empty() ? "-" : _challenge->ZeroValue);
    if (entries.empty() && _isLeaderboardPending)
        rows.Add(_loadingLeaderboard);
    else if (entries.empty() && _leaderboardError)
        rows.AddWith(_failedLeaderboard, [this](Controls::FailureNotice& notice) {
            notice.Setup(_leaderboardError, [this] { TaskUtils::Forget(LoadLeaderboard()); });
        });
    else if (entries.empty())
        rows.Add(_emptyLeaderboard);
    _list->Show(std::move(rows));
}

ChallengeDetailsView::Entries ChallengeDetailsView::Board(std::string_view type) const
{
    auto const entries = _leaderboards ? _leaderboards->GetEntriesByType(type) : nullptr;
    return entries ? *entries : Entries();
}

std::string ChallengeDetailsView::OwnRankingPosition() const
{
    for (auto const& entry : Board("all")) {
        if (entry.User && entry.User->UserId == _viewerId)
            return entry.PositionString.substr(0, entry.PositionString.find_last_not_of('.') + 1);
    }
    return {};
}

// The answer to joining or leaving may come when another challenge is shown.
ChallengeCallback ChallengeDetailsView::ForShownChallenge(void (ChallengeDetailsView::*handler)())
{
    return [self = Handle<ChallengeDetailsView>(this), handler](ChallengePtr const& challenge) {
        if (!self || challenge->Id != self->_challengeId)
            return;
        self->_challenge = challenge;
        (self.Get()->*handler)();
    };
}

void ChallengeDetailsView::ChallengeJoined() { TaskUtils::Forget(LoadLeaderboard()); }

void ChallengeDetailsView::ChallengeLeft()
{
    if (_leaderboards)
        _leaderboards->RemoveUser(_viewerId);
    TaskUtils::Forget(LoadLeaderboard()); // The others have moved up.
}

void ChallengeDetailsView::ChangeTab(bool everyone)
{
    _filterEveryone = everyone;
    _isSideChosen = true;
    ShowRows();
}

Task<> ChallengeDetailsView::Refresh()
{
    if (_challenge)
        (void)co_await _load.Only(Services::Need<ChallengesAPI>().RefreshProgress());
    co_await FetchChallenge(/*isPrevious=*/false, /*forceRefresh=*/true);
}

void ChallengeDetailsView::OnScroll() { _scrollFader->SetFade(_scrollRect->ViewportPosition() > _contentBGOffset); }

void ChallengeDetailsView::OnClick_ShowInfo()
{
    if (_challenge)
        OpenChallengeInfo(_challengeId, "chinfocallback", ForShownChallenge(&ChallengeDetailsView::ChallengeLeft));
}

MemberTable const& ChallengeDetailsView::Members()
{
    static auto const table = MemberTable::Of<ChallengeDetailsView, ViewBase>({
        Field<&ChallengeDetailsView::_challengeDetailsHeader>(),
        Field<&ChallengeDetailsView::_challengeLeaderboardElement>(),
        Field<&ChallengeDetailsView::_emptyLeaderboard>(),
        Field<&ChallengeDetailsView::_loadingLeaderboard>(),
        Field<&ChallengeDetailsView::_failedLeaderboard>(),
        Field<&ChallengeDetailsView::_list>(),
        Field<&ChallengeDetailsView::_scrollRect>(),
        Field<&ChallengeDetailsView::_scrollFader>(),
        Field<&ChallengeDetailsView::_contentBGOffset>(),
        Handler<&ChallengeDetailsView::Refresh>(),
        Handler<&ChallengeDetailsView::LoadLeaderboard>(),
        Handler<&ChallengeDetailsView::OnScroll>(),
        Handler<&ChallengeDetailsView::OnClick_Close>(),
        Handler<&ChallengeDetailsView::OnClick_ShowInfo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeDetailsView>("ChallengeDetailsView");

}
