#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Backend/Json.h"
#include "Figures/PlayedHole.h"

namespace Lark::Backend {

// A new figure is also listed in VisitFigures (PlayedHole.cpp).
using Figures::GreenShot;
using Figures::NotEntered;
using Figures::PlayedHole;
using Figures::TeeShot;

int GetStrokeIndex(Json const& hole, bool isFemale); // Of a course. Many clubs have only one for everybody.

PlayedHole ToPlayedHole(Json const& score, Json const& hole, bool isFemale);

bool HasStatistics(Json const& score); // More than strokes.

std::vector<std::string_view> const& CountsOfScore(); // The members of a score that are counts.

// Holes are stored as one list of numbers, hole after hole: statistics read thousands of them for one answer.
std::string PackHoles(std::vector<PlayedHole> const& holes);
std::vector<PlayedHole> UnpackHoles(std::string const& text);
int32_t PackingVersion(); // Differs as soon as other figures are packed.

}
