#pragma once

#include <optional>
#include <string_view>

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Stage/Color.h"

namespace Lark::Stage {
class Node;
}

namespace Lark::GameSession {

struct StickerOptions {
    bool IsRudev = false; // A life was spent on the hole.
    bool UseFadingParSticker = false;
    bool IsHiddenHole = false;
    std::optional<Stage::Color> FontColor; // Default: the sticker's own.
    std::optional<float> FontSize;
};

// The shapes around the scores of a card. A sticker comes from the pool and shows under `parent` until it is released.
// Goodness is strokes to par.
namespace ScoreStickerUtils {

inline constexpr float DefaultFontSize = 37;

std::string_view GetTypeForGoodness(int goodness, StickerOptions const& options = {}); // The path of a template.

Stage::Node* GetStickerByGoodness(
    int goodness, Stage::Node* parent, std::string_view stickerText, StickerOptions const& options = {});
// Text, goodness and the spent life are the hole's.
Stage::Node* GetStickerByGoodness(Game::ScorecardHole const& hole, Stage::Node* parent, StickerOptions options = {});

Stage::Node* GetRedMatchplaySticker(
    bool isWin, Stage::Node* parent, std::string_view stickerText, std::optional<float> fontSize = {});
Stage::Node* GetBlueMatchplaySticker(
    bool isWin, Stage::Node* parent, std::string_view stickerText, std::optional<float> fontSize = {});

}

}
