/*
 * Turns the XML of a game into the Game that is scored, for one round and one group.
 * GameReader::Read first tries a shortcut: if the text differs from the remembered one in its
 * scores only, it copies the remembered game and sets the new scores. Otherwise a DocumentReader
 * walks through the whole document, where later steps use what earlier ones found, from the round
 * to its course, players, teams and scores. Errors don't stop the walk; the first one is reported
 * at the end, and that game is neither returned nor remembered.
 */
#include "Scoring/GameReader.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <string_view>

#include <pugixml.hpp>

#include "Scoring/Scores.h"

namespace Lark::Scoring {

namespace {

constexpr int HighestPar = 20;
// Bounds each result and also the sum before a result is added, so that the sum stays within 19998
// and can't overflow.
constexpr int HighestToPar = 9999;
constexpr size_t MostPlayersInTeam = 99;
// Entries beyond this number are ignored without an error.
constexpr size_t MostCustomPercentages = 10;

// Reads the attributes of an element. Fastest in the order in which they are written.
class Element {
public:
    explicit Element(pugi::xml_node node) : Node(node) {}

    // A missing attribute, or one of a missing node, gives an empty text and not null, so callers
    // may look at the first character at once. The text belongs to the document and is valid only
    // as long as that is.
    char const* Get(char const* name) { return Node.attribute(name, _last).value(); }

    pugi::xml_node const Node;

private:
    pugi::xml_attribute _last;
};

// Accepts an optional minus and 1 to 19 digits with nothing around them; a plus or a blank fails.
// Nineteen digits fit into 64 unsigned bits, so a number that is too large for the result is still
// seen by the comparison at the end. The value is set even on failure, so callers have to look at
// the result.
bool Parse(char const* text, int64_t& value)
{
    bool const isNegative = *text == '-';
    uint64_t number = 0;
    int digits = 0;
    for (text += isNegative; *text >= '0' && *text <= '9' && digits < 19; ++text, ++digits)
        number = number * 10 + uint64_t(*text - '0');
    // Negates while still unsigned, where wrapping is defined: for "-5", 0 - 5 wraps around and
    // converts to -5.
    value = int64_t(isNegative ? 0 - number : number);
    return digits > 0 && *text == 0 && number <= uint64_t(INT64_MAX);
}

// Failure, which includes numbers beyond 32 bits, leaves a plain 0. GetOptionalInt relies on this,
// as it doesn't look at the result.
bool Parse(char const* text, int& value)
{
    int64_t number = 0;
    bool const isNumber = Parse(text, number) && number >= INT32_MIN && number <= INT32_MAX;
    value = isNumber ? int(number) : 0;
    return isNumber;
}

// Serves for one document and a fresh Game: the par of the course and the lists are added to, not
// reset.
class DocumentReader {
public:
    DocumentReader(Game& game, int activeRoundId, int activeGroupId)
        : _game(game), _roundId(activeRoundId), _groupId(activeGroupId)
    {
    }

    // The result refers to a member and lives no longer than the reader. The parsed document ends
    // with this call, so whatever the game keeps has to be copied out of it.
    std::string const& Read(char const* text)
    {
        pugi::xml_document document;
        // Escapes such as &amp; are resolved, and tabs and line breaks in attributes become
        // blanks, so that GetStatus has to look for blanks only. The text is parsed from a copy
        // and stays unchanged.
        auto const parsed = document.load_buffer(text, std::strlen(text),
            pugi::parse_minimal | pugi::parse_escapes | pugi::parse_wconv_attribute, pugi::encoding_utf8);
        if (!parsed) {
            Refuse(std::string("The game is not well-formed XML: ") + parsed.description());
            return _error;
        }
        pugi::xml_node const root = document.child("game");
        if (!root) {
            Refuse("The document holds no game");
            return _error;
        }
        ReadEvent(Element(root));
        ReadRound(root.child("rounds"));
        ReadCourse(root.child("courses"));
        ReadPlayers(root);
        ReadTeams(root.child("teams"));
        ReadScores(root.child("playedHoles"));
        if (_game.IsMultiround)
            ReadEarlierRounds(root.child("multiroundResults"));
        return _error;
    }

