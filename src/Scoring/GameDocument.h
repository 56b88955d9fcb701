/*
 * Builds the XML text of a game from plain structs. Those with a Section and a Name append their
 * attributes and children to an XmlWriter, WriteSection wraps a list of them in its section, and
 * WriteGame joins finished sections under the root element. Sections are separate strings, so they
 * can be built independently of each other. Within an element, attributes have to be written
 * before children or content, since XML keeps them in the start tag.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Scoring/XmlWriter.h"

// The document from which the engine reads a game: each struct is an element of it, and writes itself. It is a header
// only, because whoever hands games to the engine links no more of it than its C functions.
//
// The application and the server both fill them in. No member has a default, and both have the compiler refuse an element
// that leaves one out, so that neither can forget what the other sends.
namespace Lark::Scoring::Document {

// Number counts from 1: the reader stores hole n at index n - 1 and leaves out numbers beyond 18.
// A hole of the round with par 0 makes it refuse the game.
struct Hole {
    int Number;
    int Par;
    int StrokeIndexMen;
    // If this is below 1, the reader uses the men's index instead.
    int StrokeIndexWomen;

    friend bool operator==(Hole const&, Hole const&) = default;
};

struct Teebox {
    int64_t Id;
    // Both ratings have to be finite, or the reader refuses the game. The slopes may be unknown:
    // below 1 they are read as 0.
    double RatingMen;
    double RatingWomen;
    int SlopeMen;
    int SlopeWomen;

    friend bool operator==(Teebox const&, Teebox const&) = default;
};

struct Course {
    static constexpr std::string_view Section = "courses";
    static constexpr std::string_view Name = "course";

    int64_t Id;
    std::vector<Hole> Holes;
    std::vector<Teebox> Teeboxes;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("id", Id);
        writer.Start("courseHoles");
        for (auto const& hole : Holes) {
            writer.Start("hole");
            // The reader asks for these attributes in the same order, so that its search can go on
            // from the one found last. Another order costs time but gives the same result.
            writer.Attribute("par", hole.Par);
            writer.Attribute("simen", hole.StrokeIndexMen);
            writer.Attribute("siwomen", hole.StrokeIndexWomen);
            writer.Attribute("number", hole.Number);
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
    friend bool operator==(Course const&, Course const&) = default;
};

// The texts by which a game's record names a rule, and the engine's numbers for them.
inline int GetTieBreakNumber(std::string_view rule)
{
    // Other texts, the empty one included, give 1, so this never says "no tie break". That is
    // expressed by leaving the parameter out, as Format::Write does for an empty rule.
    return rule == "countback" ? 2 : rule == "playingHandicap" ? 3 : 1;
}
inline int GetStablefordNumber(std::string_view table)
{
    // The numbers have to match the enum StablefordTable: "modified_3" gives 4, which is
    // Modified3. Unknown names get the regular table, 2.
    return table == "modified" ? 1 : table == "modified_2" ? 3 : table == "modified_3" ? 4 : 2;
}

// How one of the round's two formats is set up. What isn't set isn't written, and left to the engine.
struct Format {
    int64_t Id;
    bool UseHandicaps;
    bool UsePlayingHandicaps;
    int HandicapPercentage;
    std::string TieBreakRule;
    std::optional<bool> ShowTiedPositions;
    std::optional<bool> UseLowestSlope;
    // Both counts can be sent together; the reader takes the one that fits the number of holes of
    // the round.
    std::optional<int> RudevLivesFor9;
    std::optional<int> RudevLivesFor18;
    std::optional<int> SkinsWagerValue;
    bool SkinsUseCarryOver;
    std::string StablefordType;
    std::optional<std::vector<int>> CustomHcpPercentages;
    std::optional<bool> UseMatchplayHandicaps;
    std::optional<int> NumOfResultsToSelect;

    void Write(XmlWriter& writer, std::string_view name) const
    {
        writer.Start(name);
        // Without an id the reader keeps format 0, which stands for no format in this slot.
        if (Id > 0)
            writer.Attribute("id", Id);
        writer.Start("roundParams");
        // The engine has three ways to say on and off.
        Param(writer, "HCP", UseHandicaps ? 2 : 1);
        // Handicaps that are off switch off what depends on them: with UsePlayingHandicaps set and
        // a percentage of 80, the three parameters still come out as 1, 1 and 0.
        Param(writer, "SLOPEHCP", UseHandicaps && UsePlayingHandicaps ? 2 : 1);
        Param(writer, "HCP_PERCENTAGE", UseHandicaps ? HandicapPercentage : 0);
        if (!TieBreakRule.empty())
            Param(writer, "TIEBREAK", GetTieBreakNumber(TieBreakRule));
        // The optional bool becomes an optional int: true is written as 1, false as 0, and an
        // unset one writes nothing, so that the reader keeps its default.
        Param(writer, "show_tied_positions", ShowTiedPositions);
        Param(writer, "use_lowest_slope", UseLowestSlope);
        Param(writer, "rudevLivesFor9", RudevLivesFor9);
        Param(writer, "rudevLivesFor18", RudevLivesFor18);
        Param(writer, "SKINS-1", SkinsWagerValue);
        // Carrying over means nothing without a wager, so it is sent only along with one. On is 1
        // and off is 2 here.
        if (SkinsWagerValue)
            Param(writer, "SKINS-2", SkinsUseCarryOver ? 1 : 2);
        if (!StablefordType.empty())
            Param(writer, "STABLEFORDTYPE", GetStablefordNumber(StablefordType));
        // The percentages 80 and 60 become "80,60", without blanks, which the reader would refuse.
        // An empty list is written too, but the reader then ignores the switch.
        if (CustomHcpPercentages) {
            Param(writer, "use_custom_hcp_percentages", 1);
            std::string list;
            for (int const percentage : *CustomHcpPercentages)
                list.append(list.empty() ? "" : ",").append(std::to_string(percentage));
            Param(writer, "custom_hcp_percentages", list);
        }
        Param(writer, GetMatchHandicapsName(), UseMatchplayHandicaps);
        Param(writer, "NUMTOSELECT", NumOfResultsToSelect);
        writer.End("roundParams");
        writer.End(name);
    }

    // The pieces of a parameter: its name is an attribute, its value the content of the element.
    static void Param(XmlWriter& writer, std::string_view name, std::string_view value)
    {
        writer.Start("param");
        writer.Attribute("name", name);
        writer.Content(value);
        writer.End("param");
    }
    static void Param(XmlWriter& writer, std::string_view name, std::optional<int> value)
    {
        // The temporary string lives until the call has ended, so the view of it stays valid long
        // enough. The cast selects the overload for text.
        if (value)
            Param(writer, name, std::string_view(std::to_string(*value)));
    }

    friend bool operator==(Format const&, Format const&) = default;

private:
    std::string_view GetMatchHandicapsName() const
    {
        // Singles and formats that aren't matches share the default name. GameReader looks at the
        // common beginning of these names only, so the ending makes no difference to it.
        switch (Id) {
        case 24:
            return "MATCHPLAY_HANDICAPS_BETTER_BALL";
        case 25:
            return "MATCHPLAY_HANDICAPS_SCRAMBLE";
        case 27:
            return "MATCHPLAY_HANDICAPS_GREENSOME";
        case 28:
            return "MATCHPLAY_HANDICAPS_FOURSOME";
        default:
            return "MATCHPLAY_HANDICAPS_INDIVIDUAL";
        }
    }
};

struct Round {
    static constexpr std::string_view Section = "rounds";
    static constexpr std::string_view Name = "round";

    int64_t Id;
    int64_t CourseId;
    int64_t DefaultTeeboxMen;
    int64_t DefaultTeeboxWomen;
    Format Primary;
    // An Id of 0 means that the round has no side game.
    Format Secondary;
    std::string HolesToPlay; // "f9" and "b9" for one half of the course, else all of it.
    int DefaultStartHole;
    int HideFinalHoles;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("id", Id);
        writer.Attribute("courseId", CourseId);
        writer.Start("defaultTeeBoxes");
        writer.Attribute("men", DefaultTeeboxMen);
        writer.Attribute("women", DefaultTeeboxWomen);
        writer.End("defaultTeeBoxes");
        Primary.Write(writer, "roundPrimary");
        Secondary.Write(writer, "roundSecondary");
        writer.Start("roundGeneric");
        writer.Start("roundParams");
        // "f9" gives 1, "b9" gives 3, and other texts, the empty one included, give 2. The reader
        // refuses numbers outside these three.
        Format::Param(writer, "HOLES", HolesToPlay == "f9" ? 1 : HolesToPlay == "b9" ? 3 : 2);
        // The reader uses this for groups whose own start hole is below 1.
        Format::Param(writer, "start_hole", std::max(DefaultStartHole, 1));
        Format::Param(writer, "HIDE_FINAL_HOLES", std::max(HideFinalHoles, 0));
        writer.End("roundParams");
        writer.End("roundGeneric");
    }
    friend bool operator==(Round const&, Round const&) = default;
};

struct GroupPlayer {
    int64_t Id;
    // The reader stores the handicap with the opposite sign.
    double Hcp;
    int64_t TeeboxId;

    friend bool operator==(GroupPlayer const&, GroupPlayer const&) = default;
};

struct Group {
    static constexpr std::string_view Section = "groups";
    static constexpr std::string_view Name = "group";

    int64_t Id;
    int64_t RoundId;
    int StartHole;
    bool HasEnded; // Its round.
    std::vector<GroupPlayer> Players;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("id", Id);
        writer.Attribute("roundId", RoundId);
        writer.Attribute("startTee", StartHole);
        // Only "closed" counts for the reader; an empty status and a missing one both mean that
        // the group still plays.
        writer.AttributeIfAny("status", HasEnded ? "closed" : "");
        for (auto const& player : Players) {
            writer.Start("player");
            writer.Attribute("hcp", player.Hcp);
            writer.Attribute("teebox", player.TeeboxId);
            writer.Attribute("id", player.Id);
            writer.End("player");
        }
    }
    friend bool operator==(Group const&, Group const&) = default;
};

struct TeamGroup {
    int64_t RoundId;
    int64_t GroupId;

    friend bool operator==(TeamGroup const&, TeamGroup const&) = default;
};

struct Team {
    static constexpr std::string_view Section = "teams";
    static constexpr std::string_view Name = "team";

    int64_t Id;
    std::string Status;
    // The first of them who plays the round also decides the group in which the reader puts the
    // team.
    std::vector<int64_t> Players; // In their order in the team.
    std::vector<TeamGroup> Groups;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("id", Id);
        // A status of blanks only is left out, in line with the reader, which takes it for that of
        // a team that plays.
        if (Status.find_first_not_of(' ') != std::string::npos)
            writer.Attribute("status", Status);
        for (int64_t const id : Players) {
            writer.Start("player");
            writer.Attribute("id", id);
            writer.End("player");
        }
        for (auto const& group : Groups) {
            writer.Start("teamGroup");
            writer.Attribute("round", group.RoundId);
            writer.Attribute("group", group.GroupId);
            writer.End("teamGroup");
        }
    }
    friend bool operator==(Team const&, Team const&) = default;
};

struct Player {
    static constexpr std::string_view Section = "players";
    static constexpr std::string_view Name = "player";

    int64_t Id;
    std::string Gender;
    std::string Status;

    void AppendToXml(XmlWriter& writer) const
    {
        // Only "female" is told apart by the reader; other texts lead to the men's values.
        writer.Attribute("gender", Gender);
        writer.Attribute("id", Id);
        writer.AttributeIfAny("status", Status);
    }
    friend bool operator==(Player const&, Player const&) = default;
};

struct PlayedHole {
    static constexpr std::string_view Section = "playedHoles";
    static constexpr std::string_view Name = "playedHole";

    int64_t RoundId;
    int64_t PlayerId; // Or a team's.
    int Number;
    int Strokes;
    bool Rudev; // A life was spent.
    bool Unplayed; // The sides of a match have left the hole.

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("strokes", Strokes);
        writer.Attribute("round", RoundId);
        writer.Attribute("number", Number);
        writer.Attribute("player", PlayerId);
        writer.AttributeIfAny("rudev", Rudev ? "true" : "");
        writer.AttributeIfAny("unplayed", Unplayed ? "true" : "");
    }
    friend bool operator==(PlayedHole const&, PlayedHole const&) = default;
};

// What somebody has achieved in another round of a tournament.
struct RoundResult {
    static constexpr std::string_view Section = "multiroundResults";
    static constexpr std::string_view Name = "result";

    int64_t PlayerId;
    int64_t RoundId;
    int Later; // How many rounds after the one that is shown; negative before it.
    bool IsUnderWay;
    int HolesPlayed;
    int Strokes;
    // "E", a number with or without a sign, or "-" for a round that was missed. With "-" the
    // reader counts the result even if no holes were played.
    std::string ToPar;
    std::string PrimaryResult;
    // If this or SecondaryToPar is empty, the reader falls back on ToPar for that format.
    std::string PrimaryToPar;
    std::string PrimaryTotal;
    std::string SecondaryResult;
    std::string SecondaryToPar;
    std::string SecondaryTotal;

    void AppendToXml(XmlWriter& writer) const
    {
        writer.Attribute("player", PlayerId);
        writer.Attribute("round", RoundId);
        writer.Attribute("later", Later);
        writer.AttributeIfAny("underWay", IsUnderWay ? "true" : "");
        writer.Attribute("holes", HolesPlayed);
        writer.Attribute("strokes", Strokes);
        writer.AttributeIfAny("toPar", ToPar);
        writer.AttributeIfAny("primaryResult", PrimaryResult);
        writer.AttributeIfAny("primaryToPar", PrimaryToPar);
        writer.AttributeIfAny("primaryTotal", PrimaryTotal);
        writer.AttributeIfAny("secondaryResult", SecondaryResult);
        writer.AttributeIfAny("secondaryToPar", SecondaryToPar);
        writer.AttributeIfAny("secondaryTotal", SecondaryTotal);
    }
    friend bool operator==(RoundResult const&, RoundResult const&) = default;
};

// Works for types with a Name and an AppendToXml. The text is added to, not replaced, and the
// element is closed on return, so calls can follow one another.
template<typename Element>
void AppendElement(std::string& text, Element const& element)
{
    XmlWriter writer(text);
    writer.Start(Element::Name);
    element.AppendToXml(writer);
    writer.End(Element::Name);
}

// Empty without elements.
template<typename Element>
std::string WriteSection(std::vector<Element> const& elements)
{
    // The reader takes a missing section for an empty one. Only without the active round, or
    // without holes for it, does it refuse the game.
    if (elements.empty())
        return {};
    // The start tag must stay free of attributes and blanks: GameReader can reread scores alone
    // only where "playedHoles>" directly follows the bracket.
    std::string text = "<" + std::string(Element::Section) + ">";
    for (auto const& element : elements)
        AppendElement(text, element);
    return text.append("</").append(Element::Section).append(">");
}

struct Event {
    int64_t Id;
    std::string SlopeRule;
    bool IsMultiround;
    bool HasLaterRound = false; // Than the one of this document, whether or not it has begun.
};

// The sections come in the order in which their elements stand above.
inline std::string WriteGame(Event const& event, std::initializer_list<std::string_view> sections)
{
    // The 200 are for the declaration and the root element. Should they not suffice, the string
    // grows, at the cost of a copy.
    size_t size = 200;
    for (auto const section : sections)
        size += section.size();
    std::string text;
    text.reserve(size);
    text = R"(<?xml version="1.0" encoding="utf-8"?>)";
    XmlWriter writer(text);
    writer.Start("game");
    // The reader falls back on WHS as well, so an empty rule means the same on both sides.
    writer.Attribute("slopehcp", event.SlopeRule.empty() ? std::string_view("WHS") : event.SlopeRule);
    writer.Attribute("multiround", event.IsMultiround ? "true" : "false");
    // Written only when true, as the reader takes a missing attribute for false.
    if (event.HasLaterRound)
        writer.Attribute("laterRound", "true");
    writer.Attribute("id", event.Id);
    // Ends the start tag of the root, which is still open for attributes. From here on the text is
    // extended without the writer, which is why the end tag is written by hand as well.
    text += '>';
    for (auto const section : sections)
        text += section;
    return text += "\n</game>";
}

}
