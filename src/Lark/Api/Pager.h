#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/AnswerGuard.h"

namespace Lark::Api {

// Fetches a list from the server page by page as the user scrolls. The loaded items can be edited locally, without
// telling the server. After a page has failed no more are fetched until TryAgain is called.
template<typename T>
class Pager : public Trackable {
public:
    using Predicate = std::function<bool(T const&)>;
    using Equality = std::function<bool(T const&, T const&)>;

    // Given an equality function, it drops duplicates from overlapping pages.
    explicit Pager(std::string endpoint, int pageSize, int apiVersion, RequestWrapper::Pairs queryParams = {},
        Equality isEqual = {})
        : _endpoint(std::move(endpoint)),
          _pageSize(pageSize),
          _apiVersion(apiVersion),
          _queryParams(std::move(queryParams)),
          _isEqual(std::move(isEqual)),
          _hasNext(!Text::IsBlank(_endpoint))
    {
    }
    Pager(Pager const&) = delete;

    std::vector<T> const& Data() const { return _data; }
    std::vector<T>& Data() { return _data; } // To edit in place; see TriggerDataUpdated.
    int FetchedCount() const { return int(_data.size()); }
    bool HasNext() const { return _hasNext; }
    bool IsFetching() const { return _isFetching; }
    ErrorPtr const& Error() const { return _error; }
    bool HasError() const { return bool(_error); }
    int TotalCount() const { return _totalCount; } // The server's count, adjusted for local edits.

    // Of a service whose changes the items show. On later pages there is nothing yet that the golfer could have changed.
    AnswerGuard* Guard = nullptr;

    Event<std::vector<T> const&> OnDataUpdated;
    Event<ErrorPtr const&> OnError;

    // Fetches the next page, unless one is being fetched or there are no more.
    Task<> Next()
    {
        if (_isFetching || !_hasNext)
            co_return;
        _isFetching = true;
        RequestWrapper::Pairs query{{"limit", _pageSize}, {"cursor", _nextCursor}};
        query.insert(query.end(), _queryParams.begin(), _queryParams.end());
        auto const fetch = [endpoint = _endpoint, version = _apiVersion, query] { // The pager may go meanwhile.
            return APIRequest::Get(endpoint, version).SetQuery(query).template DoPage<std::vector<T>>();
        };
        auto const page = co_await (Guard && _nextCursor.empty() ? Guard->Fetch(fetch) : fetch());
        _isFetching = false;
        if (page.HasError()) {
            _error = page.Error();
            _hasNext = false;
            OnError(_error);
            co_return;
        }
        Append(page.Value().Data);
        _totalCount = page.Value().TotalCount != 0 ? page.Value().TotalCount : FetchedCount();
        auto const& cursor = page.Value().Paging.Next;
        _hasNext = !cursor.empty() && cursor != _nextCursor;
        _nextCursor = cursor;
        OnDataUpdated(_data);
    }

    // Forgets the error and fetches the page that has failed once more.
    Task<> TryAgain()
    {
        if (std::exchange(_error, nullptr))
            _hasNext = true;
        return Next();
    }

    void AddItem(T item) { Insert(0, std::move(item)); }

    // True when the item was added rather than put in the place of another.
    bool AddOrReplaceItem(T item, int index)
    {
        if (index < 0) {
            AddItem(std::move(item));
            return true;
        }
        if (index < FetchedCount()) {
            _data[std::size_t(index)] = std::move(item);
            OnDataUpdated(_data);
        }
        return false;
    }
    bool AddOrReplaceItem(T item, Predicate const& predicate)
    {
        if (TryReplaceItem(item, predicate))
            return false;
        AddItem(std::move(item));
        return true;
    }
    bool TryReplaceItem(T item, Predicate const& predicate)
    {
        auto const found = std::find_if(_data.begin(), _data.end(), predicate);
        if (found == _data.end())
            return false;
        *found = std::move(item);
        OnDataUpdated(_data);
        return true;
    }

    void InsertByPredicateOrLast(T item, Predicate const& predicate)
    {
        Insert(std::find_if(_data.begin(), _data.end(), predicate) - _data.begin(), std::move(item));
    }
    void InsertAtIndex(T item, int index)
    {
        if (index >= 0 && index < FetchedCount())
            Insert(index, std::move(item));
    }

    int RemoveAll(Predicate const& predicate)
    {
        auto const count = int(std::erase_if(_data, predicate));
        TriggerDataUpdated(-count);
        return count;
    }
    void RemoveItemAtIndex(int index)
    {
        if (index < 0 || index >= FetchedCount())
            return;
        _data.erase(_data.begin() + index);
        TriggerDataUpdated(-1);
    }
    bool RemoveItem(T const& item)
    {
        auto const found = std::find(_data.begin(), _data.end(), item);
        if (found == _data.end())
            return false;
        _data.erase(found);
        TriggerDataUpdated(-1);
        return true;
    }

    // Call after editing the items in place, with the change in their number.
    void TriggerDataUpdated(int count)
    {
        if (count == 0)
            return;
        _totalCount += count;
        OnDataUpdated(_data);
    }

    // Whether an item is close enough to the end that the next page should be fetched.
    bool ShouldFetchMore(int index) const
    {
        return !_isFetching && _hasNext && float(_pageSize) * 0.25f > float(FetchedCount() - index);
    }

    T GetItemByIndex(int index, std::function<void()> const& actionIfNearEndOfPage = {}) const
    {
        if (actionIfNearEndOfPage && ShouldFetchMore(index))
            actionIfNearEndOfPage();
        return index >= 0 && index < FetchedCount() ? _data[std::size_t(index)] : T();
    }

private:
    void Insert(std::ptrdiff_t index, T item)
    {
        _data.insert(_data.begin() + index, std::move(item));
        TriggerDataUpdated(1);
    }

    void Append(std::vector<T> const& items)
    {
        for (auto const& item : items) {
            if constexpr (requires { item.get(); }) {
                if (!item) // A spoilt answer.
                    continue;
            }
            auto const isSame = [this, &item](T const& other) { return _isEqual(other, item); };
            if (!_isEqual || std::none_of(_data.begin(), _data.end(), isSame))
                _data.push_back(item);
        }
    }

    std::string _endpoint;
    int _pageSize;
    int _apiVersion;
    RequestWrapper::Pairs _queryParams;
    Equality _isEqual;
    std::string _nextCursor;
    std::vector<T> _data;
    bool _hasNext;
    bool _isFetching = false;
    ErrorPtr _error;
    int _totalCount = 0;
};

}
