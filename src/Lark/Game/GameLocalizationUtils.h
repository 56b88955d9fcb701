/*
 * Offers ready-made constexpr localizers, so callers need no instance of their own.
 */
#pragma once

#include "Lark/Game/GameFormatLocalizer.h"
#include "Lark/Game/NameLocalizer.h"

// GameLocalizationUtils::Formats.GetTitle(formatId)
namespace Lark::Game::GameLocalizationUtils {

inline constexpr NameLocalizer Names;
inline constexpr GameFormatLocalizer Formats;

}
