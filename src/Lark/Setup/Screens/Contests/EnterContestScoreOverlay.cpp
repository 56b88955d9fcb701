#include "Lark/Setup/Screens/Contests/EnterContestScoreOverlay.h"

#include <algorithm>
#include <utility>

#include "Core/Format.h"
#include "Core/Hub.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Overlays/OverlayStatusMessage.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Contests/ContestPrompts.h"
#include "Lark/Setup/Screens/Contests/ContestTexts.h"
#include "Lark/Setup/Screens/Contests/DistancePicker.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Box.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;
namespace PoolingSystem = Stage::PoolingSystem;
using Shell::AppCanvas;
using Shell::ColorManager;
using Texts::ScriptLocalization::Get;

// A player with the button for their result.
class EnterContestScorePlayerElem final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<EnterContestScorePlayerElem>({
            Field<&EnterContestScorePlayerElem::_playerName>(),
            Field<&EnterContestScorePlayerElem::_plate>(),
            Field<&EnterContestScorePlayerElem::_buttonText>(),
            Handler<&EnterContestScorePlayerElem::OnClick_Result>(),
        });
        return table;
    }

    void Setup(Game::PlayerPtr player, std::function<void(Game::Player const&)> onTapped)
    {
        _player = std::move(player);
        _onTapped = std::move(onTapped);
        _playerName->SetText(Texts::Outside(_player->FullName()));
    }

    void Show(Game::Contest contest, ContestResults const& standings)
    {
        auto const result = std::ranges::find(standings, _player->UserId, &Game::ContestResult::PlayerId);
        bool const isSet = result != standings.end() && (contest.IsMeasured || result == standings.begin());
        if (contest.IsMeasured)
            _buttonText->SetText(isSet ? ContestTexts::Result(contest, result->Value) : Get("ExtraGames_04"));
        else
            _buttonText->SetText(Get(isSet ? "Cancel" : "ExtraGames_03"));
        _plate->SetColor(ColorManager::GetColor(isSet ? "SCORE_ENTRY_WHITE" : "MINT"));
        _plate->SetBorderWidth(isSet ? 4 : 0);
    }

private:
    void OnClick_Result() { _onTapped(*_player); }

    Handle<Stage::Label> _playerName;
    Handle<Stage::Box> _plate;
    Handle<Stage::Label> _buttonText;
    Game::PlayerPtr _player;
    std::function<void(Game::Player const&)> _onTapped;
};

void EnterContestScoreOverlay::Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round,
    Game::RoundGroupPtr const& group, int hole, std::function<void()> onClose)
{
    if (!game || !round || !group || round->GenericConfig.IsScoringDisabled)
        return;
    auto* const overlay =
        AppCanvas::Instance()->OpenResourceToView<EnterContestScoreOverlay>("UI/Elements/EnterContestScoreOverlay");
    overlay->_onClose = std::move(onClose);
    overlay->Setup(game, *round, *group, hole);
}

void EnterContestScoreOverlay::Setup(
    Game::GameEventPtr const& game, Game::EventRound const& round, Game::RoundGroup const& group, int hole)
{
    _game = game;
    _contest = round.Contests.GetByHole(hole);
    _draft.emplace(*game, round, hole);
    _title->SetText(Format::Text("{0} | {1} {2} ", ContestTexts::Name(_contest.Type), Get("Hole"), hole));
    PoolingSystem::Release(_playerElements, /*clearList=*/true);
    for (auto const& entry : group.GetPlayersInOrder()) {
        if (auto const player = game->GetPlayer(entry.UserId)) {
            auto* const row = Stage::PoolingExtensions::AddChildren(_rows.Get(), _rowTemplate.Get());
            _playerElements.emplace_back(row->GetComponent<EnterContestScorePlayerElem>())
                ->Setup(player, [this](auto const& tapped) { OnPlayerTapped(tapped); });
        }
    }
    UpdateViewContent();
    _synced =
        GameManager::OnGameSyncedToServer().Add([this](auto const&, Game::EventRoundPtr const& synced, auto const&) {
            if (!synced || synced->GenericConfig.IsScoringDisabled)
                PoolingSystem::Release(this);
        });
}

void EnterContestScoreOverlay::UpdateViewContent()
{
    auto const standings = _draft->Standings();
    auto const leader = standings.empty() ? nullptr : _game->GetPlayer(standings.front().PlayerId);
    _leaderComponent->Setup(leader, leader ? ContestTexts::Result(_contest, standings.front().Value) : "");
    _noResultsElement->SetActive(!leader);
    for (auto const& row : _playerElements)
        row->Show(_contest, standings);
    _closeButtonText->SetTerm(_draft->IsEdited() ? "PlayerCard_SaveChanges" : "Close");
}

void EnterContestScoreOverlay::OnPlayerTapped(Game::Player const& player)
{
    auto const playerId = player.UserId;
    if (!_contest.IsMeasured) {
        _draft->ToggleClaim(playerId, ServerTime::Time());
        return UpdateViewContent();
    }
    auto const picker = AppCanvas::Instance()->OpenResourceToView<DistancePicker>("UI/Elements/PickerDistance");
    picker->OnValuePicked.Add(this, [this, playerId](double inches) {
        _draft->SetResult(playerId, inches);
        UpdateViewContent();
    });
    picker->OnValueCleared.Add(this, [this, playerId] {
        _draft->RemoveResult(playerId);
        UpdateViewContent();
    });
    auto const standings = _draft->Standings();
    auto const former = std::ranges::find(standings, playerId, &Game::ContestResult::PlayerId);
    using enum DistancePicker::PickerType;
    picker->Open(
        Get("EnterContestScript_3", "{0}: {1}", ContestTexts::Name(_contest.Type), Texts::Outside(player.FullName())),
        _contest.Type == Game::ContestType::LongestDrive ? NOCENTIMETERS : CENTIMETERS, /*allowClear=*/true,
        former == standings.end() ? 0 : former->Value);
}

void EnterContestScoreOverlay::OnClick_Close()
{
    _draft->Save(_game);
    TaskUtils::Forget(GameManager::ForceIndependentSync());
    auto const callback = std::exchange(_onClose, {});
    PoolingSystem::Release(this);
    if (callback)
        callback();
}

void EnterContestScoreOverlay::OnEnable() { Hub::Publish(Controls::OverlayStatusMessage{this, /*IsOpen=*/true}); }

void EnterContestScoreOverlay::OnDisable()
{
    _synced.End();
    Hub::Publish(Controls::OverlayStatusMessage{this, /*IsOpen=*/false});
}

MemberTable const& EnterContestScoreOverlay::Members()
{
    static auto const table = MemberTable::Of<EnterContestScoreOverlay>({
        Field<&EnterContestScoreOverlay::_title>(),
        Field<&EnterContestScoreOverlay::_leaderComponent>(),
        Field<&EnterContestScoreOverlay::_noResultsElement>(),
        Field<&EnterContestScoreOverlay::_rows>(),
        Field<&EnterContestScoreOverlay::_rowTemplate>(),
        Field<&EnterContestScoreOverlay::_closeButtonText>(),
        Handler<&EnterContestScoreOverlay::OnClick_Close>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<EnterContestScorePlayerElem>("EnterContestScorePlayerElem"),
    Stage::ComponentType::Add<EnterContestScoreOverlay>("EnterContestScoreOverlay"),
};

}
