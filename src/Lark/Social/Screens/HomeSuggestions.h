#pragma once

namespace Lark::Social {

// With this preference the home page opens no prompts about friend requests and featured players. Scripts and tests set it.
constexpr char SkipHomePromptsKey[] = "SkipHomePrompts";

}