    // Where the name of the element with the scores stands in the text; 0 without one.
    size_t GetPlace() const { return _place; }

private:
    // Reading goes on after an error, so that only the end has to ask for one. The first one counts.
    void Refuse(std::string error)
    {
        if (_error.empty())
            _error = std::move(error);
    }

    void Refuse(pugi::xml_node node, char const* name, char const* value)
    {
        if (_error.empty())
            _error = std::string("In ") + node.name() + ", " + name + " has the unusable value \"" + value + "\"";
    }

    // After an error the lowest allowed value is returned, so that the code that goes on reading
    // stays within its ranges: a par of 25 is noted as an error and read as 0.
    int GetInt(Element& element, char const* name, int lowest, int highest)
    {
        char const* const text = element.Get(name);
        int value = 0;
        if (!Parse(text, value) || value < lowest || value > highest) {
            Refuse(element.Node, name, text);
            return lowest;
        }
        return value;
    }

    // Ids have 64 bits in the document. The functions name them by the lower 32, which is what they are in here.
    int GetId(Element& element, char const* name) { return int(GetNumber(element, name)); }

    int64_t GetNumber(Element& element, char const* name)
    {
        char const* const text = element.Get(name);
        int64_t value = 0;
        if (!Parse(text, value))
            Refuse(element.Node, name, text);
        return value;
    }

    int GetDecimal(Element& element, char const* name)
    {
        char const* const text = element.Get(name);
        char const* const end = text + std::strlen(text);
        double value = 0;
        auto const [read, error] = std::from_chars(text, end, value);
        // A missing attribute fails here too, because an empty text holds no number. "inf" and
        // "nan" do parse, hence the test for finite values.
        if (error != std::errc() || read != end || !std::isfinite(value))
            Refuse(element.Node, name, text);
        return ToDecimal(value);
    }

    // A slope, a stroke index and the like: unknown values are left out of the game by any number below 1.
    static int GetOptionalInt(Element& element, char const* name)
    {
        int value = 0;
        Parse(element.Get(name), value);
        return std::max(value, 0);
    }

    // Nothing but blanks is the status of somebody who plays.
    static std::string GetStatus(Element& element)
    {
        std::string status = element.Get("status");
        return status.find_first_not_of(' ') == std::string::npos ? std::string() : status;
    }

    void ReadEvent(Element root)
    {
        // A missing or unknown rule means WHS.
        std::string_view const rule = root.Get("slopehcp");
        _game.Rule = rule == "US" ? SlopeRule::US
            : rule == "EU"        ? SlopeRule::EU
            : rule == "WHS_PHCP"  ? SlopeRule::WHS_PHCP
                                  : SlopeRule::WHS;
        _game.IsMultiround = std::string_view(root.Get("multiround")) == "true";
        _game.HasLaterRound = std::string_view(root.Get("laterRound")) == "true";
        _game.EventId = GetId(root, "id");
    }

    // The child with this name and id, or none.
    pugi::xml_node Find(pugi::xml_node parent, char const* name, int id)
    {
        // Ids passed on the way are checked as well, so an unusable one before the match refuses
        // the game. Those behind it aren't looked at.
        for (pugi::xml_node const node : parent.children(name)) {
            Element element(node);
            if (GetId(element, "id") == id)
                return node;
        }
        return {};
    }

