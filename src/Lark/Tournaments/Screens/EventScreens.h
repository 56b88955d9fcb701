#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "Core/DateTime.h"
#include "Core/Error.h"
#include "Core/Task.h"

namespace Lark::Game {
class EventRound;
class GameEvent;
}

// Small things that the screens of tournaments and of Red-vs-Blue events all do.
namespace Lark::Tournaments::EventScreens {

// To the log and to analytics; `source` is such as "RvBRoundView::OnOpen". They do nothing for null.
void Report(ErrorPtr const& error, std::string_view source);
void ShowAndReport(ErrorPtr const& error, std::string_view source);

// False for null: then it has gone back, and shown the error.
bool NeedRound(std::shared_ptr<Game::EventRound> const& round, std::string_view source);
bool IsDeleted(ErrorPtr const& error); // What was asked for. False for null.
// After a pull. The golfer hears of a failure, and leaves an event that is gone.
void ShowRefreshFailure(ErrorPtr const& error, std::string_view source);
Task<> RefreshGame(std::string source);

// To the view before, or home. The game and its event are left too, unless that view is a game's.
void GoBack();
void LeaveEvent(); // Neither a game nor a Red-vs-Blue event is current afterwards.

// For the page of a round, fit for a label. In Red vs Blue without a number: rounds that went may have left gaps.
std::string NameOf(Game::GameEvent const& game, std::shared_ptr<Game::EventRound> const& round);
std::string RoundTitle(int64_t order); // "Round 2", or "Round" for an order below 1.
std::string CourseAndClub(std::string const& course, std::string const& club); // Fit for a label.
std::string HolesTitle(Game::EventRound const& round); // "Back 9"
std::string FormatTitle(int64_t formatId); // "Singles", "Match play Better ball"

}
