/*
 * Checks state that PerUserBase discards for all owners with one static call. ReplaceAll also runs
 * the callbacks that the owners were given, while Reset, ResetAll and an owner's end don't. Hold
 * keeps a state alive beyond that and can tell whether it is still the current one.
 */
#include "Lark/Base/PerUser.h"

#include <doctest/doctest.h>

#include <optional>
#include <stdexcept>
#include <string>

#include "Core/Task.h"
#include "Core/UnhandledExceptions.h"

using namespace Lark;

TEST_CASE("A late answer lands in the discarded state, which goes with its last holder")
{
    PerUser<std::shared_ptr<int>> score;
    TaskSource<std::shared_ptr<int>> const answer;
    auto const fetch = [](auto const& owner, Task<std::shared_ptr<int>> request) -> Task<bool> {
        // Taken before the wait: the answer then goes to the state that was current at the
        // request, not to the one that has replaced it.
        auto const state = owner.Hold();
        auto const value = co_await request;
        *state = std::make_shared<int>(*value);
        co_return state.IsCurrent();
    };
    *score = std::make_shared<int>(80);
    // Watches the old value without keeping it alive, so after ReplaceAll the waiting coroutine is
    // its last holder.
    std::weak_ptr const former = *score;
    auto const late = fetch(score, answer.GetTask());

    PerUserBase::ReplaceAll();
    CHECK(!*score);
    CHECK_FALSE(former.expired());
    answer.SetValue(std::make_shared<int>(72));
    CHECK_FALSE(late.Value());
    CHECK(!*score);

    // The source already has its answer, 72, so this fetch ends at once and writes to the current
    // state.
    CHECK(fetch(score, answer.GetTask()).Value());
    std::weak_ptr const kept = *score;
    CHECK(*kept.lock() == 72);
    PerUserBase::ReplaceAll();
    CHECK(kept.expired());
}

TEST_CASE("Callbacks find every state replaced, and one that fails or ends another stops nobody")
{
    std::string calls;
    std::optional<PerUser<std::string>> name;
    std::optional<PerUser<>> ended;
    // Reads a state registered after it, ends a callback whose turn is still to come, and then
    // throws.
    PerUser<> const first([&] {
        calls += "first(" + **name + ") ";
        ended.reset();
        throw std::runtime_error("disk full");
    });
    ended.emplace([&] { calls += "ended "; });
    name.emplace([&] { calls += "last"; });
    **name = "Anna";
    int failures = 0;
    auto const failing = OnUnhandledException().Add([&](std::string const&) { ++failures; });

    PerUserBase::ReplaceAll();

    // The brackets are empty because "Anna" was discarded before the first callback ran.
    CHECK(calls == "first() last");
    CHECK(failures == 1);
}

TEST_CASE("A reset and the owner's end discard the state without the callback")
{
    int calls = 0;
    std::optional<PerUser<int>> count(std::in_place, [&] { ++calls; });
    PerUser<int> other;
    *other = 2;
    auto const held = count->Hold();
    *held = 1;
    int expectedOther = 2;

    SUBCASE("its own reset") { count->Reset(); }
    SUBCASE("its end") { count.reset(); }
    SUBCASE("the reset of all")
    {
        PerUserBase::ResetAll();
        // Reaches the other owner too, whose 2 becomes 0.
        expectedOther = 0;
    }

    CHECK_FALSE(held.IsCurrent());
    CHECK(*held == 1);
    CHECK(*other == expectedOther);
    CHECK(calls == 0);
}
