#include "Lark/Game/Model/Engine/XMLConverter.h"

#include <algorithm>
#include <unordered_map>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Core/EnumNames.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Engine/GEParams.h"
#include "Lark/Game/Model/Engine/XmlCacheList.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Game {

namespace {

void AttributeIfAny(XmlWriter& writer, std::string_view name, std::string const& value)
{
    if (!value.empty())
        writer.Attribute(name, value);
}

// What the elements of the document are written from.

struct GECourse {
    int64_t Id = 0;
    std::vector<Courses::CourseHole> Holes;
    std::vector<Courses::Teebox> Teeboxes;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("id", Id);
        writer.Start("courseHoles");
        for (auto const& hole : Holes) {
            writer.Start("hole");
            writer.Attribute("par", hole.Par);
            writer.Attribute("simen", hole.HcpMen);
            writer.Attribute("siwomen", hole.HcpWomen);
            writer.Attribute("number", hole.HoleNumber);
            writer.End("hole");
        }
        writer.End("courseHoles");
        writer.Start("teeBoxes");
        for (auto const& teebox : Teeboxes) {
            writer.Start("teebox");
            writer.Attribute("crm", teebox.RatingMen);
            writer.Attribute("crw", teebox.RatingWomen);
            writer.Attribute("slopem", teebox.SlopeMen);
            writer.Attribute("slopew", teebox.SlopeWomen);
            writer.Attribute("id", teebox.Id);
            writer.End("teebox");
        }
        writer.End("teeBoxes");
    }
    friend bool operator==(GECourse const&, GECourse const&) = default;
};

struct GEGameParam {
    std::string_view Key;
    std::string Value;

    friend bool operator==(GEGameParam const&, GEGameParam const&) = default;
};

struct GEConfig {
    int64_t Id = 0;
    std::vector<GEGameParam> Params;

    void AppendToXml(XmlWriter& writer, std::string_view name) const
    {
        writer.Start(name);
        if (Id > 0)
            writer.Attribute("id", Id);
        writer.Start("roundParams");
        for (auto const& param : Params) {
            writer.Start("param");
            writer.Attribute("name", param.Key);
            writer.Content(param.Value);
            writer.End("param");
        }
        writer.End("roundParams");
        writer.End(name);
    }
    friend bool operator==(GEConfig const&, GEConfig const&) = default;
};

struct GERound {
    int64_t Id = 0;
    int64_t CourseId = 0;
    Courses::GenderTeebox DefaultTeeboxes;
    GEConfig Primary;
    GEConfig Secondary;
    GEConfig Generic;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("id", Id);
        writer.Attribute("courseId", CourseId);
        writer.Start("defaultTeeBoxes");
        writer.Attribute("men", DefaultTeeboxes.Men);
        writer.Attribute("women", DefaultTeeboxes.Women);
        writer.End("defaultTeeBoxes");
        Primary.AppendToXml(writer, "roundPrimary");
        Secondary.AppendToXml(writer, "roundSecondary");
        Generic.AppendToXml(writer, "roundGeneric");
    }
    friend bool operator==(GERound const&, GERound const&) = default;
};

struct GEGroupPlayer {
    int64_t UserId = 0;
    double Hcp = 0;
    int64_t TeeboxId = 0;

    friend bool operator==(GEGroupPlayer const&, GEGroupPlayer const&) = default;
};

struct GEGroup {
    int64_t Id = 0;
    int64_t RoundId = 0;
    int StartHole = 0;
    bool HasEnded = false;
    std::vector<GEGroupPlayer> Players;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("id", Id);
        writer.Attribute("roundId", RoundId);
        writer.Attribute("startTee", StartHole);
        if (HasEnded)
            writer.Attribute("status", RoundGroupStatus::Closed);
        for (auto const& player : Players) {
            writer.Start("player");
            writer.Attribute("hcp", player.Hcp);
            writer.Attribute("teebox", player.TeeboxId);
            writer.Attribute("id", player.UserId);
            writer.End("player");
        }
    }
    friend bool operator==(GEGroup const&, GEGroup const&) = default;
};

