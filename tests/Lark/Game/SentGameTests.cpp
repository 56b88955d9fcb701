/*
 * Checks that the server's CheckShape knows the members that a phone writes for a game.
 * FindUnknown goes through the JSON, puts wrong values in place of one member at a time and
 * collects the names for which the server doesn't object.
 */
#include <doctest/doctest.h>

#include <set>
#include <string>
#include <utility>

#include "Backend/Api.h"
#include "Backend/Games/GameChecks.h"
#include "Core/Json.h"
#include "Lark/Game/GameFixture.h"

using namespace Lark;
using namespace Lark::Game;

// The members of a part of the game in whose place the server takes anything.
static std::set<std::string> FindUnknown(Backend::JsonObject const& game, Backend::Json& part)
{
    std::set<std::string> unknown;
    auto const isTaken = [&] {
        try {
            Backend::CheckShape(game);
            return true;
        } catch (Backend::Refusal const&) {
            return false;
        }
    };
    // The first element stands for the whole array.
    if (part.is_array() && !part.as_array().empty())
        return FindUnknown(game, part.as_array().front());
    if (!part.is_object())
        return unknown;
    for (auto& member : part.as_object()) {
        unknown.merge(FindUnknown(game, member.value()));
        // No single type fits both values: a boolean refuses the text and a string refuses true,
        // so a member that takes both isn't checked. The old value goes back afterwards, or the
        // next members would be refused because of this one.
        Backend::Json const value = std::exchange(member.value(), true);
        if (isTaken() && (member.value() = "text", isTaken()))
            unknown.insert(member.key());
        member.value() = value;
    }
    return unknown;
}

TEST_CASE("The server knows whatever a phone sends of a game")
{
    GameFixture fixture;
    fixture.AddGroupOf({1, 2});
    Backend::Json sent = Backend::Parse(Json::Write(*fixture.Game, {.ForRequest = true}));
    // The first three are the server's own. Results have a check for themselves.
    CHECK(FindUnknown(sent.as_object(), sent)
        == std::set<std::string>{"Id", "ConfigVersion", "CreatorId", "PlayedHoles", "ContestResults"});
}
