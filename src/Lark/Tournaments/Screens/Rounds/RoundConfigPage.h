#pragma once

#include "Core/Record.h"

namespace Lark::Tournaments {

// The pages of the overlay that configures a round. Only Red-vs-Blue has the list of formats.
enum class RoundConfigPage { Date, Course, GameFormatList, GameFormatSettings, GameFormats, Contests, Summary };
EnumNames const& NamesOf(RoundConfigPage);

// Published on the hub by a view that has opened below the overlay, which then comes to the front again.
struct OverlayRefreshMessage {};

}
