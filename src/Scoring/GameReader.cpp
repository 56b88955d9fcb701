#include "Scoring/GameReader.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <string_view>

#include <pugixml.hpp>

namespace Lark::Scoring {

namespace {

    // The hole number under which the outcome of a match is entered by hand.
    constexpr int MatchEndHole = 20001;

    constexpr int HighestPar = 20;
    constexpr int HighestStrokes = 999;
    constexpr int HighestToPar = HighestStrokes * MaxHoles;
    constexpr size_t MostPlayersInTeam = 99;
    constexpr size_t MostCustomPercentages = 10;

    class Reader {
    public:
        Reader(Game& game, int activeRoundId, int activeGroupId)
            : _game(game)
            , _roundId(activeRoundId)
            , _groupId(activeGroupId)
        {
        }

        std::string const& Read(char const* text)
        {
            pugi::xml_document document;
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
            ReadEvent(root);
            ReadRound(root.child("rounds"));
            ReadCourse(root.child("courses"));
            ReadPlayers(root);
            ReadTeams(root.child("teams"));
            ReadScores(root.child("playedHoles"));
            if (_game.IsMultiround)
                ReadEarlierRounds(root.child("multiroundResults"));
            HideFinalHoles();
            return _error;
        }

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

        template<typename T> static bool Parse(char const* text, T& value)
        {
            char const* const end = text + std::strlen(text);
            auto const [read, error] = std::from_chars(text, end, value);
            return error == std::errc() && read == end;
        }

        int GetInt(pugi::xml_node node, char const* name, int lowest, int highest)
        {
            char const* const text = node.attribute(name).value();
            int value = 0;
            if (!Parse(text, value) || value < lowest || value > highest) {
                Refuse(node, name, text);
                return lowest;
            }
            return value;
        }

        // Ids have 64 bits in the document. The functions name them by the lower 32, which is what they are in here.
        int GetId(pugi::xml_node node, char const* name)
        {
            char const* const text = node.attribute(name).value();
            int64_t value = 0;
            if (!Parse(text, value))
                Refuse(node, name, text);
            return int(value);
        }

        int GetDecimal(pugi::xml_node node, char const* name)
        {
            char const* const text = node.attribute(name).value();
            double value = 0;
            if (!Parse(text, value) || !std::isfinite(value))
                Refuse(node, name, text);
            return ToDecimal(value);
        }

        // A slope, a stroke index and the like: unknown values are left out of the game by any number below 1.
        int GetOptionalInt(pugi::xml_node node, char const* name)
        {
            int value = 0;
            Parse(node.attribute(name).value(), value);
            return std::max(value, 0);
        }

        void ReadEvent(pugi::xml_node root)
        {
            _game.EventId = GetId(root, "id");
            std::string_view const rule = root.attribute("slopehcp").value();
            _game.Rule = rule == "US" ? SlopeRule::US
                : rule == "EU"        ? SlopeRule::EU
                : rule == "WHS_PHCP"  ? SlopeRule::WHS_PHCP
                                      : SlopeRule::WHS;
            _game.IsMultiround = std::string_view(root.attribute("multiround").value()) == "true";
        }

        void ReadRound(pugi::xml_node rounds)
        {
            pugi::xml_node round;
            for (pugi::xml_node const candidate : rounds.children("round")) {
                if (GetId(candidate, "id") == _roundId) {
                    round = candidate;
                    break;
                }
            }
            if (!round) {
                Refuse("The game has no round " + std::to_string(_roundId));
                return;
            }
            _courseId = GetId(round, "courseId");
            pugi::xml_node const teeboxes = round.child("defaultTeeBoxes");
            if (teeboxes) {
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
            ReadFormat(round.child("roundPrimary"), _game.Formats[0]);
            ReadFormat(round.child("roundSecondary"), _game.Formats[1]);
        }

        int GetParam(pugi::xml_node param)
        {
            char const* const text = param.child_value();
            int value = 0;
            if (!Parse(text, value))
                Refuse(param, param.attribute("name").value(), text);
            return value;
        }

        void SetHoles(int value)
        {
            switch (value) {
            case 1:
                _game.Holes = { HolesType::Front9, 0, 9 };
                break;
            case 2:
                _game.Holes = { HolesType::Full18, 0, 18 };
                break;
            case 3:
                _game.Holes = { HolesType::Back9, 9, 9 };
                break;
            default:
                Refuse("The round is played on holes of the unknown kind " + std::to_string(value));
            }
        }

        void ReadFormat(pugi::xml_node node, FormatSettings& format)
        {
            if (node.attribute("id"))
                format.FormatId = GetId(node, "id");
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
                format.HandicapPercentage = 100;
            }
        }

