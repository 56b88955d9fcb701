/*
 * Shared constants through which names and game formats are localized without creating a
 * localizer.
 */
#pragma once

#include "Lark/Shell/GameFormatLocalizer.h"
#include "Lark/Shell/NameLocalizer.h"

// GameLocalizationUtils::Formats.GetTitle(formatId)
namespace Lark::Shell::GameLocalizationUtils {

inline constexpr NameLocalizer Names;
inline constexpr GameFormatLocalizer Formats;

}
