/*
 * Turns a scored board into the linked structures that callers of the library walk. The public
 * functions size a Pieces object, take structures, nodes and texts from it and return the top
 * structure, which outlives that object. FillCard and FillMatch write one entry of a leaderboard
 * with its holes, while MakePayments builds the list for a side of the extra game. They read the
 * results as scoring left them and pick what a column shows from the kind of the board.
 */
#include "Scoring/Answers.h"

#include <algorithm>
#include <cstddef>

#include "Scoring/Pieces.h"
#include "Scoring/Ranking.h"

namespace Lark::Scoring {

// Callers know these structures byte by byte.
static_assert(sizeof(ScorecardHoleListNode) == 32 && sizeof(ScorecardStruct) == 120);
static_assert(sizeof(LeaderboardPlayerListNode) == 128 && sizeof(LeaderboardStruct) == 24);
static_assert(sizeof(MatchplayHoleListNode) == 40 && sizeof(LeaderboardMatchplayScorecardStruct) == 40);
static_assert(sizeof(LeaderboardMatchPlayStruct) == 80 && sizeof(LeaderboardMatchplayListNode) == 88);
static_assert(sizeof(ExtraGamePlayerListNode) == 32 && sizeof(ExtraGameLeaderboardStruct) == 16);
static_assert(sizeof(InternalPluginStatusStruct) == 24 && offsetof(InternalPluginStatusStruct, activeEventId) == 20);
// Swapping two fields of equal size leaves sizeof as it was, so offsets are pinned down as well.
static_assert(offsetof(ScorecardStruct, isSkins) == 56 && offsetof(ScorecardStruct, hasHiddenHoles) == 64);
static_assert(offsetof(ScorecardStruct, position) == 72 && offsetof(ScorecardStruct, holes) == 112);
static_assert(
    offsetof(LeaderboardMatchPlayStruct, winner) == 28 && offsetof(LeaderboardMatchPlayStruct, teeboxId) == 72);

namespace {

constexpr char const* Version = "1.0";

constexpr int HolesOfNine = 9;

// Appends to a list of nodes that the caller walks and gives back one by one.
template<typename Node>
class List {
public:
    // Keeps the address of the caller's head pointer, which therefore has to stay where it is
    // while nodes are added. A list to which nothing is added leaves the head as it was.
    List(Pieces& pieces, Node*& first) : _pieces(pieces), _end(&first) {}

