#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Backend/Json.h"

namespace Lark::Backend {

enum class TeeShot { NotEntered, Left, Fairway, Right };
enum class GreenShot { NotEntered, Left, Right, Short, Long, Hit };

inline constexpr int NotEntered = -1;

// What a golfer did on a hole. A new figure is also listed in VisitFigures (PlayedHole.cpp).
struct PlayedHole {
    int Number = 0;
    int Par = 0;
    int StrokeIndex = 0;
    int Strokes = 0; // 0 when picked up.
    int Putts = NotEntered;
    int Chips = NotEntered;
    int Sands = NotEntered;
    int Penalties = NotEntered;
    int FirstPuttLength = NotEntered; // One of five ranges, from 1.
    TeeShot Tee = TeeShot::NotEntered;
    GreenShot Green = GreenShot::NotEntered;
    std::optional<bool> UpAndDown;
    std::optional<bool> BunkerSave;

    bool HasResult() const { return Strokes > 0; }
    int ToPar() const { return Strokes - Par; }
};

PlayedHole ToPlayedHole(Json const& score, Json const& hole, bool isFemale);

std::vector<std::string_view> const& CountsOfScore(); // The members of a score that are counts.

// Holes are stored as one list of numbers, hole after hole: statistics read thousands of them for one answer.
std::string PackHoles(std::vector<PlayedHole> const& holes);
std::vector<PlayedHole> UnpackHoles(std::string const& text);
int32_t PackingVersion(); // Differs as soon as other figures are packed.

}
