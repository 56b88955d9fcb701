#include <algorithm>
#include <vector>

#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Play/Screens/EditScores/ScoreRow.h"
#include "Lark/Play/Screens/EditScores/SelectPlayerElement.h"
#include "Lark/Play/Screens/Keyboard/EnterScoreOverlayView.h"
#include "Lark/Results/Screens/PlayerWidget.h"
#include "Lark/Setup/Model/GameFormatUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Game;
using namespace GameSession;
using namespace Stage;
using Shell::PopupManager;

// Corrects the scores of a round after play, one player or team at a time.
class EditScoresView final : public GameSession::GameView {
public:
    static MemberTable const& Members();

private:
    void OnGameViewOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnCurrentGameChanged(GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&) override;
    void OnClose() override;
    using GameView::OnClose;
    using GameView::OnOpen;

    HoleEntry Entry(int hole = 0) const;
    static std::vector<int64_t> GetIds();
    void Refresh();
    void ShowScores();
    void OnClick_ShowPlayerList();
    void OnPlayerListClosed() { _playerWidget->RotateArrow(0, _animationDuration); }
    Task<> TrySelect(int64_t id);
    void EditScore(int hole);
    Task<> Send();
    void OnClick_Done() { Shell::Router::PreviousOrDefault(); }

    Handle<Results::PlayerWidget> _playerWidget;
    Handle<Controls::BottomSheet> _playerSheet;
    Handle<Node> _playerListContainer;
    Handle<SelectPlayerElement> _playerElement;
    Handle<Controls::ItemList> _scoreList;
    Handle<ScoreRow> _scoreRow;
    Handle<Label> _totalScore;
    float _animationDuration = 1;

    bool _isLoaded = false;
    int64_t _selectedUser = 0; // A player, or a team that shares its ball.
    Subscription _entries;
    LatestLoad _sending{this};
    LatestLoad _question{this};
};

void EditScoresView::OnGameViewOpen(Shell::ViewContext const&, bool /*isPrevious*/)
{
    _isLoaded = false;
    _playerSheet->Close();
    _playerWidget->Reset();
    _playerWidget->GetNode()->SetActive(false);
    _totalScore->SetText("-");
    _scoreList->ShowLoading();
}

void EditScoresView::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/, GameEventPtr const&,
    EventRoundPtr const& round, RoundGroupPtr const&)
{
    // After a failed load the current game may be another one.
    if (!round || std::to_string(round->Id()) != context.GetParam("roundid"))
        return _scoreList->Show({});
    _isLoaded = true;
    GameManager::SetIsEditing(true);
    _entries =
        EnterScoreOverlayView::OnEnterScoreOverlayClosed().Add([this](auto const&) { TaskUtils::Forget(Send()); });
    Refresh();
}

void EditScoresView::OnCurrentGameChanged(GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&)
{
    if (_isLoaded)
        Refresh();
}

void EditScoresView::OnClose()
{
    _selectedUser = 0;
    _entries.End();
    GameManager::SetIsEditing(false);
}

// Of the selected user's group.
HoleEntry EditScoresView::Entry(int hole) const
{
    auto const& game = GameManager::Current();
    auto const group = game->GetGroupByUserId(GameManager::CurrentRoundId(), _selectedUser);
    return {game, GameManager::CurrentRound(), group, hole};
}

// The golfer who has made the game corrects every card of the round, others those of their group.
std::vector<int64_t> EditScoresView::GetIds()
{
    auto const& game = GameManager::Current();
    bool const isCreator = game->IsCreator(Shell::SignedInUserId());
    std::vector<int64_t> ids;
    for (auto const& group : game->GetGroups(GameManager::CurrentRoundId())) {
        auto const ofGroup = GetScoringUnits(*game, *group);
        if (isCreator || group->Id() == GameManager::CurrentGroupId())
            ids.insert(ids.end(), ofGroup.begin(), ofGroup.end());
    }
    // In a garbled answer a team can belong to a group that doesn't know it.
    std::erase_if(ids, [&](int64_t id) { return !game->GetGroupByUserId(GameManager::CurrentRoundId(), id); });
    return ids;
}

