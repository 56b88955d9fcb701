/*
 * Offers one constant instance of each localizer; neither has data members, so sharing them is
 * harmless.
 */
#pragma once

#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Game/Model/Wording/NameLocalizer.h"

// GameLocalizationUtils::Formats.GetTitle(formatId)
namespace Lark::Game::GameLocalizationUtils {

inline constexpr NameLocalizer Names;
inline constexpr GameFormatLocalizer Formats;

}