        static StablefordTable GetTable(int value)
        {
            return value == 1 || value == 3 || value == 4 ? StablefordTable(value) : StablefordTable::Regular;
        }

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
            pugi::xml_node course;
            for (pugi::xml_node const candidate : courses.children("course")) {
                if (GetId(candidate, "id") == _courseId) {
                    course = candidate;
                    break;
                }
            }
            for (pugi::xml_node const node : course.child("courseHoles").children("hole")) {
                Hole& hole = _game.Course[size_t(GetInt(node, "number", 1, MaxHoles) - 1)];
                hole.Par = GetInt(node, "par", 0, HighestPar);
                hole.StrokeIndexMen = GetOptionalInt(node, "simen");
                hole.StrokeIndexWomen = GetOptionalInt(node, "siwomen");
            }
            int known = 0;
            for (int i = 0; i < MaxHoles; ++i) {
                int const par = _game.Course[size_t(i)].Par;
                if (par == 0 && _game.Holes.Includes(i))
                    Refuse("The course has no hole " + std::to_string(i + 1) + ", or it has no par");
                known += par > 0;
                _game.ParOfCourse += par;
            }
            RankHoles(&Hole::StrokeIndexMen, &Hole::RankMen);
            RankHoles(&Hole::StrokeIndexWomen, &Hole::RankWomen);
            if (known == 9)
                _game.ParOfCourse *= 2; // Nine holes, rated as if played twice.
            else if (known != MaxHoles)
                _game.ParOfCourse = 0;

            for (pugi::xml_node const node : course.child("teeBoxes").children("teebox")) {
                Teebox teebox;
                teebox.Id = GetId(node, "id");
                teebox.Men = { GetDecimal(node, "crm"), GetOptionalInt(node, "slopem") };
                teebox.Women = { GetDecimal(node, "crw"), GetOptionalInt(node, "slopew") };
                _game.Teeboxes.push_back(teebox);
            }
        }