    // Hangs the new node on the pointer that ends the list, then moves on to that node's own next.
    // Nothing here writes next before another node follows, so the end of the list relies on Make
    // handing out nodes with a null next.
    auto& Add()
    {
        Node* const node = _pieces.Make<Node>();
        *_end = node;
        _end = &node->next;
        return node->value;
    }

private:
    Pieces& _pieces;
    Node** _end;
};

// The count is compared with the holes of this round, not with 18: after 9 holes a round of nine
// shows "F", a round of eighteen "9".
std::string GetThruText(int holesPlayed, Game const& game)
{
    return holesPlayed == game.Holes.Count ? "F" : std::to_string(holesPlayed);
}

// Here i is the index on the course, counted from 0, and not the position within the round.
void FillHole(ScorecardHoleStruct& target, Game const& game, Board const& board, Card const& card, int i)
{
    HoleResult const& hole = card.Holes[size_t(i)];
    Hole const& course = game.Course[size_t(i)];
    target.par = course.Par;
    target.handicap = card.IsFemale ? course.StrokeIndexWomen : course.StrokeIndexMen;
    target.toPar = board.Kind.IsCombined ? hole.Result : hole.ToPar; // The mark fits the score that it surrounds.
    target.isRudevUsed = hole.IsErased;
    target.isSkinWon = hole.IsSkinWon;
    target.isHidden = (card.Hidden >> i & 1) != 0;
    // Returns with isScoreValid still unset, so that FillCard leaves this hole out of its sums.
    if (target.isHidden && hole.State == HoleState::Open) {
        target.score = NoResult; // Shows that there is a score, but not which.
        target.netScore = NoScore;
        return;
    }
    target.isScoreValid = hole.State == HoleState::Counted;
    // Combined boards show a counted hole against par, others show the strokes. Where the board
    // has no net scores, the net column of a counted hole carries what the format ranks by.
    target.score = board.Kind.IsCombined && target.isScoreValid ? hole.Result : hole.Score;
    target.netScore = board.Kind.HasNetScores || !target.isScoreValid ? hole.Net : hole.Result;
}

// Writes the holes first, adding up both halves on the way, then the texts that sum up the round.
// The sums are added onto the fields as Make delivers them, so these have to start at zero.
void FillCard(
    Pieces& pieces, ScorecardStruct& target, Game const& game, size_t slot, Board const& board, Card const& card)
{
    BoardKind const& kind = board.Kind;
    target.playerId = card.Id;
    // Handicaps change their sign on the way out: a playing handicap of 12 leaves as -12. Dividing
    // as double keeps the fraction of a stroke that whole numbers would cut off.
    target.hcp = float(-double(card.Handicap) / Stroke);
    target.phcp = -card.PlayingHandicap;
    target.teeboxId = card.TeeboxId;
    target.holesType = int(game.Holes.Type);
    target.skinsWon = card.SkinsWon;
    target.rudevsUsed = card.RudevsUsed;
    target.rudevMax = game.Formats[slot].FormatId == LivesFormat ? game.Formats[slot].Lives : 0;
    target.isSkins = kind.IsSkins;
    target.individual = !card.IsTeam;
    target.isTeam = card.IsTeam;
    target.hasNetScores = kind.HasNetScores;
    target.pointsInsteadOfNet = kind.HasPoints;
    target.hasCombinedResults = kind.IsCombined;
    target.hasHiddenHoles = card.Hidden != 0;
    // Both halves count as valid until an invalid hole clears its own half; holes still open
    // don't.
    target.hasValidResultOut = target.hasValidResultIn = true;

    List list(pieces, target.holes);
    // With First 9 and Count 9 this runs from 9 to 17, and everything goes to the second half.
    for (int i = game.Holes.First; i < game.Holes.First + game.Holes.Count; ++i) {
        ScorecardHoleStruct& hole = list.Add();
        FillHole(hole, game, board, card, i);
        // Indexes 0 to 8 are out, the rest in. Par is added before the checks below, so it covers
        // unplayed holes too.
        bool const isOut = i < HolesOfNine;
        (isOut ? target.outPar : target.inPar) += hole.par;
        if (card.Holes[size_t(i)].State == HoleState::Invalid)
            (isOut ? target.hasValidResultOut : target.hasValidResultIn) = false;
        if (!hole.isScoreValid)
            continue;
        // Keeps the 65537 of NoResult from swamping the sum. The net score is still added.
        if (hole.score != NoResult)
            (isOut ? target.outScore : target.inScore) += hole.score;
        (isOut ? target.outNetScore : target.inNetScore) += hole.netScore;
    }

    target.position = pieces.MakeText(card.Position);
    if (!card.IsStarted) {
        target.score = pieces.MakeText(" ");
        target.activeToPar = pieces.MakeText(" ");
    } else {
        // Skins that were won can be shown even if the round as a whole has no valid result.
        bool const isValid = card.IsValid || kind.IsSkins;
        target.score = pieces.MakeText(!isValid ? "-"
                : kind.IsSkins                  ? std::to_string(card.SkinsWon)
                : kind.IsCombined               ? ToParText(card.Result)
                                                : std::to_string(card.Total));
        target.activeToPar = pieces.MakeText(card.IsValid ? ToParText(card.Result) : "-");
    }
    // Before the start the total stays blank only for those without earlier rounds; others already
    // show what they bring along. Earlier is read here unchecked, so a card needs it set.
    if (!card.IsStarted && card.Earlier->Count == 0)
        target.totalToPar = pieces.MakeText(" ");
    else
        target.totalToPar = pieces.MakeText(HasTotal(card) ? ToParText(GetTotalToPar(card)) : "-");
    target.thru = pieces.MakeText(card.IsStarted ? GetThruText(card.HolesPlayed, game) : " ");
}

// A match that ended early, say after 16 holes, shows "F" as well. Winner values go out as plain
// numbers, so renumbering that enum would change what callers read.
void FillMatch(Pieces& pieces, LeaderboardMatchPlayStruct& target, Game const& game, Match const& match)
{
    target.leftPlayerId = match.Sides[0];
    target.rightPlayerId = match.Sides[1];
    target.thru = pieces.MakeText(match.IsEnded ? "F" : GetThruText(match.HolesPlayed, game));
    target.winnerScore = pieces.MakeText(match.Score);
    target.ended = match.IsEnded;
    target.winner = int(match.Leader);
    target.teeboxId = match.TeeboxId;

    LeaderboardMatchplayScorecardStruct& card = target.scorecard;
    card.holesType = int(game.Holes.Type);
    List list(pieces, card.holes);
    for (int i = game.Holes.First; i < game.Holes.First + game.Holes.Count; ++i) {
        MatchHole const& hole = match.Holes[size_t(i)];
        MatchplayHoleStruct& line = list.Add();
        line.holeNumber = i + 1;
        line.par = game.Course[size_t(i)].Par;
        line.leftPlayerScore = hole.Scores[0];
        line.rightPlayerScore = hole.Scores[1];
        // Callers get null rather than an empty text for a hole without a standing.
        line.standing = hole.Standing.empty() ? nullptr : pieces.MakeText(hole.Standing);
        line.holeWinner = int(hole.WonBy);
        line.currentLeader = int(hole.Leader);

        bool const isOut = i < HolesOfNine;
        // NoScore and NoResult are the two numbers from 65536 on, so one comparison keeps both out
        // of the totals.
        auto const add = [](int& total, int score) { total += score < NoScore ? score : 0; };
        (isOut ? card.outPar : card.inPar) += line.par;
        add(isOut ? card.leftPlayerOutScore : card.leftPlayerInScore, hole.Scores[0]);
        add(isOut ? card.rightPlayerOutScore : card.rightPlayerInScore, hole.Scores[1]);
    }
}

// The list writes into the local head, whose value is returned at the end: null when the board has
// no payments.
ExtraGamePlayerListNode* MakePayments(Pieces& pieces, Board const& board)
{
    ExtraGamePlayerListNode* first = nullptr;
    List list(pieces, first);
    for (Payment const& payment : board.Payments) {
        ExtraGamePlayerStruct& player = list.Add();
        player.playerId = payment.Id;
        player.position = pieces.MakeText(payment.Position);
        player.totalPoints = float(payment.Total);
    }
    return first;
}

}

LeaderboardStruct* MakeLeaderboard(Game const& game, size_t slot, Board const& board)
{
    // Room for all of it in a few blocks.
    size_t const holes = size_t(game.Holes.Count);
    // With eight-byte pointers, 18 holes make 320 + 18 * 40 = 1040 bytes for a card and 160 + 18 *
    // 72 = 1456 for a match. For 72 cards that would be 74944 with the 64 in front, which the
    // limit below cuts to 65536.
    size_t const cardSize = 320 + holes * (sizeof(void*) + sizeof(ScorecardHoleListNode));
    size_t const matchSize = 160 + holes * (4 * sizeof(void*) + sizeof(MatchplayHoleListNode));
    Pieces pieces(std::min(64 + board.Cards.size() * cardSize + board.Matches.size() * matchSize, size_t(1) << 16));

    LeaderboardStruct* const result = pieces.Make<LeaderboardStruct>();
    List players(pieces, result->players);
    for (Card const& card : board.Cards)
        FillCard(pieces, players.Add(), game, slot, board, card);
    List matches(pieces, result->matchUps);
    for (Match const& match : board.Matches)
        FillMatch(pieces, matches.Add(), game, match);
    // A slot the size of a pointer, into which nothing is written here.
    result->lbStruct = pieces.Make<void*>();
    return result;
}

// The two lists are independent: a board without payments just leaves its own side null.
ExtraGameLeaderboardStruct* MakeExtraGameLeaderboard(Board const& primary, Board const& side)
{
    Pieces pieces(64 + (primary.Payments.size() + side.Payments.size()) * 64);
    ExtraGameLeaderboardStruct* const result = pieces.Make<ExtraGameLeaderboardStruct>();
    result->primary = MakePayments(pieces, primary);
    result->side = MakePayments(pieces, side);
    return result;
}

// A null error tells callers that there is none, so an empty text isn't passed on.
InternalPluginStatusStruct* MakeStatus(bool isConfigured, int eventId, std::string const& error)
{
    Pieces pieces(128 + error.size());
    InternalPluginStatusStruct* const status = pieces.Make<InternalPluginStatusStruct>();
    status->version = pieces.MakeText(Version);
    status->error = error.empty() ? nullptr : pieces.MakeText(error);
    status->isConfigured = isConfigured;
    status->activeEventId = eventId;
    return status;
}

// The Pieces object is gone at the end of this statement, while the text lives on in the hands of
// the caller.
char const* MakeText(std::string const& text) { return Pieces(text.size() + 2 * sizeof(void*)).MakeText(text); }

}
