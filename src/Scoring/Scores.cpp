/*
 * Reads score entries from text of one fixed form and files a round's entries under the players
 * and teams of a game. ScanPlayedHoles goes forward through the text with a Scanner and gives up
 * at the first thing it doesn't expect. SetScores clears all score lines, fills them through
 * SetScore, blanks the final holes of inactive groups, and only then marks skipped holes and
 * absences, so that these two steps work on scores already hidden.
 */
#include "Scoring/Scores.h"

#include <algorithm>
#include <string_view>

#include "Scoring/Absence.h"

namespace Lark::Scoring {

// Small enough for the int16_t in which SetScore keeps the strokes.
static constexpr int HighestStrokes = 999;

bool PlayedHole::IsValid() const { return Strokes >= NotPlayed && Strokes <= HighestStrokes; }

namespace {

class Scanner {
public:
    explicit Scanner(char const* text) : _text(text) {}

    char const* GetPosition() const { return _text; }

    // Moves on only after a full match, so another text can be tried after a failure. The
    // comparison can't pass the terminating null, which differs from every expected letter.
    bool Skip(std::string_view expected)
    {
        char const* text = _text;
        for (char const letter : expected) {
            if (*text++ != letter)
                return false;
        }
        _text = text;
        return true;
    }

    bool ReadNumber(std::string_view before, int64_t& value)
    {
        if (!Skip(before))
            return false;
        bool const isNegative = *_text == '-';
        _text += isNegative;
        char const* const first = _text;
        value = 0;
        // Eighteen digits fit an int64_t. A longer number leaves digits behind, on which the
        // caller's next Skip fails.
        for (; *_text >= '0' && *_text <= '9' && _text - first < 18; ++_text)
            value = value * 10 + (*_text - '0');
        if (isNegative)
            value = -value;
        return _text != first;
    }

private:
    char const* _text;
};

}

// After a null result `playedHoles` may keep the entries read so far, the last of them perhaps
// incomplete.
char const* ScanPlayedHoles(char const* text, std::vector<PlayedHole>& playedHoles)
{
    Scanner scanner(text);
    while (scanner.Skip("<playedHole strokes=\"")) {
        PlayedHole& played = playedHoles.emplace_back();
        if (!scanner.ReadNumber("", played.Strokes) || !scanner.ReadNumber("\" round=\"", played.Round)
            || !scanner.ReadNumber("\" number=\"", played.Number) || !scanner.ReadNumber("\" player=\"", played.Player)
            || !scanner.Skip("\"") || !played.IsValid())
            return nullptr;
        played.IsErased = scanner.Skip(" rudev=\"true\"");
        played.IsUnplayed = scanner.Skip(" unplayed=\"true\"");
        scanner.Skip(" ");
        if (!scanner.Skip("/>"))
            return nullptr;
    }
    char const* const end = scanner.GetPosition();
    return scanner.Skip("</playedHoles>") ? end : nullptr;
}

static void SetScore(Game const& game, PlayedHole const& played, ScoreLine& scores)
{
    if (played.Number == MatchEndHole)
        scores.IsAwardedMatch = played.Strokes > 0;
    // The range is checked before the number is narrowed and used as a shift; hole 4 has index 3
    // and bit 8.
    if (played.Number < 1 || played.Number > MaxHoles || !game.Holes.Includes(int(played.Number) - 1))
        return;
    uint32_t const bit = 1u << (played.Number - 1);
    scores.Strokes[size_t(played.Number - 1)] = int16_t(played.Strokes);
    // Cleared first, so that a later entry for the same hole replaces the marks of an earlier one.
    scores.Erased &= ~bit;
    if (played.IsErased && played.Strokes != NotPlayed)
        scores.Erased |= bit;
    scores.Unplayed &= ~bit;
    if (played.IsUnplayed && played.Strokes != NotPlayed)
        scores.Unplayed |= bit;
}

static void HideFinalHoles(Game const& game, ScoreLine& scores, int startHole)
{
    int const count = game.Holes.Count;
    // Counted in playing order: of 18 holes with 3 hidden, the 16th to 18th played are blanked,
    // wherever the group started.
    for (int played = std::max(count - game.HiddenFinalHoles, 0); played < count; ++played) {
        int const hole = game.Holes.InPlayingOrder(startHole, played);
        int16_t& strokes = scores.Strokes[size_t(hole)];
        if (strokes == NotPlayed)
            continue;
        strokes = NotPlayed;
        scores.Hidden |= 1u << hole;
        scores.Erased &= ~(1u << hole);
    }
}

// A hole is skipped when a score on it is marked unplayed and nobody has an unmarked one. A single
// unmarked score for hole 5, by any player or team, means that nobody has skipped it.
static void MarkSkippedHoles(Game& game)
{
    uint32_t unplayed = 0;
    uint32_t played = 0;
    auto const forEachLine = [&](auto visit) {
        for (Player& player : game.Players)
            visit(player.Scores);
        for (Team& team : game.Teams)
            visit(team.Scores);
    };
    forEachLine([&](ScoreLine const& scores) { unplayed |= scores.Unplayed; });
    if (unplayed == 0)
        return;
    forEachLine([&](ScoreLine const& scores) {
        for (int hole = 0; hole < MaxHoles; ++hole)
            played |= uint32_t(scores.Strokes[size_t(hole)] != NotPlayed) << hole & ~scores.Unplayed;
    });
    forEachLine([&](ScoreLine& scores) { scores.Skipped = scores.Unplayed & ~played; });
}

void SetScores(Game& game, std::vector<PlayedHole> const& playedHoles, int roundId, int activeGroupId)
{
    for (Player& player : game.Players)
        player.Scores = {};
    for (Team& team : game.Teams)
        team.Scores = {};

    // Scores come player by player, so most of them need no search.
    int64_t lastId = 0;
    int player = -1;
    int team = -1;
    for (PlayedHole const& played : playedHoles) {
        if (int(played.Round) != roundId)
            continue;
        // The initial -1 of both forces the first search even for an id of 0, which equals the
        // initial `lastId`.
        if (played.Player != lastId || (player < 0 && team < 0)) {
            player = game.PlayerIds.Find(int(played.Player));
            team = game.TeamIds.Find(int(played.Player));
            lastId = played.Player;
        }
        // The format decides later whose ball it was; a team and a player may even have one id.
        if (player >= 0)
            SetScore(game, played, game.Players[size_t(player)].Scores);
        if (team >= 0)
            SetScore(game, played, game.Teams[size_t(team)].Scores);
    }

    for (Group const& group : game.Groups) {
        if (game.HiddenFinalHoles == 0 || group.Id == activeGroupId)
            continue;
        for (int const i : group.Players)
            HideFinalHoles(game, game.Players[size_t(i)].Scores, group.StartHole);
        for (int const i : group.Teams)
            HideFinalHoles(game, game.Teams[size_t(i)].Scores, group.StartHole);
    }
    MarkSkippedHoles(game);
    MarkAbsences(game);
}

}
