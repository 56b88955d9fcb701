#pragma once

#include <concepts>
#include <exception>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "Core/Error.h"

namespace Lark {

// The outcome of an operation without a value: success, or the error that stopped it.
class EmptyResult {
public:
    EmptyResult() = default;
    EmptyResult(ErrorPtr error, int statusCode = 0) : _error(std::move(error)), _statusCode(statusCode) {}

    bool HasError() const { return bool(_error); }
    ErrorPtr const& Error() const { return _error; }

    // HTTP status of the answer; 0 for results that come from elsewhere.
    int StatusCode() const { return _statusCode; }

private:
    ErrorPtr _error;
    int _statusCode = 0;
};

// The outcome of an operation: a value, or the error that stopped it.
template<typename T>
class [[nodiscard]] Result : public EmptyResult {
public:
    using ValueType = T;

    Result(T value, int statusCode = 0) : EmptyResult(nullptr, statusCode), _value(std::move(value)) {}
    Result(ErrorPtr error, int statusCode = 0) : EmptyResult(std::move(error), statusCode) {}
    // Accepts anything convertible to T, so that `return "text";` works.
    template<typename U>
        requires(std::is_convertible_v<U, T> && !std::is_same_v<std::remove_cvref_t<U>, T>
            && !std::is_convertible_v<U, ErrorPtr> && !std::is_base_of_v<EmptyResult, std::remove_cvref_t<U>>)
    Result(U&& value) : _value(std::forward<U>(value))
    {
    }

    // The default value of T after an error.
    T const& Value() const& { return _value; }
    T& Value() & { return _value; }
    T&& Value() && { return std::move(_value); }

    // Maps the value. `convert` returns the new value or a whole result.
    template<typename Fn>
    auto Convert(Fn&& convert) const
    {
        using Returned = std::remove_cvref_t<std::invoke_result_t<Fn, T const&>>;
        if constexpr (std::is_base_of_v<EmptyResult, Returned>)
            return HasError() ? Returned(Error()) : std::invoke(std::forward<Fn>(convert), _value);
        else
            return HasError() ? Result<Returned>(Error())
                              : Result<Returned>(std::invoke(std::forward<Fn>(convert), _value));
    }

    // `validate` returns an error for an invalid value, or null.
    template<typename Fn>
    Result Validate(Fn&& validate) const
    {
        if (HasError())
            return *this;
        ErrorPtr const error = std::invoke(std::forward<Fn>(validate), _value);
        return error ? Result(error) : *this;
    }

    // `resolve` returns a value or a result that takes the place of the error.
    template<typename Fn>
    Result ResolveError(Fn&& resolve, bool condition = true) const
    {
        return HasError() && condition ? Result(std::invoke(std::forward<Fn>(resolve), Error())) : *this;
    }

    template<typename Fn>
    Result const& Use(Fn&& use) const
    {
        if (!HasError())
            std::invoke(std::forward<Fn>(use), _value);
        return *this;
    }
    template<typename Fn, typename ErrorFn>
    Result const& Use(Fn&& use, ErrorFn&& useError) const
    {
        return Use(std::forward<Fn>(use)).UseError(std::forward<ErrorFn>(useError));
    }
    template<typename Fn>
    Result const& UseError(Fn&& useError) const
    {
        if (HasError())
            std::invoke(std::forward<Fn>(useError), Error());
        return *this;
    }

    template<typename ErrorFn, typename Fn>
    auto Fold(ErrorFn&& onError, Fn&& onSuccess) const
    {
        return HasError() ? std::invoke(std::forward<ErrorFn>(onError), Error())
                          : std::invoke(std::forward<Fn>(onSuccess), _value);
    }

    T Default(T defaultValue) const { return HasError() ? std::move(defaultValue) : _value; }

    template<typename Fn>
    T DefaultWith(Fn&& makeDefault) const
    {
        return HasError() ? T(std::invoke(std::forward<Fn>(makeDefault), Error())) : _value;
    }

    // Runs what may throw. Every exception becomes a network error with its message.
    template<typename Fn>
    static Result Try(Fn&& fn)
    {
        try {
            return Result(T(std::invoke(std::forward<Fn>(fn))));
        } catch (...) {
            return Result(Error::Capture(ErrorCode::NetworkError));
        }
    }

    // All values in order, or the first error. Stops reading there.
    template<typename Results>
    static Result<std::vector<T>> Sequence(Results&& results)
    {
        std::vector<T> values;
        for (auto&& result : results) {
            if (result.HasError())
                return result.Error();
            values.push_back(result.Value());
        }
        return values;
    }

    // Maps items to results one by one: all values in order, or the first error. Stops calling there.
    template<typename Items, typename Fn>
    static Result<std::vector<T>> Traverse(Items&& items, Fn&& fn)
    {
        std::vector<T> values;
        for (auto&& item : items) {
            Result result = std::invoke(fn, item);
            if (result.HasError())
                return result.Error();
            values.push_back(std::move(result).Value());
        }
        return values;
    }

private:
    T _value{};
};

}
