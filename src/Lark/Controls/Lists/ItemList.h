#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Lists/IContentFiller.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Stage/ControlEvent.h"

namespace Lark::Api {

template<typename T>
class Pager;

}

namespace Lark::Controls {

class FailureNotice;
class ListScrollRect;
class PageState;
class TextElement;

// The list for screens to use (template Controls/List; docs/screens.md has an example). The screen says which rows there
// are. The list reuses rows while it scrolls, fetches pages, and shows the skeleton, the empty state or a failure when
// there are no rows. It begins with the skeleton. Changes show before the frame is drawn.
class ItemList final : public Stage::Component, public IContentFiller, public IRefreshable {
public:
    static MemberTable const& Members();

    // Drops all rows and shows the skeleton: the list is about to show something else.
    void ShowLoading();
    // These rows, or the empty state. The scroll position stays.
    void Show(RowList rows);
    // Rows that show already stay, below a notice.
    void ShowFailed(ErrorPtr error);

    // Follows the pager and fetches its pages as the golfer scrolls. `addRows(rows, items)` is called with all its items
    // whenever they change. Rows that show already stay until enough pages have come to keep the place in the list; a
    // former pager no longer counts.
    template<typename T, std::invocable<RowList&, std::vector<T> const&> AddRows>
    void ShowPages(std::shared_ptr<Api::Pager<T>> pager, AddRows addRows)
    {
        Follow(std::make_shared<PagerSource<T>>(*this, std::move(pager), std::move(addRows)));
    }
    // Fills the rows again, after `addRows` if there is a pager: the selection has changed, say, or the language.
    void UpdateRows();

    void ScrollToStart() { _scrollsToStart = _hasChanged = true; } // At once, without an animation.
    ListScrollRect& Scroll(); // With the latest rows in it, unless the golfer is typing into one.

    // The golfer has pulled the list down, or wants to try again after ShowFailed. The screen loads and shows it anew.
    Stage::ControlEvent<> OnReload;

protected:
    void OnLateUpdate() override;

private:
    enum class Status { Loading, Loaded, Failed };

    // A pager, whatever its items are.
    struct Source {
        virtual ~Source() = default;
        virtual RowList MakeRows() const = 0;
        virtual bool HasItems() const = 0;
        virtual bool HasNext() const = 0;
        virtual ErrorPtr Error() const = 0;
        virtual void FetchNext() = 0;
        virtual void TryAgain() = 0;
    };
    template<typename T>
    class PagerSource;

    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;
    int GetItemCount() override;
    int GetItemType(int index) override;
    void Refresh() override;

    void Follow(std::shared_ptr<Source> source);
    void OnPageLoaded();
    void OnPageFailed(ErrorPtr const& error);
    void SetStatus(Status status, ErrorPtr error = {});
    void Retry();
    bool IsTyping() const;
    void ApplyChanges();
    RowList::Entry StatusRow(ErrorPtr const& error);
    RowList::Entry const& EntryAt(int index) const;
    bool IsOnCard(int index);
    bool NeedsNextPage() const;

    Handle<ListScrollRect> _scroll;
    Handle<PageState> _state;
    Handle<TextElement> _headerTemplate;
    Handle<Stage::Node> _loadingTemplate;
    Handle<FailureNotice> _failureTemplate;

    Status _status = Status::Loading;
    ErrorPtr _error;
    std::shared_ptr<Source> _source;
    bool _showsSource = false; // False until its first page has come.
    std::optional<RowList> _nextRows;
    bool _hasChanged = false;
    bool _scrollsToStart = false;

    // What the scroll view has been told. Only ApplyChanges changes it, so a row that is being filled may call Show.
    RowList _rows;
    std::optional<RowList::Entry> _topRow; // Loading again has failed, or is being tried again.
    std::optional<RowList::Entry> _bottomRow; // The next page is on its way, or has failed.
    std::vector<Stage::Node const*> _templates; // A row's item type is the index of its template.
};

template<typename T>
class ItemList::PagerSource final : public Source {
public:
    using AddRows = std::function<void(RowList&, std::vector<T> const&)>;

    PagerSource(ItemList& list, std::shared_ptr<Api::Pager<T>> pager, AddRows addRows)
        : _pager(std::move(pager)),
          _addRows(std::move(addRows)),
          _updated(_pager->OnDataUpdated.Add([&list](auto const&) { list.OnPageLoaded(); })),
          _failed(_pager->OnError.Add([&list](ErrorPtr const& error) { list.OnPageFailed(error); }))
    {
    }

    RowList MakeRows() const override
    {
        RowList rows;
        _addRows(rows, _pager->Data());
        return rows;
    }
    bool HasItems() const override { return _pager->FetchedCount() > 0; }
    bool HasNext() const override { return _pager->HasNext(); }
    ErrorPtr Error() const override { return _pager->Error(); }
    void FetchNext() override
    {
        if (_pager->HasNext() && !_pager->IsFetching())
            TaskUtils::Forget(_pager->Next());
    }
    void TryAgain() override { TaskUtils::Forget(_pager->TryAgain()); }

private:
    std::shared_ptr<Api::Pager<T>> _pager;
    AddRows _addRows;
    Subscription _updated;
    Subscription _failed;
};

}
