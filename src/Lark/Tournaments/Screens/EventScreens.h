#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Error.h"

// Small things that the screens of tournaments and of Red-vs-Blue events all do.
namespace Lark::Tournaments::EventScreens {

// To the log and to analytics; `source` is such as "RvBRoundView::OnOpen". They do nothing for null.
void Report(ErrorPtr const& error, std::string_view source);
void ShowAndReport(ErrorPtr const& error, std::string_view source);

// To the view before, or home. The game and its event are left too, unless that view is a game's.
void GoBack();

std::string RoundTitle(int64_t order); // "Round 2", or "Round" for an order below 1.

}
