/*
 * Turns the hole results of a contest's cards into an ordered leaderboard with position texts.
 * RankCards adds up each card, gives it a standing and a key, and sorts by these; SetPositions
 * then takes each run of equal cards, lets TieBreaker reorder it where that is allowed, and writes
 * the positions. Until the end the work goes through pointers into the contest's own cards, which
 * the sorted list replaces last. Card.Earlier and Card.Status are read without a null check, so
 * both have to be set beforehand.
 */
#include "Scoring/Ranking.h"

#include <algorithm>
#include <cctype>
#include <functional>
#include <map>
#include <span>
#include <tuple>

namespace Lark::Scoring {

std::string ToParText(int toPar)
{
    if (toPar == 0)
        return "E";
    return (toPar > 0 ? "+" : "") + std::to_string(toPar);
}

bool HasTotal(Card const& card) { return card.IsValid && card.Earlier->IsValid; }

int GetTotalToPar(Card const& card) { return card.Result + card.Earlier->ToPar; }

// The short form that fits into the column of positions.
static std::string GetStatusText(std::string const& status)
{
    // Spaces and case are dropped first, so "No Show" is compared as NOSHOW and gives NS.
    std::string text;
    for (char const letter : status) {
        if (!std::isspace(static_cast<unsigned char>(letter)))
            text += char(std::toupper(static_cast<unsigned char>(letter)));
    }
    if (text.starts_with("WITHDR"))
        return "WD";
    if (text.starts_with("DISQ") || text == "DSQ")
        return "DQ";
    if (text.starts_with("RETIRED"))
        return "RTD";
    if (text == "NOSHOW")
        return "NS";
    // An unknown text stays if it is short enough, such as CUT; a longer one becomes a dash.
    return text.size() <= 3 ? text : "-";
}

bool IsDisqualified(std::string const& status) { return GetStatusText(status) == "DQ"; }

namespace {

// Adds to what the card already holds, so a second call for the same card would count its holes
// twice.
void AddUp(Contest const& contest, Card& card)
{
    BoardKind const& kind = contest.Results.Kind;
    int holesPlayed = 0;
    for (HoleResult const& hole : card.Holes) {
        if (hole.State == HoleState::Open)
            continue;
        ++holesPlayed;
        card.Result += hole.Result;
        card.IsValid &= hole.State == HoleState::Counted;
        if (int const score = kind.HasNetScores ? hole.Net : hole.Score; score != NoResult)
            card.Total += score;
    }
    card.IsStarted = holesPlayed > 0;
    // A format may have set the number itself, as RankCollege does; only a negative one is filled
    // in here.
    if (card.HolesPlayed < 0)
        card.HolesPlayed = holesPlayed;
}

// Where a card stands before anybody counts.
enum class Standing { Ranked, NotStarted, NoResult, Out };

// The order of the checks matters: a status overrides any result, and skins need no valid total.
// RankCards sorts by the enum, so its order is that of the board.
Standing GetStanding(Contest const& contest, Card const& card)
{
    if (!card.Status->empty())
        return Standing::Out;
    if (contest.Results.Kind.IsSkins)
        return card.IsStarted ? Standing::Ranked : Standing::NotStarted;
    if (!HasTotal(card))
        return Standing::NoResult;
    // Whoever has yet to start this round is still ranked on earlier ones.
    return card.IsStarted || card.Earlier->Count > 0 ? Standing::Ranked : Standing::NotStarted;
}

// Breaks a tie: the card with the lower value is ahead.
class TieBreaker {
public:
    explicit TieBreaker(Contest const& contest) : _contest(contest)
    {
        // Formats that don't use the stroke index take the same part of the handicap off as of the round.
        _takesPartOfHandicap = contest.Settings.UseHandicaps && contest.Rules.ScoreBall == ScoreStrokes
            && contest.Rules.ScoreBoard == RankBalls;
    }

    int Compare(Card const& left, Card const& right) const
    {
        TieBreak const rule = _contest.Settings.TieBreakRule;
        if (rule == TieBreak::Countback) {
            if (int const difference = CompareRounds(left, right))
                return difference;
        }
        // Holes and handicaps count as they are in the last round, on whose board the tie is broken once it is played.
        if (_contest.Round.HasLaterRound || !left.IsStarted)
            return 0;
        switch (rule) {
        case TieBreak::None:
            break;
        case TieBreak::Handicap:
            return left.Handicap - right.Handicap;
        case TieBreak::PlayingHandicap:
            return left.PlayingHandicap - right.PlayingHandicap;
        case TieBreak::Countback:
            for (int const holes : {9, 6, 3, 1}) {
                if (int const difference = GetLast(left, holes) - GetLast(right, holes))
                    return difference;
            }
        }
        return 0;
    }

private:
    // The latest round in which they differ, so that the boards of all rounds agree.
    int CompareRounds(Card const& left, Card const& right) const
    {
        if (!_contest.Round.IsMultiround || _contest.Results.Kind.IsSkins)
            return 0;
        // Key 0 is this contest's round, and higher keys are looked at first. A round found on one
        // card only is compared with 0.
        std::map<int, int, std::greater<>> differences{{0, left.Result - right.Result}};
        for (auto const& [round, toPar] : left.Earlier->Results)
            differences[round] += toPar;
        for (auto const& [round, toPar] : right.Earlier->Results)
            differences[round] -= toPar;
        auto const found = std::ranges::find_if(differences, [](auto const& entry) { return entry.second != 0; });
        return found == differences.end() ? 0 : found->second;
    }

