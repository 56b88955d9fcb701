#include "Lark/Controls/Lists/ItemList.h"

#include <algorithm>

#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Lists/CardRow.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Stage/Drawing/Redraw.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/EditableText.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

constexpr float LeastStateHeight = 640; // In a lower list the empty state and a failure have to be scrolled.
constexpr int PrefetchRows = 8; // The next page is fetched when no more than these are left below the view.

}

// ---- What the screen says

void ItemList::ShowLoading()
{
    Show({});
    SetStatus(Status::Loading);
    ScrollToStart();
}

void ItemList::Show(RowList rows)
{
    _source = nullptr;
    _showsSource = false;
    _nextRows = std::move(rows);
    SetStatus(Status::Loaded);
}

void ItemList::ShowFailed(ErrorPtr error) { SetStatus(Status::Failed, std::move(error)); }

void ItemList::SetStatus(Status status, ErrorPtr error)
{
    _status = status;
    _error = std::move(error);
    _hasChanged = true;
}

ListScrollRect& ItemList::Scroll()
{
    if (!IsTyping())
        ApplyChanges();
    return *_scroll;
}

// ---- Pages

void ItemList::Follow(std::shared_ptr<Source> source)
{
    _source = source;
    _showsSource = false;
    SetStatus(Status::Loading);
    if (source->HasItems() || (!source->HasNext() && !source->Error())) {
        _showsSource = true;
        OnPageLoaded();
    } else if (source->Error()) {
        ShowFailed(source->Error());
    } else {
        source->FetchNext();
    }
}

// A golfer who has scrolled far keeps the place: the former rows stay until the new pages reach as far.
void ItemList::OnPageLoaded()
{
    _scroll->Pool.SortInUse();
    auto const& inUse = _scroll->Pool.InUse();
    int const lastInView = _scrollsToStart || inUse.empty() ? 0 : std::min(inUse.back()->Index, _rows.Count() - 1);
    if (auto const source = _source; !_showsSource && source->HasNext() && source->MakeRows().Count() <= lastInView)
        return source->FetchNext();
    _showsSource = true;
    SetStatus(Status::Loaded);
    UpdateRows();
}

void ItemList::OnPageFailed(ErrorPtr const& error)
{
    if (_showsSource)
        _hasChanged = true;
    else
        ShowFailed(error);
}

void ItemList::UpdateRows()
{
    _hasChanged = true;
    if (auto const source = _source; _showsSource)
        _nextRows = source->MakeRows();
}

bool ItemList::NeedsNextPage() const
{
    auto const isNearEnd = [this](auto const& row) { return row->Index + PrefetchRows >= _rows.Count(); };
    return _showsSource && (_rows.IsEmpty() || std::ranges::any_of(_scroll->Pool.InUse(), isNearEnd));
}

// ---- What the golfer does

void ItemList::Refresh()
{
    if (_status == Status::Failed)
        SetStatus(Status::Loading);
    OnReload();
}

// A page that has failed is fetched again, so that those before it and the scroll position stay.
void ItemList::Retry()
{
    auto const source = _source;
    if (!source || !source->Error())
        return Refresh();
    SetStatus(_showsSource ? Status::Loaded : Status::Loading);
    source->TryAgain();
}

// ---- Showing it

void ItemList::OnLateUpdate()
{
    if (IsHidden(*GetNode()))
        return;
    if (!_scroll->IsRowPressed() && !IsTyping())
        ApplyChanges();
    _state->GetNode()->SetHeight(std::max(_scroll->ViewportSize(), LeastStateHeight));
    if (auto const source = _source; !_hasChanged && NeedsNextPage())
        source->FetchNext();
}

// New rows would end what is being typed into one.
bool ItemList::IsTyping() const
{
    auto const* const field = GetScene().GetInput().Selected();
    return field && field->GetComponent<EditableText>() && field->IsChildOf(_scroll->Content.Get());
}

void ItemList::ApplyChanges()
{
    if (!std::exchange(_hasChanged, false))
        return;
    if (_nextRows)
        _rows = *std::exchange(_nextRows, std::nullopt);
    auto const pageError = _showsSource ? _source->Error() : nullptr;
    bool const hasNextPage = _showsSource && _source->HasNext();
    bool const isRetrying = _topRow && _status == Status::Loading;

    _topRow = _bottomRow = std::nullopt;
    if (!_rows.IsEmpty()) {
        _state->ShowContent();
        if (_error || isRetrying)
            _topRow = StatusRow(_error);
        if (pageError || hasNextPage)
            _bottomRow = StatusRow(pageError);
    } else if (_error || pageError) {
        _state->ShowFailed(_error ? _error : pageError);
    } else if (_status == Status::Loading || hasNextPage) {
        _state->ShowLoading();
    } else {
        _state->ShowEmpty();
    }

    if (std::exchange(_scrollsToStart, false)) {
        _scroll->StopMovement();
        _scroll->ResetToStart();
    } else {
        _scroll->Rebuild();
    }
}

RowList::Entry ItemList::StatusRow(ErrorPtr const& error)
{
    if (!error)
        return {_loadingTemplate, {}};
    return {_failureTemplate->GetNode(),
        [this, error](Node& node) { node.GetComponent<FailureNotice>()->Setup(error, [this] { Retry(); }); }};
}

RowList::Entry const& ItemList::EntryAt(int index) const
{
    if (_topRow && index-- == 0)
        return *_topRow;
    return index < _rows.Count() ? _rows._entries[std::size_t(index)] : *_bottomRow;
}

int ItemList::GetItemCount() { return _rows.Count() + _topRow.has_value() + _bottomRow.has_value(); }

int ItemList::GetItemType(int index)
{
    auto const& entry = EntryAt(index);
    Node const* const rowTemplate = entry.Template ? entry.Template.Get() : _headerTemplate->GetNode();
    auto const type = std::size_t(std::ranges::find(_templates, rowTemplate) - _templates.begin());
    if (type == _templates.size())
        _templates.push_back(rowTemplate);
    return int(type);
}

Node* ItemList::GetListItem(int index, int itemType, Node* obj)
{
    auto const row = obj ? obj : PoolingSystem::Get(_templates[std::size_t(itemType)]);
    if (auto const fill = EntryAt(index).Fill) // A copy: through Scroll() the row may replace its own entry.
        fill(*row);
    if (auto const card = row->GetComponent<CardRow>())
        card->Shape(!IsOnCard(index - 1), !IsOnCard(index + 1));
    return row;
}

bool ItemList::IsOnCard(int index)
{
    if (index < 0 || index >= GetItemCount())
        return false;
    auto const& entry = EntryAt(index);
    return entry.Template && entry.Template->GetComponent<CardRow>();
}

MemberTable const& ItemList::Members()
{
    static auto const table = MemberTable::Of<ItemList>({
        Field<&ItemList::_scroll>(),
        Field<&ItemList::_state>(),
        Field<&ItemList::_headerTemplate>(),
        Field<&ItemList::_loadingTemplate>(),
        Field<&ItemList::_failureTemplate>(),
        Field<&ItemList::OnReload>(),
        Handler<&ItemList::Retry>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ItemList>("ItemList");

}
