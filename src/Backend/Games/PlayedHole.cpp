#include "Backend/Games/PlayedHole.h"

#include <algorithm>
#include <charconv>

namespace Lark::Backend {

namespace {

// The figures by their names in a score. What is read, checked and packed follows from this list.
template<typename Hole, typename Visitor>
void VisitFigures(Hole& hole, Visitor visit)
{
    visit("Strokes", hole.Strokes);
    visit("Putts", hole.Putts);
    visit("Chips", hole.Chips);
    visit("Sands", hole.Sands);
    visit("Penalties", hole.Penalties);
    visit("FirstPuttLength", hole.FirstPuttLength);
    visit("InitialStroke", hole.Tee);
    visit("GreenHit", hole.Green);
    visit("UpAndDown", hole.UpAndDown);
    visit("BunkerSave", hole.BunkerSave);
}

template<typename Hole, typename Visitor>
void VisitAll(Hole& hole, Visitor visit)
{
    visit("HoleNumber", hole.Number);
    visit("Par", hole.Par);
    visit("StrokeIndex", hole.StrokeIndex);
    VisitFigures(hole, visit);
}

// The position of the member's text among the names, or 0.
int IndexOf(Json const& record, std::string_view member, std::initializer_list<std::string_view> names)
{
    auto const found = std::ranges::find(names, Text(record, member));
    return found == names.end() ? 0 : int(found - names.begin());
}

struct ScoreReader {
    Json const& Score;

    void operator()(char const* name, int& count) const { count = int(Integer(Score, name, NotEntered)); }
    void operator()(char const* name, std::optional<bool>& answer) const
    {
        if (bool const* flag = Member(Score, name).if_bool())
            answer = *flag;
    }
    void operator()(char const* name, TeeShot& shot) const
    {
        shot = TeeShot(IndexOf(Score, name, {"", "left", "fairway", "right"}));
    }
    void operator()(char const* name, GreenShot& shot) const
    {
        shot = GreenShot(IndexOf(Score, name, {"", "left", "right", "short", "long", "hit"}));
    }
};

template<typename T>
int ToNumber(T figure)
{
    return int(figure);
}
int ToNumber(std::optional<bool> answer) { return answer ? int(*answer) : NotEntered; }

template<typename T>
void SetNumber(T& figure, int number)
{
    figure = T(number);
}
void SetNumber(std::optional<bool>& answer, int number)
{
    answer = number == NotEntered ? std::nullopt : std::optional(number != 0);
}

}

int GetStrokeIndex(Json const& hole, bool isFemale)
{
    int64_t const women = isFemale ? Integer(hole, "HcpWomen") : 0;
    return int(women > 0 ? women : Integer(hole, "HcpMen"));
}

PlayedHole ToPlayedHole(Json const& score, Json const& hole, bool isFemale)
{
    PlayedHole played{.Number = int(Integer(score, "HoleNumber")),
        .Par = int(Integer(hole, "Par")),
        .StrokeIndex = GetStrokeIndex(hole, isFemale)};
    VisitFigures(played, ScoreReader(score));
    if (!Text(score, "Unplayed").empty())
        played.Strokes = NotEntered;
    return played;
}

bool HasStatistics(Json const& score)
{
    PlayedHole const played = ToPlayedHole(score, /*hole=*/{}, /*isFemale=*/false);
    return PackHoles({played}) != PackHoles({{.Number = played.Number, .Strokes = played.Strokes}});
}

std::vector<std::string_view> const& CountsOfScore()
{
    static auto const names = [] {
        std::vector<std::string_view> counts;
        PlayedHole hole;
        VisitFigures(hole, [&]<typename T>(char const* name, T&) {
            if constexpr (std::is_same_v<T, int>)
                counts.push_back(name);
        });
        return counts;
    }();
    return names;
}

std::string PackHoles(std::vector<PlayedHole> const& holes)
{
    std::string text;
    for (PlayedHole const& hole : holes)
        VisitAll(hole, [&](char const*, auto figure) { (text += std::to_string(ToNumber(figure))) += ' '; });
    return text;
}

std::vector<PlayedHole> UnpackHoles(std::string const& text)
{
    char const* position = text.data();
    char const* const end = position + text.size();
    std::vector<PlayedHole> holes;
    holes.reserve(18);
    while (position < end) {
        VisitAll(holes.emplace_back(), [&](char const*, auto& figure) {
            int number = 0;
            position = std::min(std::from_chars(position, end, number).ptr + 1, end);
            SetNumber(figure, number);
        });
    }
    return holes;
}

int32_t PackingVersion()
{
    uint32_t version = 2166136261u;
    PlayedHole hole;
    VisitAll(hole, [&](std::string_view name, auto&) {
        for (unsigned char const letter : name)
            version = (version ^ letter) * 16777619u;
        version *= 16777619u;
    });
    return int32_t(version >> 1);
}

}