    // The last holes of the course, wherever the group has started.
    int GetLast(Card const& card, int count) const
    {
        RoundHoles const& holes = _contest.Round.Holes;
        int result = 0;
        for (int i = holes.First + holes.Count - count; i < holes.First + holes.Count; ++i) {
            HoleResult const& hole = card.Holes[size_t(i)];
            // Subtracted, because more skins are better but the lower value wins.
            if (_contest.Results.Kind.IsSkins)
                result -= hole.IsSkinWon;
            else
                result += _takesPartOfHandicap ? hole.ToPar : hole.Result;
        }
        // Multiplied by the number of holes to compare fractions of a handicap in whole numbers: 5
        // over par on the last 9 of 18 with a playing handicap of 10 gives 5 * 18 - 10 * 9 = 0.
        return _takesPartOfHandicap ? result * holes.Count - card.PlayingHandicap * count : result;
    }

    Contest const& _contest;
    bool _takesPartOfHandicap;
};

struct RankedCard {
    Card* Source;
    Standing Place;
    int Key; // Lower is better.
};

// Everybody in `tied` has the same result. A tie is broken once all of them have finished, and until one has begun.
void SetPositions(Contest const& contest, std::span<RankedCard> tied, int position)
{
    if (Standing const place = tied.front().Place; place != Standing::Ranked) {
        for (RankedCard const& entry : tied) {
            entry.Source->Position = place == Standing::NotStarted ? " "
                : place == Standing::NoResult                      ? "-"
                                                                   : GetStatusText(*entry.Source->Status);
        }
        return;
    }
    TieBreaker const tieBreaker(contest);
    int const holesPlayed = tied.front().Source->HolesPlayed;
    bool const isBetweenRounds = holesPlayed == 0 || holesPlayed == contest.Round.Holes.Count;
    // All cards must have played equally many holes, none or the full round, and equally many
    // earlier rounds; otherwise the position stays shared.
    bool const isBroken = isBetweenRounds && std::ranges::all_of(tied, [&](RankedCard const& entry) {
        EarlierRounds const& others = *entry.Source->Earlier;
        return entry.Source->HolesPlayed == holesPlayed && !others.IsUnderWay
            && others.Count == tied.front().Source->Earlier->Count;
    });
    if (isBroken) {
        std::ranges::stable_sort(tied, [&](RankedCard const& left, RankedCard const& right) {
            return tieBreaker.Compare(*left.Source, *right.Source) < 0;
        });
    }
    // Cards that the tie-breaker can't separate share a position. If three are tied at 3 and only
    // the first is separated, they get "3.", "t4." and "t4."; with ShowTiedPositions all three get
    // "t3." in the order just found.
    for (size_t i = 0, end; i < tied.size(); i = end) {
        auto const isShared = [&](size_t other) {
            return !isBroken || contest.Settings.ShowTiedPositions
                || tieBreaker.Compare(*tied[i].Source, *tied[other].Source) == 0;
        };
        for (end = i + 1; end < tied.size() && isShared(end);)
            ++end;
        for (size_t entry = i; entry < end; ++entry)
            tied[entry].Source->Position = GetPositionText(position + int(i), end - i > 1) + ".";
    }
}

}

std::string GetPositionText(int position, bool isShared) { return (isShared ? "t" : "") + std::to_string(position); }

void RankCards(Contest& contest)
{
    std::vector<Card>& cards = contest.Results.Cards;
    std::vector<RankedCard> order;
    order.reserve(cards.size());
    for (Card& card : cards) {
        AddUp(contest, card);
        Standing const place = GetStanding(contest, card);
        int const key = contest.Results.Kind.IsSkins ? -card.SkinsWon : GetTotalToPar(card);
        // Cards outside the ranking get one key, so that those of a standing form a single run.
        order.push_back({&card, place, place == Standing::Ranked ? key : 0});
    }

    // Of those with the same result, whoever has played more holes is named first.
    std::ranges::stable_sort(order, {},
        [](RankedCard const& entry) { return std::tuple(entry.Place, entry.Key, -entry.Source->HolesPlayed); });
    for (auto first = order.begin(); first != order.end();) {
        auto const last = std::find_if(first, order.end(),
            [&](RankedCard const& entry) { return entry.Place != first->Place || entry.Key != first->Key; });
        // A position is one more than the number of cards before the run: after two at t1 comes 3.
        SetPositions(contest, {first, last}, int(first - order.begin()) + 1);
        first = last;
    }

    // `order` points into `cards`, so the sorted list is built aside and replaces them only when
    // the pointers are no longer needed.
    std::vector<Card> ranked;
    ranked.reserve(cards.size());
    for (RankedCard const& entry : order)
        ranked.push_back(std::move(*entry.Source));
    cards = std::move(ranked);
}

}
