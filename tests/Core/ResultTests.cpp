/*
 * Takes results, each a value or an error, through chains of steps, first at once and then with
 * tasks. Half and HalfLater are the steps: both fail on odd numbers, and HalfLater first waits for
 * a task that the test can hold back. Errors are shared pointers, and a null pointer stands for
 * success.
 */
#include "Core/Result.h"
#include "Core/ResultTasks.h"

#include <doctest/doctest.h>

#include <stdexcept>
#include <string>

using namespace Lark;

namespace {

// Fails on odd numbers, so 8 can be halved three times and 7 not once.
Result<int> Half(int number)
{
    if (number % 2 != 0)
        return Error::Make("odd", ErrorCode::Generic);
    return number / 2;
}

// The caller decides through the task when the answer comes; with a completed one it is there on
// return.
Task<Result<int>> HalfLater(int number, Task<> wait)
{
    co_await wait;
    co_return Half(number);
}

}

TEST_CASE("An error passes through every step untouched, and its status doesn't")
{
    Result<int> const failed(Error::Make("gone", ErrorCode::NotFound), 404);
    bool isCalled = false;

    auto const converted = failed.Convert([&isCalled](int) {
        isCalled = true;
        return std::string("x");
    });

    // The very same error object is handed on, not a copy of it.
    CHECK(converted.Error().get() == failed.Error().get());
    // The 404 belonged to the failed request's result, so the converted one starts again at 0.
    CHECK(converted.StatusCode() == 0);
    CHECK(converted.Value().empty());
    CHECK_FALSE(isCalled);
    CHECK(failed.Default(7) == 7);
    CHECK(failed.ResolveError([](ErrorPtr const&) { return 3; }).Value() == 3);
    // With false as the second argument the error stays and the replacement isn't used.
    CHECK(failed.ResolveError([](ErrorPtr const&) { return 3; }, false).HasError());
    // 8 becomes 4, then 2, which Validate turns into an error; a null pointer from it would let
    // the value through.
    CHECK(Half(8)
              .Convert(Half)
              .Validate([](int value) { return value == 2 ? Error::Make("two", 1) : nullptr; })
              .Error()
              ->Message
        == "two");
}

TEST_CASE("An error whose numbers are all 0 is an error, and no error is success")
{
    // What counts is that the pointer isn't null, not the numbers inside the error.
    CHECK(Result<int>(std::make_shared<Error>()).HasError());
    CHECK_FALSE(Result<int>(ErrorPtr()).HasError());
}

TEST_CASE("Try turns an exception into a network error with its message")
{
    auto const result = Result<int>::Try([]() -> int { throw std::runtime_error("no such file"); });

    CHECK(result.Error()->Message == "no such file");
    CHECK(result.Error()->Code == int(ErrorCode::NetworkError));
    CHECK(result.Error()->SubCode == -1);
}

TEST_CASE("Traverse stops at the first error")
{
    std::vector<int> asked;
    auto const half = [&asked](int number) {
        asked.push_back(number);
        return Half(number);
    };

    CHECK(Result<int>::Traverse(std::vector{2, 4}, half).Value() == std::vector{1, 2});
    CHECK(Result<int>::Traverse(std::vector{6, 7, 8}, half).HasError());
    // 8 is missing: after the error for 7 the function isn't called again.
    CHECK(asked == std::vector{2, 4, 6, 7});
}

TEST_CASE("Results of tasks are collected in their order, whichever ends first")
{
    TaskSource<> const first;
    // The second task has ended before the first, yet its value 2 must come second.
    auto const both =
        ResultTasks::Sequence(std::vector{HalfLater(2, first.GetTask()), HalfLater(4, Task<>::Completed())});
    CHECK_FALSE(both.IsCompleted());

    first.SetCompleted();

    // The outer Value belongs to the task, the inner one to the result it ended with.
    CHECK(both.Value().Value() == std::vector{1, 2});
}

TEST_CASE("Asynchronous steps follow a success and recover from an error; a cancelled step is an error of its own")
{
    auto const later = [](int number) { return HalfLater(number, Task<>::Completed()); };
    CHECK(ResultTasks::Convert(Half(8), later).Value().Value() == 2);
    // The step is skipped on a failure, so the message is still that of the first error.
    CHECK(ResultTasks::Convert(Half(7), later).Value().Error()->Message == "odd");
    CHECK(ResultTasks::ResolveError(Half(7), [&later](ErrorPtr const&) { return later(6); }).Value().Value() == 3);

    TaskSource<int> const source;
    auto const tried = ResultTasks::Try([&source] { return source.GetTask(); });
    source.SetCancelled();
    // The cancellation arrives as an error inside a completed task, so reading Value doesn't
    // throw.
    CHECK(tried.Value().HasError());
}

TEST_CASE("Work without a value ends in no error, or in one of the given code")
{
    TaskSource<> const source;
    auto const failed = ResultTasks::Try([&source] { return source.GetTask(); }, ErrorCode::IOError);
    source.SetException(std::make_exception_ptr(std::runtime_error("disk gone")));

    CHECK(failed.Value() == Error::IOError());
    CHECK(failed.Value()->Message == "disk gone");
    // Without a value to return, the task ends in the error pointer itself, null on success.
    CHECK(ResultTasks::Try([] { return Task<>::Completed(); }, ErrorCode::IOError).Value() == nullptr);
}