    void ReadRound(pugi::xml_node rounds)
    {
        pugi::xml_node const round = Find(rounds, "round", _roundId);
        if (!round) {
            Refuse("The game has no round " + std::to_string(_roundId));
            return;
        }
        Element attributes(round);
        _courseId = GetId(attributes, "courseId");
        // Without the element both defaults stay 0; asking it for its ids would be an error.
        if (Element teeboxes(round.child("defaultTeeBoxes")); teeboxes.Node) {
            _game.DefaultTeeboxMen = GetId(teeboxes, "men");
            _game.DefaultTeeboxWomen = GetId(teeboxes, "women");
        }

        for (pugi::xml_node const param : round.child("roundGeneric").child("roundParams").children("param")) {
            std::string_view const name = param.attribute("name").value();
            if (name == "HOLES")
                SetHoles(GetParam(param));
            else if (name == "start_hole")
                _defaultStart = GetParam(param);
            else if (name == "HIDE_FINAL_HOLES")
                _game.HiddenFinalHoles = std::clamp(GetParam(param), 0, MaxHoles);
        }
        // Has to follow the loop above, because the number of holes set there decides which count
        // of lives is read.
        ReadFormat(round.child("roundPrimary"), _game.Formats[0]);
        ReadFormat(round.child("roundSecondary"), _game.Formats[1]);
    }

    int GetParam(pugi::xml_node param)
    {
        char const* const text = param.child_value();
        int value = 0;
        // A parameter without content is an error too; only one that is left out keeps its
        // default.
        if (!Parse(text, value))
            Refuse(param, param.attribute("name").value(), text);
        return value;
    }

    void SetHoles(int value)
    {
        // The back nine begin at index 9, which is hole 10. An unknown kind keeps the holes as
        // they were, so that Count doesn't become 0, by which GetStartHole divides.
        switch (value) {
        case 1:
            _game.Holes = {HolesType::Front9, 0, 9};
            break;
        case 2:
            _game.Holes = {HolesType::Full18, 0, 18};
            break;
        case 3:
            _game.Holes = {HolesType::Back9, 9, 9};
            break;
        default:
            Refuse("The round is played on holes of the unknown kind " + std::to_string(value));
        }
    }

    void ReadFormat(pugi::xml_node node, FormatSettings& format)
    {
        // Missing elements and ids are allowed here, since a round may have no side game.
        if (Element element(node); *element.Get("id"))
            format.FormatId = GetId(element, "id");
        // The switch and the list are separate parameters that can come in either order, so both
        // are collected and judged after the loop.
        bool useCustomPercentages = false;
        std::vector<int> customPercentages;
        for (pugi::xml_node const param : node.child("roundParams").children("param")) {
            std::string_view const name = param.attribute("name").value();
            // Three encodings of on and off are in use.
            if (name == "HCP")
                format.UseHandicaps = GetParam(param) == 2;
            else if (name == "SLOPEHCP")
                format.UseSlope = GetParam(param) == 2;
            else if (name == "HCP_PERCENTAGE")
                format.HandicapPercentage = GetParam(param);
            else if (name == "TIEBREAK")
                format.TieBreakRule = TieBreak(std::clamp(GetParam(param), 0, 3));
            else if (name == "show_tied_positions")
                format.ShowTiedPositions = GetParam(param) == 1;
            else if (name == "use_lowest_slope")
                format.UseLowestSlope = GetParam(param) == 1;
            else if (name == (_game.Holes.Count == 9 ? "rudevLivesFor9" : "rudevLivesFor18"))
                format.Lives = std::clamp(GetParam(param), 0, MaxHoles);
            else if (name == "SKINS-1")
                format.SkinsWager = std::max(GetParam(param), 0);
            else if (name == "SKINS-2")
                format.SkinsCarryOver = GetParam(param) == 1;
            else if (name == "STABLEFORDTYPE")
                format.Points = GetTable(GetParam(param));
            else if (name == "use_custom_hcp_percentages")
                useCustomPercentages = GetParam(param) == 1;
            else if (name == "custom_hcp_percentages")
                customPercentages = GetNumbers(param);
            else if (name.starts_with("MATCHPLAY_HANDICAPS_"))
                format.UseMatchHandicaps = GetParam(param) == 1;
            else if (name == "NUMTOSELECT")
                format.ResultsToSelect = std::max(GetParam(param), 0);
        }
        if (useCustomPercentages && !customPercentages.empty())
            format.CustomPercentages = std::move(customPercentages);
        if (format.FormatId == LowScratchAndNetFormat && !format.UseHandicaps) {
            // Half of this format is net, whatever the settings say. They name no percentage then.
            format.UseHandicaps = format.UseSlope = true;
            // Document::Format writes a percentage of 0 when handicaps are off, so the value just
            // read must not be kept.
            format.HandicapPercentage = 100;
        }
    }

