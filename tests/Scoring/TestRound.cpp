/*
 * Turns a TestRound into the XML that the engine reads, and loads it. ToText writes the course,
 * the round with its two formats, the groups, teams and players, and then the played holes, with
 * WriteFormat and WriteScores doing the repeated parts. Everything hangs together by ids: scores
 * name a player or a team in the same attribute, and groups, scores and formats belong to
 * TestRoundId. Values are put in as they stand, so a test has to give text that is valid inside
 * XML.
 */
#include "Scoring/TestRound.h"

#include <sstream>
#include <stdexcept>

#include "Scoring/Answer.h"
#include "Scoring/ge.h"

namespace Lark::Scoring {

int const TestPars[18]{4, 5, 3, 4, 4, 3, 4, 5, 4, 4, 3, 5, 4, 4, 3, 4, 5, 4};
int const TestStrokeIndexes[18]{9, 3, 17, 7, 11, 15, 1, 5, 13, 10, 16, 4, 2, 12, 18, 8, 6, 14};

static void WriteFormat(std::ostream& out, char const* name, int id, std::map<std::string, std::string> const& own)
{
    // Handicaps are on by default. What a test gives comes second, so that it replaces a default
    // of the same key or adds a new one.
    std::map<std::string, std::string> params{{"HCP", "2"}, {"SLOPEHCP", "2"}, {"HCP_PERCENTAGE", "100"}};
    for (auto const& [key, value] : own)
        params[key] = value;
    out << "<" << name << " id=\"" << id << "\"><roundParams>";
    for (auto const& [key, value] : params)
        out << "<param name=\"" << key << "\">" << value << "</param>";
    out << "</roundParams></" << name << ">";
}

static void WriteScores(std::ostream& out, int id, int firstHole, std::string const& scores)
{
    std::istringstream words(scores);
    std::string word;
    // The hole is counted in the loop's head, so a "." that is skipped still uses up its number.
    // From hole 10, "4 . 7e" gives a 4 on hole 10, nothing on 11 and a 7 with rudev on 12. An
    // empty string gives no holes at all.
    for (int hole = firstHole; words >> word; ++hole) {
        if (word == ".")
            continue;
        // The mark is taken off before the word is compared or written, as strokes must be a bare
        // number.
        bool const isErased = word.back() == 'e';
        if (isErased)
            word.pop_back();
        // Both "x" and "s" are written with 0 strokes. Only the unplayed attribute tells them
        // apart.
        bool const isUnplayed = word == "s";
        out << "<playedHole strokes=\"" << (word == "x" || isUnplayed ? "0" : word) << "\" round=\"" << TestRoundId
            << "\" number=\"" << hole << "\" player=\"" << id << "\"" << (isErased ? " rudev=\"true\"" : "")
            << (isUnplayed ? " unplayed=\"true\"" : "") << "/>";
    }
}

std::string TestRound::ToText() const
{
    std::ostringstream out;
    out << "<?xml version=\"1.0\" encoding=\"utf-8\"?><game slopehcp=\"" << SlopeRule << "\" multiround=\""
        << (EarlierRounds.empty() && !HasLaterRound ? "false" : "true") << "\" laterRound=\""
        << (HasLaterRound ? "true" : "false") << "\" id=\"5\"><courses><course id=\"3\"><courseHoles>";
    // The women's index is 19 less the men's, so the first hole has 9 for men and 10 for women.
    for (int i = 0; i < 18; ++i) {
        out << "<hole par=\"" << TestPars[i] << "\" simen=\"" << TestStrokeIndexes[i] << "\" siwomen=\""
            << 19 - TestStrokeIndexes[i] << "\" number=\"" << i + 1 << "\"/>";
    }
    out << "</courseHoles><teeBoxes>";
    for (Teebox const& teebox : Teeboxes) {
        out << "<teebox crm=\"" << teebox.RatingMen << "\" crw=\"" << teebox.RatingWomen << "\" slopem=\""
            << teebox.SlopeMen << "\" slopew=\"" << teebox.SlopeWomen << "\" id=\"" << teebox.Id << "\"/>";
    }
    out << "</teeBoxes></course></courses><rounds><round id=\"" << TestRoundId
        << "\" courseId=\"3\"><defaultTeeBoxes men=\"1\" women=\"1\"/>";
    WriteFormat(out, "roundPrimary", Format, Params);
    WriteFormat(out, "roundSecondary", SideFormat, SideParams);
    out << "<roundGeneric><roundParams><param name=\"HOLES\">" << Holes
        << "</param><param name=\"start_hole\">1</param><param name=\"HIDE_FINAL_HOLES\">" << HiddenFinalHoles
        << "</param></roundParams></roundGeneric></round></rounds><groups>";

    // Players name their group, but the XML lists players within groups, so they are sorted into
    // them first. Their order inside a group stays that of Players.
    std::map<int, std::vector<Player>> groups;
    for (Player const& player : Players)
        groups[player.Group].push_back(player);
    for (auto const& [id, players] : groups) {
        // The pieces share their quotes: the text for a closed group first ends startTee and
        // leaves its own value open, and the last piece closes whichever came before.
        out << "<group id=\"" << id << "\" roundId=\"" << TestRoundId << "\" startTee=\""
            << (StartHoles.contains(id) ? StartHoles.at(id) : 1)
            << (ClosedGroups.contains(id) ? "\" status=\"closed" : "") << "\">";
        // The engine's sign is the opposite one: a handicap of 18 is written as -18.
        for (Player const& player : players)
            out << "<player hcp=\"" << -player.Handicap << "\" teebox=\"" << player.Teebox << "\" id=\"" << player.Id
                << "\"/>";
        out << "</group>";
    }
    out << "</groups><teams>";
    for (Team const& team : Teams) {
        out << "<team id=\"" << team.Id << "\"";
        if (!team.Status.empty())
            out << " status=\"" << team.Status << "\"";
        out << ">";
        for (int const player : team.Players)
            out << "<player id=\"" << player << "\"/>";
        out << "<teamGroup round=\"" << TestRoundId << "\" group=\"1\"/></team>";
    }
    out << "</teams><players>";
    for (Player const& player : Players) {
        out << "<player gender=\"" << player.Gender << "\" id=\"" << player.Id << "\"";
        if (!player.Status.empty())
            out << " status=\"" << player.Status << "\"";
        out << "/>";
    }
    out << "</players><playedHoles>";
    // On the back nine, the first word of a score is hole 10.
    int const firstHole = Holes == 3 ? 10 : 1;
    for (Player const& player : Players)
        WriteScores(out, player.Id, firstHole, player.Scores);
    for (Team const& team : Teams)
        WriteScores(out, team.Id, firstHole, team.Scores);
    // The end of a match is sent as a played hole too, under a number that no hole of the course
    // has.
    for (auto const& [id, strokes] : MatchEnd) {
        out << "<playedHole strokes=\"" << strokes << "\" round=\"" << TestRoundId << "\" number=\"20001\" player=\""
            << id << "\"/>";
    }
    out << "</playedHoles>";
    if (!EarlierRounds.empty()) {
        out << "<multiroundResults>";
        // Round 69 is written as later="-1", counted from round 70. Only 1 to 17 holes are under
        // way: with none there is no result yet, and 18 are a finished round.
        for (EarlierRound const& round : EarlierRounds) {
            out << "<result player=\"" << round.Player << "\" round=\"" << round.Round << "\" later=\""
                << round.Round - TestRoundId << (round.Holes > 0 && round.Holes < 18 ? "\" underWay=\"true" : "")
                << "\" holes=\"" << round.Holes << "\" strokes=\"80\" toPar=\"" << (round.Holes == 0 ? "-" : "+8")
                << "\" primaryToPar=\"" << round.ToPar << "\"/>";
        }
        out << "</multiroundResults>";
    }
    out << "\n</game>";
    return out.str();
}

void TestRound::Load() const
{
    ge_plugin_configure_default();
    // The text is a temporary that lives until the call returns. A refusal throws, so that no test
    // goes on with answers from another round.
    if (!ge_plugin_load_game_data(ToText().c_str(), TestRoundId, ActiveGroup))
        throw std::runtime_error("The round is refused: " + GetStatus().Error);
}

}
