#pragma once

namespace Lark::Social {

// With this preference no prompt opens by itself about friend requests, featured players, linking a handicap or reviewing
// a course. Scripts and tests set it.
constexpr char SkipHomePromptsKey[] = "SkipHomePrompts";

}