    static StablefordTable GetTable(int value)
    {
        // Checked before the conversion, so that the enum can't get a value that it doesn't name.
        return value == 1 || value == 3 || value == 4 ? StablefordTable(value) : StablefordTable::Regular;
    }

    // For "80,60" the comma is at 2: 80 is read, three characters are dropped, and 60 is left. A
    // text without a comma is one number up to its end. A blank, as in "80, 60", is an error,
    // while a comma at the very end adds nothing.
    std::vector<int> GetNumbers(pugi::xml_node param)
    {
        std::vector<int> numbers;
        std::string_view text = param.child_value();
        while (!text.empty() && numbers.size() < MostCustomPercentages) {
            size_t const comma = std::min(text.find(','), text.size());
            int number = 0;
            auto const [read, error] = std::from_chars(text.data(), text.data() + comma, number);
            if (error != std::errc() || read != text.data() + comma)
                Refuse(param, param.attribute("name").value(), param.child_value());
            numbers.push_back(number);
            text.remove_prefix(std::min(comma + 1, text.size()));
        }
        return numbers;
    }

    void ReadCourse(pugi::xml_node courses)
    {
        // An unknown course needs no error of its own: its holes then have no par, which is
        // refused below.
        pugi::xml_node const course = Find(courses, "course", _courseId);
        for (pugi::xml_node const node : course.child("courseHoles").children("hole")) {
            Element element(node);
            Hole hole;
            hole.Par = GetInt(element, "par", 0, HighestPar);
            hole.StrokeIndexMen = GetOptionalInt(element, "simen");
            hole.StrokeIndexWomen = GetOptionalInt(element, "siwomen");
            if (hole.StrokeIndexWomen == 0)
                hole.StrokeIndexWomen = hole.StrokeIndexMen; // Many clubs have only one.
            int const number = GetInt(element, "number", 0, INT32_MAX);
            // Other holes are left out silently. If a number comes twice, the later hole replaces
            // the earlier one.
            if (number >= 1 && number <= MaxHoles)
                _game.Course[size_t(number) - 1] = hole;
        }
        int known = 0;
        // Only holes of the round must have a par. The others may be missing, but they count in
        // what is known of the course.
        for (int i = 0; i < MaxHoles; ++i) {
            int const par = _game.Course[size_t(i)].Par;
            if (par == 0 && _game.Holes.Includes(i))
                Refuse("The course has no hole " + std::to_string(i + 1) + ", or it has no par");
            known += par > 0;
            _game.ParOfCourse += par;
        }
        RankHoles(&Hole::StrokeIndexMen, &Hole::RankMen);
        RankHoles(&Hole::StrokeIndexWomen, &Hole::RankWomen);
        // ParOfCourse is meant for eighteen holes: nine with a par of 36 in all give 72, while a
        // course of which twelve are known gives 0.
        if (known == 9)
            _game.ParOfCourse *= 2; // Nine holes, rated as if played twice.
        else if (known != MaxHoles)
            _game.ParOfCourse = 0;

        for (pugi::xml_node const node : course.child("teeBoxes").children("teebox")) {
            Element element(node);
            Teebox teebox;
            teebox.Men.Course = GetDecimal(element, "crm");
            teebox.Women.Course = GetDecimal(element, "crw");
            teebox.Men.Slope = GetOptionalInt(element, "slopem");
            teebox.Women.Slope = GetOptionalInt(element, "slopew");
            teebox.Id = GetId(element, "id");
            _game.Teeboxes.push_back(teebox);
        }
    }