struct GETeam {
    int64_t Id = 0;
    std::string Status;
    std::vector<int64_t> Players;
    std::vector<RoundGroupRef> TeamGroups;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("id", Id);
        if (!Text::IsBlank(Status))
            writer.Attribute("status", Status);
        for (int64_t const userId : Players) {
            writer.Start("player");
            writer.Attribute("id", userId);
            writer.End("player");
        }
        for (auto const& group : TeamGroups) {
            writer.Start("teamGroup");
            writer.Attribute("round", group.RoundId);
            writer.Attribute("group", group.GroupId);
            writer.End("teamGroup");
        }
    }
    friend bool operator==(GETeam const&, GETeam const&) = default;
};

struct GEPlayer {
    int64_t Id = 0;
    Lark::Gender Gender = Lark::Gender::male;
    std::string Status;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("gender", EnumText(Gender));
        writer.Attribute("id", Id);
        AttributeIfAny(writer, "status", Status);
    }
    friend bool operator==(GEPlayer const&, GEPlayer const&) = default;
};

struct GEHoleScore {
    int64_t RoundId = 0;
    int64_t PlayerId = 0;
    int HoleNumber = 0;
    int Strokes = 0;
    bool IsRudev = false;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("strokes", Strokes);
        writer.Attribute("round", RoundId);
        writer.Attribute("number", HoleNumber);
        writer.Attribute("player", PlayerId);
        if (IsRudev)
            writer.Attribute("rudev", "true");
    }
    friend bool operator==(GEHoleScore const&, GEHoleScore const&) = default;
};

struct GERoundResult {
    PlayerRoundResult Result;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("player", Result.PlayerId);
        writer.Attribute("round", Result.RoundId);
        writer.Attribute("holes", Result.HolesPlayed);
        writer.Attribute("strokes", Result.Strokes);
        AttributeIfAny(writer, "toPar", Result.ToPar);
        AttributeIfAny(writer, "primaryResult", Result.PrimaryResult);
        AttributeIfAny(writer, "primaryToPar", Result.PrimaryToPar);
        AttributeIfAny(writer, "primaryTotal", Result.PrimaryTotal);
        AttributeIfAny(writer, "secondaryResult", Result.SecondaryResult);
        AttributeIfAny(writer, "secondaryToPar", Result.SecondaryToPar);
        AttributeIfAny(writer, "secondaryTotal", Result.SecondaryTotal);
    }
    friend bool operator==(GERoundResult const&, GERoundResult const&) = default;
};

GEConfig ConvertFormat(GameFormatConfig const& config)
{
    using namespace XMLConverterUtils;
    GEConfig result{config.Id, {}};
    auto const add = [&](std::string_view key, std::string_view value) {
        result.Params.push_back({key, std::string(value)});
    };
    auto const addNumber = [&](std::string_view key, std::optional<int> value) {
        if (value)
            add(key, std::to_string(*value));
    };
    auto const addFlag = [&](std::string_view key, GameFormatSettingType type, std::optional<bool> flag) {
        if (flag)
            add(key, ConvertToGEBool(type, *flag));
    };

    addFlag(GEParamNames::UseHandicaps, GameFormatSettingType::UseHandicaps, config.UseHandicaps);
    addFlag(GEParamNames::UsePlayingHandicaps, GameFormatSettingType::UsePlayingHandicaps,
        config.UseHandicaps && config.UsePlayingHandicaps);
    addNumber(GEParamNames::HcpPercentage, config.UseHandicaps ? config.HandicapPercentage : 0);
    if (!config.TieBreakRule.value_or("").empty())
        add(GEParamNames::Tiebreak, ConvertTiebreakRuleForGE(*config.TieBreakRule));
    addFlag(GEParamNames::ShowTiedPositions, GameFormatSettingType::ShowTiedPositions, config.ShowTiedPositions);
    addFlag(GEParamNames::UseLowestSlope, GameFormatSettingType::UseLowestSlope, config.UseLowestSlope);
    addNumber(GEParamNames::RudevLives9Holes, config.RudevLivesFor9);
    addNumber(GEParamNames::RudevLives18Holes, config.RudevLivesFor18);
    if (config.SkinsWagerValue) {
        addNumber(GEParamNames::SkinsWagerValue, config.SkinsWagerValue);
        addFlag(GEParamNames::SkinsUseCarryover, GameFormatSettingType::SkinsCarryOver,
            config.SkinsUseCarryOver.value_or(false));
    }
    if (!config.StablefordType.value_or("").empty())
        add(GEParamNames::StablefordType, ConvertStablefordValueForGE(*config.StablefordType));
    if (config.UseCustomHcpPercentages.value_or(false) && config.CustomHcpPercentages) {
        addFlag(GEParamNames::UseCustomHcpPercentages, GameFormatSettingType::UseCustomHcpPercentages, /*flag=*/true);
        add(GEParamNames::CustomHcpPercentageValues, fmt::format("{}", fmt::join(*config.CustomHcpPercentages, ",")));
    }
    if (GameFormatSettings::IsMatchPlayFormat({config.Id})) {
        addFlag(GEParamNames::GetMatchplayHandicapKey(config.Id), GameFormatSettingType::UseMatchplayHandicaps,
            config.UseMatchplayHandicaps.value_or(false));
    }
    addNumber(GEParamNames::NumOfResultsToSelect, config.NumOfResultsToSelect);
    return result;
}