void EditScoresView::Refresh()
{
    auto const ids = GetIds();
    _playerWidget->GetNode()->SetActive(!ids.empty());
    if (ids.empty())
        return _scoreList->Show({});
    if (std::ranges::count(ids, _selectedUser) == 0) {
        auto const own = std::ranges::find_if(ids, [&](int64_t id) { return Entry().IsOwn(id); });
        _selectedUser = own != ids.end() ? *own : ids.front();
    }
    auto const entry = Entry();
    _playerWidget->UpdateWidget(*entry.Event, *entry.Round, *entry.Group, _selectedUser, !entry.ScoresTeams());
    ShowScores();
}

void EditScoresView::ShowScores()
{
    auto entry = Entry();
    auto const course = entry.Event->GetCourseByRoundId(entry.Round->Id());
    auto const player = entry.Event->GetPlayer(_selectedUser);
    Controls::RowList rows;
    int total = 0;
    for (entry.Hole = 1; entry.Hole <= 18; ++entry.Hole) {
        if (!HolesTypeExtensions::Includes(entry.Round->HolesType(), entry.Hole))
            continue;
        auto score = entry.ScoreOf(_selectedUser);
        score.Rudev &= Setup::GameFormatUtils::IsRudev(entry.Round.get());
        total += std::max(score.Strokes, 0);
        rows.Add(_scoreRow, score, course ? course->GetHole(entry.Hole) : Courses::CourseHole(),
            player ? player->Gender : Gender::male, [this, hole = entry.Hole] { EditScore(hole); });
    }
    _scoreList->Show(std::move(rows));
    _totalScore->SetText(std::to_string(total));
}

void EditScoresView::OnClick_ShowPlayerList()
{
    auto const entry = Entry();
    auto const onSelected = [this](int64_t id) { TaskUtils::Forget(TrySelect(id)); };
    PoolingSystem::ReleaseChildren(_playerListContainer.Get());
    for (auto const id : GetIds()) {
        auto const row = PoolingExtensions::AddChildren(_playerListContainer.Get(), _playerElement->GetNode())
                             ->GetComponent<SelectPlayerElement>();
        if (entry.ScoresTeams())
            row->Setup(*entry.Event, entry.Round->Id(), *entry.Event->GetTeamById(id), onSelected);
        else if (auto const player = entry.Event->GetPlayer(id, /*includeDeleted=*/true))
            row->Setup(*player, onSelected);
        row->SetSelection(id == _selectedUser);
    }
    _playerSheet->Open();
    _playerWidget->RotateArrow(180, _animationDuration);
}

Task<> EditScoresView::TrySelect(int64_t id)
{
    auto const group = GameManager::Current()->GetGroupByUserId(GameManager::CurrentRoundId(), id);
    if (group && group->GetPlayer(id).HcpStatus != Handicaps::WHSRoundStatus::NONE) {
        bool const isConfirmed = co_await _question.Only(
            PopupManager::Confirm(Texts::ScriptLocalization::Get("EditScores_Error_HCPRound_Title"),
                Texts::ScriptLocalization::Get("EditScores_Error_HCPRound_Other_Player")));
        if (!isConfirmed)
            co_return;
    }
    _selectedUser = id;
    _playerSheet->Close();
    Refresh();
}

void EditScoresView::EditScore(int hole)
{
    GameManager::SetCurrentHole(hole);
    auto const entry = Entry();
    EnterScoreOverlayView::Open(
        entry.Event, entry.Round, entry.Group, _selectedUser, {.SinglePlayer = true, .AllowClosedEdit = true});
}

Task<> EditScoresView::Send()
{
    auto const error = co_await _sending.Only(GameManager::ForceIndependentSync({.SyncInSpectateMode = true}));
    if (error && Api::Connection::IsRefused(*error)) // Otherwise the phone keeps it until the network is back.
        PopupManager::Error(error);
    Refresh();
}

MemberTable const& EditScoresView::Members()
{
    static auto const table = MemberTable::Of<EditScoresView, GameView>({
        Field<&EditScoresView::_playerWidget>(),
        Field<&EditScoresView::_playerSheet>(),
        Field<&EditScoresView::_playerListContainer>(),
        Field<&EditScoresView::_playerElement>(),
        Field<&EditScoresView::_scoreList>(),
        Field<&EditScoresView::_scoreRow>(),
        Field<&EditScoresView::_totalScore>(),
        Field<&EditScoresView::_animationDuration>(),
        Handler<&EditScoresView::OnClick_ShowPlayerList>(),
        Handler<&EditScoresView::OnPlayerListClosed>(),
        Handler<&EditScoresView::OnClick_Done>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<EditScoresView>("EditScoresView");

}