    // A course without stroke indexes, or with one index twice, still gives every stroke once.
    void RankHoles(int Hole::* strokeIndex, int Hole::* rank)
    {
        // Only the first Count pointers are set, so sorting must stop at `last` and not at the end
        // of the array.
        std::array<Hole*, MaxHoles> holes;
        for (int i = 0; i < _game.Holes.Count; ++i)
            holes[size_t(i)] = &_game.Course[size_t(_game.Holes.First + i)];
        auto const last = holes.begin() + _game.Holes.Count;
        std::sort(holes.begin(), last, [strokeIndex](Hole const* left, Hole const* right) {
            auto const key = [strokeIndex](Hole const* hole) {
                int const index = hole->*strokeIndex;
                // Holes without an index go last. Equal ones are ordered by address, which is hole
                // order because they lie in one array. Indexes of 5, 0, 5 and 1 give the ranks 2,
                // 4, 3 and 1.
                return std::pair(index > 0 ? index : INT32_MAX, hole);
            };
            return key(left) < key(right);
        });
        for (int i = 0; i < _game.Holes.Count; ++i)
            holes[size_t(i)]->*rank = i + 1;
    }

    void ReadPlayers(pugi::xml_node root)
    {
        // Groups may name players who have left the event. These are missing here.
        Ids ids;
        // Players wait here until a group of the round names them. Only those who are named move
        // into the game, so their positions follow the groups and not the order of the document.
        std::vector<Player> players;
        for (pugi::xml_node const node : root.child("players").children("player")) {
            Element element(node);
            Player& player = players.emplace_back();
            player.IsFemale = std::string_view(element.Get("gender")) == "female";
            player.Id = GetId(element, "id");
            player.Status = GetStatus(element);
            ids.Add(player.Id, int(players.size()) - 1);
        }
        ids.Prepare();

        // Whoever is named twice stays with the first group. This also keeps a player who was
        // already moved out of the list from being moved again.
        std::vector<bool> isPlaced(players.size());
        _game.Players.reserve(players.size());
        for (pugi::xml_node const groupNode : root.child("groups").children("group")) {
            Element element(groupNode);
            int const groupId = GetId(element, "id");
            if (GetId(element, "roundId") != _roundId)
                continue;
            int const groupIndex = int(_game.Groups.size());
            // The reference stays valid because no other group is added before the players of this
            // one are done.
            Group& group = _game.Groups.emplace_back();
            group.Id = groupId;
            group.StartHole = GetStartHole(GetOptionalInt(element, "startTee"));
            group.IsClosed = std::string_view(element.Get("status")) == "closed";
            _game.GroupIds.Add(group.Id, groupIndex);

            for (pugi::xml_node const node : groupNode.children("player")) {
                Element entry(node);
                // The document gives the handicap with the opposite sign. It is read before the
                // lookup, so an unusable value is an error even if the entry is then skipped.
                int const handicap = -GetDecimal(entry, "hcp");
                int const teeboxId = GetId(entry, "teebox");
                int const position = ids.Find(GetId(entry, "id"));
                if (position < 0 || isPlaced[size_t(position)])
                    continue;
                isPlaced[size_t(position)] = true;
                Player& player = _game.Players.emplace_back(std::move(players[size_t(position)]));
                player.Handicap = handicap;
                player.TeeboxId = teeboxId;
                player.Group = groupIndex;
                group.Players.push_back(int(_game.Players.size()) - 1);
                _game.PlayerIds.Add(player.Id, int(_game.Players.size()) - 1);
            }
        }
        // Has to be done before ReadTeams, which looks its members up by id.
        _game.PlayerIds.Prepare();
        _game.GroupIds.Prepare();
    }

    // Rounds of nine holes that start on a hole of the other nine start on the one that lies as far in.
    int GetStartHole(int number) const
    {
        if (number < 1)
            number = std::max(_defaultStart, 1);
        // On the back nine, start hole 3 gives 9 + 2 % 9 = 11, which is hole 12; start hole 12
        // gives 9 + 11 % 9 = 11, the same one.
        return _game.Holes.First + (number - 1) % _game.Holes.Count;
    }