GEConfig ConvertGeneric(GenericRoundConfig const& config)
{
    return {0,
        {
            {"HOLES", std::to_string(int(config.HolesType()) + 1)},
            {"start_hole", std::to_string(std::max(config.DefaultStartHole, 1))},
            {"HIDE_FINAL_HOLES", std::to_string(std::max(config.HideFinalHoles, 0))},
        }};
}

std::vector<GEGroup> ConvertGroups(GameEvent const& game, EventRound const& round)
{
    int64_t const roundId = round.Id();
    bool const isOver = game.IsCompleted || round.IsCompleted.value_or(false);
    std::vector<GEGroup> groups;
    for (auto const& group : game.Groups) {
        if (group->RoundId() != roundId)
            continue;
        bool const hasEnded = isOver || group->Status == RoundGroupStatus::Closed;
        GEGroup result{group->Id(), roundId, group->StartHole(), hasEnded, {}};
        for (auto const& entry : group->Players) {
            if (std::ranges::find(result.Players, entry.UserId, &GEGroupPlayer::UserId) == result.Players.end())
                result.Players.push_back({entry.UserId, entry.Hcp, entry.TeeboxId});
        }
        if (!result.Players.empty())
            groups.push_back(std::move(result));
    }
    return groups;
}

std::vector<GETeam> ConvertTeams(GameEvent const& game)
{
    std::unordered_map<int64_t, std::vector<Player const*>> members;
    for (auto const& player : game.Players)
        members[player->Team.Id].push_back(player.get());
    std::vector<GETeam> teams;
    for (auto const& team : game.Teams) {
        if (team->TeamGroups.empty())
            continue;
        auto& result = teams.emplace_back(GETeam{team->Id, team->Status, {}, team->TeamGroups});
        auto& players = members[team->Id];
        std::ranges::stable_sort(players, {}, [](Player const* player) { return player->Team.Order; });
        for (auto const* const player : players) {
            if (std::ranges::find(result.Players, player->UserId) == result.Players.end())
                result.Players.push_back(player->UserId);
        }
    }
    return teams;
}

}

struct XMLConverter::Sections {
    XmlCacheList<GECourse> Courses{"courses", "course"};
    XmlCacheList<GERound> Rounds{"rounds", "round"};
    XmlCacheList<GEGroup> Groups{"groups", "group"};
    XmlCacheList<GETeam> Teams{"teams", "team"};
    XmlCacheList<GEPlayer> Players{"players", "player"};
    XmlCacheList<GEHoleScore> PlayedHoles{"playedHoles", "playedHole"};
    XmlCacheList<GERoundResult> MultiroundResults{"multiroundResults", "result"};
    std::vector<GEHoleScore> HoleScores; // Its memory is used again and again.
};

