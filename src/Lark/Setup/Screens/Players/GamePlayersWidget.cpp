#include "Lark/Setup/Screens/Players/GamePlayersWidget.h"

#include <algorithm>
#include <tuple>

#include <fmt/format.h>

#include "Core/Text.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
using Texts::ScriptLocalization::Get;

std::vector<PlayerPtr> SortForList(std::vector<PlayerPtr> players)
{
    std::ranges::stable_sort(players, {}, [](PlayerPtr const& player) {
        return std::tuple(!Social::CommunityAPI::IsFriend(player->UserId),
            !Social::CommunityAPI::IsFavorite(player->UserId), Text::ToUpper(player->FirstName));
    });
    return players;
}

void GamePlayersWidget::Setup(GameEventPtr const& game, EventRoundPtr const& round)
{
    if (!game || !round)
        return Reset();
    auto players = SortForList(game->GetPlayersByRoundId(round->Id()));
    // Every score changes the game: a list that has been opened in full stays so.
    if (round->Id() == _roundId && std::ranges::equal(players, _players, {}, &Player::UserId, &Player::UserId))
        return RefreshItems();
    Reset();
    _game = game;
    _roundId = round->Id();
    _players = std::move(players);
    _title->SetText(fmt::format("{} ({})", Get("GameSummaryView_Players"), _players.size()));
    ShowPlayers(std::min(_players.size(), size_t(_playerLimit)));
}

void GamePlayersWidget::ShowPlayers(size_t count)
{
    auto const course = _game->GetCourseByRoundId(_roundId);
    for (size_t index = _instantiated.size(); index < count; ++index) {
        auto const& player = *_players[index];
        auto const group = _game->GetGroupByUserId(_roundId, player.UserId);
        auto const entry = group ? group->GetPlayer(player.UserId) : PlayerRef();
        auto const row = Stage::PoolingSystem::Get(_playerElement);
        row->GetNode()->SetParent(_rows.Get());
        row->GetNode()->SetActive(true);
        row->SetUserData(player, entry.IsValid() ? std::optional(float(entry.Hcp)) : std::nullopt,
            course ? Courses::TeeName(course->GetTeeboxById(entry.TeeboxId).Name) : "",
            {.ShowDivider = index + 1 < _players.size()});
        _instantiated.emplace_back(row);
    }
    _viewAllButton->SetActive(count < _players.size());
}

void GamePlayersWidget::RefreshItems()
{
    for (auto const& row : _instantiated)
        row->RefreshData();
}

void GamePlayersWidget::Reset()
{
    Stage::PoolingSystem::Release(_instantiated, /*clearList=*/true);
    _viewAllButton->SetActive(false);
    _title->SetText(Get("Players"));
    _players.clear();
    _roundId = 0;
    _game.reset();
}

MemberTable const& GamePlayersWidget::Members()
{
    static auto const table = MemberTable::Of<GamePlayersWidget>({
        Field<&GamePlayersWidget::_title>(),
        Field<&GamePlayersWidget::_rows>(),
        Field<&GamePlayersWidget::_playerElement>(),
        Field<&GamePlayersWidget::_viewAllButton>(),
        Field<&GamePlayersWidget::_playerLimit>(),
        Handler<&GamePlayersWidget::OnClick_ViewPlayers>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GamePlayersWidget>("GamePlayersWidget");

}
