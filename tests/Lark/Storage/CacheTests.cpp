/*
 * Drives a cache of fetched values with a clock and a server that the tests control, to see when a
 * read starts a fetch, joins one or is answered from what is kept. Get takes a key and a function
 * that fetches, and Server counts how often that function really runs. Its answer stays open until
 * Send, so a test can look at the cache in between.
 */
#include <doctest/doctest.h>

#include <stdexcept>

#include "Core/MainLoop.h"
#include "Lark/Storage/Cache.h"

using namespace Lark;
using namespace Lark::Storage;
using Device::SimulatedClock;
using Device::StandIn;

namespace {

// Answers when the test says so.
struct Server {
    // Count goes up when the cache calls the returned function, not here. A Get that is answered
    // from the cache leaves it as it was.
    auto Request()
    {
        return [this] {
            ++Count;
            return Answer.GetTask();
        };
    }
    void Send(Result<int> result)
    {
        // A fresh source is in place before the waiting callers go on, so a fetch that one of them
        // starts can't get this answer again.
        auto const answer = std::exchange(Answer, {});
        answer.SetValue(std::move(result));
    }

    int Count = 0;
    TaskSource<Result<int>> Answer;
};

}

TEST_CASE("Callers that come while a fetch runs share it, and its value is kept until it expires")
{
    StandIn<SimulatedClock> clock;
    Server server;
    Cache<int> cache({.ExpirationTime = TimeSpan::FromMinutes(5)});

    auto const first = cache.Get("a", server.Request());
    auto const second = cache.Get("a", server.Request());
    CHECK(cache.GetNoFetch("a") == 0);
    server.Send(1);
    CHECK(server.Count == 1);
    CHECK(first.Value().Value() == 1);
    CHECK(second.Value().Value() == 1);
    CHECK(cache.Get("a", server.Request()).Value().Value() == 1);
    CHECK(server.Count == 1);

    // Expired: the old value once more, and one new fetch.
    clock->Advance(TimeSpan::FromMinutes(6));
    // With true an expired value is left out and the default 0 comes back.
    CHECK(cache.GetNoFetch("a", true) == 0);
    CHECK(cache.GetNoFetch("a") == 1);
    // This call gets the old 1 at once and starts the second fetch. The next one joins that fetch
    // and waits for its 2.
    CHECK(cache.Get("a", server.Request()).Value().Value() == 1);
    CHECK(server.Count == 2);
    auto const third = cache.Get("a", server.Request());
    server.Send(2);
    CHECK(third.Value().Value() == 2);
    CHECK(server.Count == 2);

    cache.Get("a", server.Request(), true);
    CHECK(server.Count == 3);
}

TEST_CASE("A cache can do without its expired values")
{
    StandIn<SimulatedClock> clock;
    Server server;
    Cache<int> cache({.ExpirationTime = TimeSpan::FromMinutes(5), .ReturnsExpired = false});
    cache.Put("a", 1);
    clock->Advance(TimeSpan::FromMinutes(6));
    auto const answer = cache.Get("a", server.Request());
    server.Send(2);
    CHECK(answer.Value().Value() == 2);
    CHECK(server.Count == 1);
}

TEST_CASE("A failed fetch isn't kept")
{
    Server server;
    Cache<int> cache;
    auto const failed = cache.Get("a", server.Request());
    server.Send(Error::ApiError());
    CHECK(failed.Value().Error() == Error::ApiError());
    CHECK(cache.GetNoFetch("a") == 0);
    cache.Get("a", server.Request());
    CHECK(server.Count == 2);

    // A fetch that throws, a blank key and an empty function all end as an error in the result;
    // the caller sees no exception.
    auto const thrown = cache.Get("b", []() -> Task<Result<int>> { throw std::runtime_error("no"); });
    CHECK(thrown.Value().Error() == Error::CacheError());
    CHECK(cache.Get(" ", server.Request()).Value().Error() == Error::CacheError());
    CHECK(cache.Get("c", std::function<Task<Result<int>>()>()).Value().Error() == Error::CacheError());
}

TEST_CASE("A full cache evicts what nobody has read for longest")
{
    StandIn<SimulatedClock> clock;
    std::vector<int> disposed;
    Cache<int> cache({.MaxItemCount = 200, .AutoClearFactor = 0.15f, .MinItemLimitForClear = 20},
        [&disposed](int value) { disposed.push_back(value); });
    Server server;
    cache.Get("running", server.Request());
    for (int i = 1; i < 200; ++i) {
        clock->Advance(TimeSpan::FromSeconds(1));
        cache.Put("key" + std::to_string(i), i);
    }
    CHECK(disposed.empty());
    clock->Advance(TimeSpan::FromSeconds(1));
    cache.GetNoFetch("key1");
    cache.Put("key200", 200);

    // "running" and key1 to key199 fill the 200 places. key200 is one too many and brings the
    // cache down to 170, which is 200 less 15 percent, so 31 go: key2 to key32. key1 was just read
    // and "running" still waits for its answer, so both stay.
    CHECK(disposed.size() == 31);
    CHECK(disposed.front() == 2);
    CHECK(disposed.back() == 32);
    CHECK(cache.Has("running"));
    CHECK(cache.Has("key1"));

    // Memory that runs low has the same effect.
    Device::Lifecycle::Get().OnLowMemory();
    CHECK(disposed.size() > 31);
}

TEST_CASE("Keys are removed alone or by what they contain")
{
    Cache<int> cache;
    cache.Put("course_42_7", 1);
    cache.Put("monthly_42", 2);
    cache.Put("monthly_43", 3);
    cache.Remove("42");
    CHECK(cache.Has("monthly_42"));
    cache.Remove("42", false);
    CHECK(!cache.Has("monthly_42"));
    CHECK(!cache.Has("course_42_7"));
    CHECK(cache.GetNoFetch("monthly_43") == 3);
    CHECK(!cache.IsExpired("missing")); // Nothing expires here.
}

TEST_CASE("After a happening that concerns it, a cache hands out nothing older, not even an answer under way")
{
    Server server;
    Cache<int> cache({.OutdatedBy = {Happening::Round, Happening::Goal}});
    auto const early = cache.Get("a", server.Request());
    Happenings::Report(Happening::Challenge);
    CHECK_FALSE(cache.IsExpired("a"));
    Happenings::Report(Happening::Round);
    CHECK(cache.IsExpired("a"));
    server.Send(1);
    // Whoever asked before the round still gets 1, but that value is outdated on arrival: the next
    // Get waits for a new fetch.
    CHECK(early.Value().Value() == 1);
    CHECK(cache.GetNoFetch("a") == 1);

    auto const late = cache.Get("a", server.Request());
    server.Send(2);
    CHECK(late.Value().Value() == 2);
    CHECK(cache.Get("a", server.Request()).Value().Value() == 2);
    CHECK(server.Count == 2);
}