static std::unique_ptr<XMLConverter> s_instance;

XMLConverter& XMLConverter::Instance()
{
    if (!s_instance)
        s_instance = std::make_unique<XMLConverter>();
    return *s_instance;
}

void XMLConverter::DisposeInstance() { s_instance.reset(); }

XMLConverter::XMLConverter() : _sections(std::make_unique<Sections>()) {}

XMLConverter::~XMLConverter() = default;

Result<std::string> XMLConverter::TryConvert(GameEvent const& game, int64_t roundId)
{
    if (auto const error = XMLConverterUtils::ValidateGame(game, roundId))
        return error;
    return Convert(game, roundId);
}

std::string XMLConverter::Convert(GameEvent const& game, int64_t roundId)
{
    auto const& round = *game.GetRoundById(roundId);
    auto const& course = *game.GetCourseById(round.CourseId());

    std::vector<GEPlayer> players;
    for (auto const& player : game.Players) {
        if (player->RoundCount.value_or(1) >= 1)
            players.push_back({player->UserId, player->Gender, player->Status()});
    }

    auto& holeScores = _sections->HoleScores;
    holeScores.clear();
    for (auto const& score : game.PlayedHoles) {
        int const hole = score->HoleNumber;
        if (score->RoundId == roundId && ((hole >= 1 && hole <= 18) || hole == HoleScore::MatchPlayEndHole))
            holeScores.push_back({roundId, score->UserId, hole, score->Strokes, score->Rudev});
    }

    std::vector<GERoundResult> results;
    for (auto const& result : game.PlayerRoundResults) {
        if (game.IsMultiround && result.RoundId != roundId)
            results.push_back({result});
    }

    std::string_view const sections[]{
        _sections->Courses.GetXml({{course.Id, course.Holes, course.Teeboxes}}),
        _sections->Rounds.GetXml(
            {{round.Id(), round.CourseId(), round.DefaultTeeboxId(), ConvertFormat(round.PrimaryConfig),
                ConvertFormat(round.SecondaryConfig), ConvertGeneric(round.GenericConfig)}}),
        _sections->Groups.GetXml(ConvertGroups(game, round)),
        _sections->Teams.GetXml(ConvertTeams(game)),
        _sections->Players.GetXml(players),
        _sections->PlayedHoles.GetXml(holeScores),
        _sections->MultiroundResults.GetXml(results),
    };
    size_t size = 200;
    for (auto const section : sections)
        size += section.size();
    std::string text;
    text.reserve(size);
    text = R"(<?xml version="1.0" encoding="utf-8"?>)";
    XmlWriter writer(text);
    writer.Start("game");
    writer.Attribute("slopehcp", game.SlopeRule.empty() ? "WHS" : std::string_view(game.SlopeRule));
    writer.Attribute("multiround", game.IsMultiround ? "true" : "false");
    writer.Attribute("id", game.Id());
    text += '>';
    for (auto const section : sections)
        text += section;
    return text += "\n</game>";
}

namespace XMLConverterUtils {

ErrorPtr ValidateGame(GameEvent const& game, int64_t roundId)
{
    auto const round = game.GetRoundById(roundId);
    if (!round)
        return Error::InvalidRound();
    if (!game.GetCourseById(round->CourseId()))
        return Error::InvalidCourse();
    if (game.Groups.empty())
        return Error::GameHasNoGroups();
    if (game.Players.empty())
        return Error::GameHasNoPlayers();
    if (game.Teams.empty())
        return Error::GameHasNoTeams();

    std::unordered_map<int64_t, int> sizes;
    for (auto const& player : game.Players)
        ++sizes[player->Team.Id];
    for (auto const& team : game.Teams) {
        auto const size = sizes.find(team->Id);
        if (size != sizes.end() && size->second > MaxPlayersPerTeam)
            return Error::TeamHasTooManyMembers();
    }
    return {};
}

int GetTeamSize(GameEvent const& game, int64_t teamId) { return int(game.GetPlayersByTeamId(teamId).size()); }

}

}