    void ReadTeams(pugi::xml_node teams)
    {
        for (pugi::xml_node const node : teams.children("team")) {
            Element element(node);
            Team team;
            team.Id = GetId(element, "id");
            for (pugi::xml_node const memberNode : node.children("player")) {
                Element member(memberNode);
                int const player = _game.PlayerIds.Find(GetId(member, "id"));
                // Members who don't play this round are left out, and a player named by several
                // teams belongs to the first of them.
                if (player < 0 || _game.Players[size_t(player)].Team >= 0)
                    continue;
                // This is the position that the team gets when it is added below. It holds because
                // a team is dropped only if it has no players, and then nobody refers to it.
                _game.Players[size_t(player)].Team = int(_game.Teams.size());
                team.Players.push_back(player);
            }
            if (team.Players.size() > MostPlayersInTeam)
                Refuse("Team " + std::to_string(team.Id) + " has too many players");
            if (team.Players.empty())
                continue; // Not in this round.
            team.Status = GetStatus(element);
            auto const isOut = [this](int player) { return !_game.Players[size_t(player)].Status.empty(); };
            if (team.Status.empty() && std::ranges::all_of(team.Players, isOut))
                team.Status = _game.Players[size_t(team.Players.front())].Status; // Nobody is left to play for it.
            // Takes the group of the first member; the groups of the others aren't compared with
            // it.
            team.Group = _game.Players[size_t(team.Players.front())].Group;
            _game.Groups[size_t(team.Group)].Teams.push_back(int(_game.Teams.size()));
            _game.TeamIds.Add(team.Id, int(_game.Teams.size()));
            _game.Teams.push_back(std::move(team));
        }
        _game.TeamIds.Prepare();
    }

    void ReadScores(pugi::xml_node section)
    {
        // The offset points at the name, one behind the bracket. It can be negative when unknown,
        // which would become a huge size_t, so that case is turned into 0, for no place.
        _place = section ? size_t(std::max(section.offset_debug(), ptrdiff_t(0))) : 0;
        std::vector<PlayedHole> playedHoles;
        for (pugi::xml_node const node : section.children("playedHole")) {
            Element element(node);
            PlayedHole& played = playedHoles.emplace_back();
            // The numbers keep their 64 bits here, so that IsValid judges them before they are cut
            // down.
            played.Strokes = GetNumber(element, "strokes");
            played.Round = GetNumber(element, "round");
            played.Number = GetNumber(element, "number");
            played.Player = GetNumber(element, "player");
            played.IsErased = std::string_view(element.Get("rudev")) == "true";
            played.IsUnplayed = std::string_view(element.Get("unplayed")) == "true";
            if (!played.IsValid())
                Refuse(node, "strokes", element.Get("strokes"));
        }
        // After an error the game may hold substitute values or lack players, so scores are set
        // only on one that was read completely.
        if (_error.empty())
            SetScores(_game, playedHoles, _roundId, _groupId);
    }

    void ReadEarlierRounds(pugi::xml_node results)
    {
        for (pugi::xml_node const node : results.children("result")) {
            Element element(node);
            int const id = GetId(element, "player");
            bool const isOtherRound = GetId(element, "round") != _roundId;
            int const holes = GetOptionalInt(element, "holes");
            bool const isMissed = std::string_view(element.Get("toPar")) == "-";
            // A round without holes counts only if it was missed; otherwise it has no result yet.
            // Entries for the active round are skipped because its scores are read from the holes.
            if (!isOtherRound || (holes == 0 && !isMissed))
                continue;
            // The id may be that of a player or a team, so both lists are searched; a match in
            // each adds the result to both.
            int const player = _game.PlayerIds.Find(id);
            int const team = _game.TeamIds.Find(id);
            if (player >= 0)
                AddEarlierRound(node, _game.Players[size_t(player)].Earlier);
            if (team >= 0)
                AddEarlierRound(node, _game.Teams[size_t(team)].Earlier);
        }
    }

