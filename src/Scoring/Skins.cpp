#include <algorithm>
#include <functional>

#include "Scoring/Contest.h"
#include "Scoring/Ranking.h"

namespace Lark::Scoring {

namespace {

// Each playing group plays for its own skins: one a hole, for the player whose score is lower than everybody else's.
class GroupSkins {
public:
    GroupSkins(Contest& contest, Group const& group) : _contest(contest), _group(group), _balances(group.Players.size())
    {
    }

    // Returns the skins that wait for the next hole to be won.
    int Play()
    {
        if (std::ranges::count_if(_group.Players, [this](int player) { return TakesPart(GetBall(player)); }) < 2)
            return 0; // Nobody to play against.
        RoundHoles const& holes = _contest.Round.Holes;
        bool const carryOver = _contest.Settings.SkinsCarryOver;
        int carried = 0;
        for (int played = 0; played < holes.Count; ++played) {
            int const hole = holes.InPlayingOrder(_group.StartHole, played);
            if (IsAny(hole, &Ball::IsAwaited)) {
                if (carryOver)
                    break; // What the holes behind it are worth isn't known yet.
                continue;
            }
            if (!IsAny(hole, &Ball::IsPlayed))
                continue;
            if (int const winner = GetWinner(hole); winner >= 0) {
                Card& card = _contest.Results.Cards[size_t(winner)];
                card.Holes[size_t(hole)].IsSkinWon = true;
                card.SkinsWon += 1 + carried;
                Pay(hole, winner, 1 + carried);
                carried = 0;
            } else if (carryOver) {
                ++carried;
            }
        }
        return carried;
    }

    void SettleWagers() const
    {
        for (size_t i = 0; i < _balances.size(); ++i) {
            int const id = _contest.Round.Players[size_t(_group.Players[i])].Id;
            _contest.Results.Payments.push_back({id, _balances[i] * _contest.Settings.SkinsWager, {}});
        }
    }

private:
    Ball const& GetBall(int player) const { return _contest.Results.PlayerBalls[size_t(player)]; }

    // A player who has left without playing a hole never was in the game.
    static bool TakesPart(Ball const& ball)
    {
        return !ball.IsOut
            || std::ranges::any_of(ball.Scores->Strokes, [](int strokes) { return strokes != NotPlayed; });
    }

    // Everybody who played the hole pays for its skins to the winner.
    void Pay(int hole, int winner, int skins)
    {
        for (size_t i = 0; i < _balances.size(); ++i) {
            if (!GetBall(_group.Players[i]).IsPlayed(hole))
                continue;
            _balances[i] -= skins;
            _balances[size_t(std::ranges::find(_group.Players, winner) - _group.Players.begin())] += skins;
        }
    }

    bool IsAny(int hole, bool (Ball::*is)(int) const) const
    {
        return std::ranges::any_of(_group.Players, [&](int player) { return (GetBall(player).*is)(hole); });
    }

    int GetWinner(int hole) const
    {
        int winner = -1;
        int lowest = 0;
        bool isShared = true;
        for (int const player : _group.Players) {
            HoleResult const& result = GetBall(player).Holes[size_t(hole)];
            if (result.State != HoleState::Counted)
                continue;
            if (winner < 0 || result.Result < lowest) {
                winner = player;
                lowest = result.Result;
                isShared = false;
            } else if (result.Result == lowest) {
                isShared = true;
            }
        }
        return isShared ? -1 : winner;
    }

    Contest& _contest;
    Group const& _group;
    std::vector<int64_t> _balances; // Skins to be paid for, in the order of the group's players.
};

}

static void RankPayments(std::vector<Payment>& payments)
{
    std::ranges::stable_sort(payments, std::greater(), &Payment::Total);
    for (size_t i = 0, end; i < payments.size(); i = end) {
        for (end = i + 1; end < payments.size() && payments[end].Total == payments[i].Total;)
            ++end;
        for (size_t entry = i; entry < end; ++entry)
            payments[entry].Position = GetPositionText(int(i) + 1, end - i > 1);
    }
}

void RankSkins(Contest& contest)
{
    contest.Results.Kind.IsSkins = true;
    RankBalls(contest); // The cards come in the order of the players.
    for (Group const& group : contest.Round.Groups) {
        GroupSkins skins(contest, group);
        contest.Results.CarriedSkins.push_back(skins.Play());
        if (group.Players.size() > 1 && contest.Settings.SkinsWager > 0)
            skins.SettleWagers();
    }
    RankPayments(contest.Results.Payments);
}

}