        // A course without stroke indexes, or with one index twice, still gives every stroke once.
        void RankHoles(int Hole::*strokeIndex, int Hole::*rank)
        {
            std::array<Hole*, MaxHoles> holes;
            for (int i = 0; i < _game.Holes.Count; ++i)
                holes[size_t(i)] = &_game.Course[size_t(_game.Holes.First + i)];
            auto const last = holes.begin() + _game.Holes.Count;
            std::sort(holes.begin(), last, [strokeIndex](Hole const* left, Hole const* right) {
                auto const key = [strokeIndex](Hole const* hole) {
                    int const index = hole->*strokeIndex;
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
            std::vector<pugi::xml_node> nodes;
            for (pugi::xml_node const node : root.child("players").children("player")) {
                ids.Add(GetId(node, "id"), int(nodes.size()));
                nodes.push_back(node);
            }
            ids.Prepare();

            std::vector<bool> isPlaced(nodes.size());
            for (pugi::xml_node const groupNode : root.child("groups").children("group")) {
                if (GetId(groupNode, "roundId") != _roundId)
                    continue;
                int const groupIndex = int(_game.Groups.size());
                Group& group = _game.Groups.emplace_back();
                group.Id = GetId(groupNode, "id");
                group.StartHole = GetStartHole(GetOptionalInt(groupNode, "startTee"));
                _game.GroupIds.Add(group.Id, groupIndex);

                for (pugi::xml_node const entry : groupNode.children("player")) {
                    int const id = GetId(entry, "id");
                    int const position = ids.Find(id);
                    if (position < 0 || isPlaced[size_t(position)])
                        continue;
                    isPlaced[size_t(position)] = true;
                    group.Players.push_back(int(_game.Players.size()));
                    _game.PlayerIds.Add(id, int(_game.Players.size()));

                    pugi::xml_node const node = nodes[size_t(position)];
                    Player& player = _game.Players.emplace_back();
                    player.Id = id;
                    player.IsFemale = std::string_view(node.attribute("gender").value()) == "female";
                    player.Status = node.attribute("status").value();
                    player.Handicap = -GetDecimal(entry, "hcp");
                    player.TeeboxId = GetId(entry, "teebox");
                    player.Group = groupIndex;
                }
            }
            _game.PlayerIds.Prepare();
            _game.GroupIds.Prepare();
        }

        // Rounds of nine holes that start on a hole of the other nine start on the one that lies as far in.
        int GetStartHole(int number) const
        {
            if (number < 1)
                number = std::max(_defaultStart, 1);
            return _game.Holes.First + (number - 1) % _game.Holes.Count;
        }

        void ReadTeams(pugi::xml_node teams)
        {
            for (pugi::xml_node const node : teams.children("team")) {
                Team team;
                team.Id = GetId(node, "id");
                for (pugi::xml_node const member : node.children("player")) {
                    int const player = _game.PlayerIds.Find(GetId(member, "id"));
                    if (player < 0 || _game.Players[size_t(player)].Team >= 0)
                        continue;
                    _game.Players[size_t(player)].Team = int(_game.Teams.size());
                    team.Players.push_back(player);
                }
                if (team.Players.size() > MostPlayersInTeam)
                    Refuse("Team " + std::to_string(team.Id) + " has too many players");
                if (team.Players.empty())
                    continue; // Not in this round.
                team.Status = node.attribute("status").value();
                team.Group = _game.Players[size_t(team.Players.front())].Group;
                _game.Groups[size_t(team.Group)].Teams.push_back(int(_game.Teams.size()));
                _game.TeamIds.Add(team.Id, int(_game.Teams.size()));
                _game.Teams.push_back(std::move(team));
            }
            _game.TeamIds.Prepare();
        }

        void ReadScores(pugi::xml_node playedHoles)
        {
            // Scores come player by player, so most of them need no search.
            int lastId = 0;
            int player = -1;
            int team = -1;
            for (pugi::xml_node const node : playedHoles.children("playedHole")) {
                int const id = GetId(node, "player");
                if (id != lastId || (player < 0 && team < 0)) {
                    player = _game.PlayerIds.Find(id);
                    team = _game.TeamIds.Find(id);
                    lastId = id;
                }
                // The format decides later whose ball it was; a team and a player may even have one id.
                if (player >= 0)
                    SetScore(node, _game.Players[size_t(player)].Scores);
                if (team >= 0)
                    SetScore(node, _game.Teams[size_t(team)].Scores);
            }
        }

        void SetScore(pugi::xml_node node, ScoreLine& scores)
        {
            int const number = GetInt(node, "number", INT32_MIN, INT32_MAX);
            int const strokes = GetInt(node, "strokes", NotPlayed, HighestStrokes);
            if (GetId(node, "round") != _roundId)
                return;
            if (number == MatchEndHole) {
                scores.IsAwardedMatch = strokes > 0;
                return;
            }
            if (number < 1 || !_game.Holes.Includes(number - 1))
                return;
            uint32_t const bit = 1u << (number - 1);
            scores.Strokes[size_t(number - 1)] = int16_t(strokes);
            scores.Erased &= ~bit;
            if (strokes != NotPlayed && std::string_view(node.attribute("rudev").value()) == "true")
                scores.Erased |= bit;
        }

        void ReadEarlierRounds(pugi::xml_node results)
        {
            for (pugi::xml_node const node : results.children("result")) {
                if (GetId(node, "round") == _roundId || GetOptionalInt(node, "holes") == 0)
                    continue;
                int const id = GetId(node, "player");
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
                bool const isValid = std::string_view(text) == "E" || Parse(text + (*text == '+'), toPar);
                EarlierRounds& rounds = earlier[slot];
                rounds.IsValid &= isValid && std::abs(toPar) <= HighestToPar && std::abs(rounds.ToPar) <= HighestToPar;
                rounds.ToPar += rounds.IsValid ? toPar : 0;
                ++rounds.Count;
                _game.EarlierRoundCount = std::max(_game.EarlierRoundCount, rounds.Count);
            }
        }

        // What other groups did on their last holes stays secret. Taking it out here keeps it out of every result.
        void HideFinalHoles()
        {
            if (_game.HiddenFinalHoles == 0 || !_error.empty())
                return;
            for (Player& player : _game.Players)
                HideFinalHoles(player.Scores, _game.Groups[size_t(player.Group)]);
            for (Team& team : _game.Teams)
                HideFinalHoles(team.Scores, _game.Groups[size_t(team.Group)]);
        }

        void HideFinalHoles(ScoreLine& scores, Group const& group)
        {
            if (group.Id == _groupId)
                return;
            int const count = _game.Holes.Count;
            for (int played = std::max(count - _game.HiddenFinalHoles, 0); played < count; ++played) {
                int const hole = _game.Holes.InPlayingOrder(group.StartHole, played);
                int16_t& strokes = scores.Strokes[size_t(hole)];
                if (strokes == NotPlayed)
                    continue;
                strokes = NotPlayed;
                scores.Hidden |= 1u << hole;
                scores.Erased &= ~(1u << hole);
            }
        }

        Game& _game;
        int _roundId;
        int _groupId;
        int _courseId = 0;
        int _defaultStart = 1;
        std::string _error;
    };

}

void ReadGame(char const* text, int activeRoundId, int activeGroupId, Game& game, std::string& error)
{
    error = Reader(game, activeRoundId, activeGroupId).Read(text);
}

}