    void AddEarlierRound(pugi::xml_node node, std::array<EarlierRounds, 2>& earlier)
    {
        for (size_t slot = 0; slot < earlier.size(); ++slot) {
            char const* text = node.attribute(slot == 0 ? "primaryToPar" : "secondaryToPar").value();
            if (*text == 0)
                text = node.attribute("toPar").value();
            int toPar = 0;
            // "+3" is parsed from behind its plus, which Parse doesn't accept. "E" leaves 0. The
            // "-" of a missed round has no digits and so makes the result invalid.
            bool const isValid = std::string_view(text) == "E" || Parse(text + (*text == '+'), toPar);
            EarlierRounds& rounds = earlier[slot];
            // Once false, this stays false: one missed round is enough. Count still rises for
            // further rounds, but ToPar and Results stay as they were.
            rounds.IsValid &= isValid && std::abs(toPar) <= HighestToPar && std::abs(rounds.ToPar) <= HighestToPar;
            rounds.IsUnderWay |= node.attribute("underWay").as_bool();
            ++rounds.Count;
            if (!rounds.IsValid)
                continue;
            rounds.ToPar += toPar;
            rounds.Results.emplace_back(node.attribute("later").as_int(), toPar);
        }
    }

    Game& _game;
    int _roundId;
    int _groupId;
    int _courseId = 0;
    int _defaultStart = 1;
    size_t _place = 0;
    std::string _error;
};

}

std::shared_ptr<Game const> GameReader::Read(char const* text, int activeRoundId, int activeGroupId, std::string& error)
{
    // The remembered game was built for one round and one group, so both have to be the same. If
    // the shortcut fails, the whole document is read as if there were none.
    if (_scoresBegin > 0 && activeRoundId == _roundId && activeGroupId == _groupId) {
        if (auto const game = ReadScoresOnly(text))
            return game;
    }
    Forget();
    auto const game = std::make_shared<Game>();
    DocumentReader reader(*game, activeRoundId, activeGroupId);
    error = reader.Read(text);
    if (!error.empty())
        return nullptr;
    // Reached only without an error, so the shortcut can't start from a game that was refused.
    _game = game;
    _roundId = activeRoundId;
    _groupId = activeGroupId;
    Remember(text, reader.GetPlace());
    return game;
}

// Compares the text before and after the scores with the remembered one and scans only what lies
// between. A text that ends early simply differs, as the comparison stops at its end. Null means
// that the whole document has to be read.
std::shared_ptr<Game const> GameReader::ReadScoresOnly(char const* text) const
{
    // The same text up to the scores means that they are what stands here in this document too.
    if (std::strncmp(text, _text.c_str(), _scoresBegin) != 0)
        return nullptr;
    std::vector<PlayedHole> playedHoles;
    playedHoles.reserve(_game->Players.size() * MaxHoles);
    char const* const end = ScanPlayedHoles(text + _scoresBegin, playedHoles);
    // The rest must match to its last character: a changed result of another round, for example,
    // stands behind the scores and calls for a full read.
    if (!end || std::strcmp(end, _text.c_str() + _scoresEnd) != 0)
        return nullptr;
    // A copy, because the remembered game was handed to a caller who may still hold it.
    auto const game = std::make_shared<Game>(*_game);
    SetScores(*game, playedHoles, _roundId, _groupId);
    return game;
}

void GameReader::Remember(char const* text, size_t playedHoles)
{
    // Matches only a start tag that closes right behind its name. Its 12 characters are added to
    // the place of the name to get to the first score.
    static constexpr std::string_view Tag = "playedHoles>";
    _text = text;
    if (playedHoles == 0 || _text.compare(playedHoles, Tag.size(), Tag) != 0)
        return;
    size_t const begin = playedHoles + Tag.size();
    std::vector<PlayedHole> ignored;
    // Scans the scores once just to learn where they end, and whether the scanner copes with them
    // at all. If it doesn't, no bounds are set for this text.
    if (char const* const end = ScanPlayedHoles(_text.c_str() + begin, ignored)) {
        _scoresBegin = begin;
        _scoresEnd = size_t(end - _text.c_str());
    }
}

}
