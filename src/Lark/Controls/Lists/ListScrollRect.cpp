/*
 * Shows a long list with few nodes: rows that leave the view go to a pool and are filled again for
 * items that come into it. Sizes are known only once a row has been built, so the content's length
 * is measured sizes plus an average for the rest, corrected as rows are seen. Rebuilding collects
 * fresh sizes from one starting row, scrolling adds rows at either end, and refitting places the
 * present rows again. While rows are being built a flag is set; requests that arrive then are
 * remembered and carried out later.
 */
#include "Lark/Controls/Lists/ListScrollRect.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Lark/Shell/DynamicAdInputController.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Input/Input.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::DynamicAdInputController;

namespace {

constexpr float Tolerance = 0.00001f;

// Set for as long as rows are being built.
class Guard {
public:
    // Keeps the former value because guards nest: UpdateListItems inside Rebuild puts back true,
    // and only Rebuild's own guard puts back false.
    explicit Guard(bool& flag) : _flag(flag), _before(std::exchange(flag, true)) {}
    ~Guard() { _flag = _before; }
    Guard(Guard const&) = delete;

private:
    bool& _flag;
    bool _before;
};

// Sits on the list's content. Another width makes texts break elsewhere, so that rows get other heights.
class ListScrollRectHelper : public Component {
public:
    void Setup(ListScrollRect& list)
    {
        // The list comes first, since GetSize reads its direction.
        _rect = list;
        _size = GetSize();
    }

protected:
    void OnRectChanged() override
    {
        // Only the size across the scroll direction counts. The list itself changes the other one
        // whenever it measures a row, and reacting to that would rebuild it over and over.
        if (!_rect || std::fabs(GetSize() - _size) < Tolerance)
            return;
        _size = GetSize();
        // Several changes before the next update lead to a single rebuild.
        _rect->LazyRebuild();
    }

private:
    float GetSize() const { return GetNode()->Size()[_rect->ScrollDir == ScrollDirection::Vertical ? 0 : 1]; }

    Handle<ListScrollRect> _rect;
    float _size = 0;
};

}

ListScrollRect::ListScrollRect()
{
    // The list's own direction is switched on with it.
    IsHorizontal = false;
    IsVertical = false;
}

// ---- Geometry

float ListScrollRect::LeadingPadding() const { return _isVertical ? Padding.Top : Padding.Left; }
float ListScrollRect::TrailingPadding() const { return _isVertical ? Padding.Bottom : Padding.Right; }

float ListScrollRect::StartOf(ItemInfo const& row) const
{
    // A row with a node is where the node is; the stored start serves only rows without one. In a
    // vertical list an anchored Y of -250 is a start of 250.
    if (!row.Obj)
        return row.Start;
    auto const position = row.Obj->AnchoredPosition();
    return _isVertical ? -position.Y : position.X;
}

void ListScrollRect::SetStart(ItemInfo& row, float start) const
{
    row.Start = start;
    if (!row.Obj)
        return;
    if (_isVertical)
        row.Obj->SetAnchoredY(-start);
    else
        row.Obj->SetAnchoredX(start);
}

float ListScrollRect::SizeOf(ItemInfo const& row) const { return row.Obj ? row.Obj->Size()[_isVertical ? 1 : 0] : 0; }

// At the beginning of the content; the other axis stays as the template has it.
void ListScrollRect::SetAnchors(Node* node) const
{
    int const axis = _isVertical ? 1 : 0;
    float const edge = _isVertical ? 1 : 0;
    auto min = node->AnchorMin();
    auto max = node->AnchorMax();
    auto pivot = node->Pivot();
    // Anchors and pivot lie on the top edge (1) of a vertical list or the left edge (0) of a
    // horizontal one. StartOf and SetStart count from there.
    min[axis] = max[axis] = pivot[axis] = edge;
    node->SetAnchors(min, max);
    node->SetPivot(pivot);
}

float ListScrollRect::ContentSize() const { return Content ? Content->Size()[_isVertical ? 1 : 0] : 0; }
void ListScrollRect::SetContentSize(float size) { Content->SetSizeAlong(_isVertical ? 1 : 0, size); }
// Without the covered part, so that the last row can be scrolled clear of it. The code that fills
// the view adds it again, since rows belong there too.
float ListScrollRect::ViewportSize() const { return ViewNode()->Size()[_isVertical ? 1 : 0] - CoveredHeight(); }

float ListScrollRect::ViewportPosition() const
{
    // How far the view has gone into the content: a Y of 300 in a vertical list, or an X of -300
    // in a horizontal one, gives 300.
    auto const position = Content ? Content->AnchoredPosition() : Vec2();
    return _isVertical ? position.Y : -position.X;
}

// Takes the content's position, which runs against the view's: with the view at 100, -300 moves it
// by 200 to 300.
void ListScrollRect::SetContentPosition(float position) { MoveView(-position - ViewportPosition()); }

void ListScrollRect::MoveView(float distance) { ShiftContent(_isVertical ? Vec2{0, distance} : Vec2{-distance, 0}); }

// Makes room before the rows in use, which stay where they are on the screen.
void ListScrollRect::ShiftContentBy(float distance)
{
    if (distance == 0)
        return;
    // With a distance of 40, a view at 300 goes to 340 and a row at 320 to 360, so the row is
    // still 20 below the view's start.
    MoveView(distance);
    for (auto const& row : Pool.InUse())
        SetStart(*row, StartOf(*row) + distance);
}

float ListScrollRect::GetItemPosition(int itemIndex) const
{
    ItemInfo const* first = nullptr;
    ItemInfo const* last = nullptr;
    for (auto const& row : Pool.InUse()) {
        if (row->Index == itemIndex)
            return StartOf(*row);
        if (!first || row->Index < first->Index)
            first = row.get();
        if (!last || row->Index > last->Index)
            last = row.get();
    }
    // Rows in use have an exact place; others are estimated from the nearest end of those. If row
    // 14 is the last in use and starts at 1400, with an average of 90 and a spacing of 10, row 20
    // is expected at 1400 + 6 * 100 = 2000.
    auto const step = _info.CurrentAvgSize() + Spacing;
    if (!first)
        return LeadingPadding() + step * float(itemIndex);
    if (itemIndex < first->Index)
        return StartOf(*first) - step * float(first->Index - itemIndex);
    return StartOf(*last) + step * float(itemIndex - last->Index);
}

// ---- Beginning

void ListScrollRect::OnStart()
{
    if (InitializeOnStart)
        Initialize();
}

void ListScrollRect::Initialize()
{
    // May be called again and again: it does nothing after success, and tries anew as long as the
    // content or the filler is missing.
    if (_isInitialized || !Content)
        return;
    _contentFiller = ContentFillerInterface ? ContentFillerInterface->GetComponent<IContentFiller>() : nullptr;
    if (!_contentFiller)
        return;
    _fillerOwner = dynamic_cast<Component*>(_contentFiller);
    // Set before FullRebuild, whose CanBuild would otherwise call Initialize again without end.
    _isInitialized = true;
    OnValueChanged.Add(this, [this](Vec2) { Scrolled(); });

    // Only the list places its rows.
    if (auto const group = Content->GetComponent<LayoutGroup>())
        group->SetEnabled(false);
    if (auto const fitter = Content->GetComponent<ContentSizeFitter>())
        fitter->SetEnabled(false);
    // SetAnchors and the first build below already depend on the direction.
    _isVertical = ScrollDir == ScrollDirection::Vertical;
    (_isVertical ? IsVertical : IsHorizontal) = true;
    SetAnchors(Content.Get());
    FullRebuild();
    if (!DisableAutoRefreshOnDimensionChanged)
        Content->GetOrAddComponent<ListScrollRectHelper>()->Setup(*this);
}

// Whether there is something to build rows from. A list that begins only now has built them already.
bool ListScrollRect::CanBuild()
{
    if (!_isInitialized) {
        Initialize();
        return false;
    }
    if (Filler())
        return true;
    Log::Error("ListScrollRect::Rebuild: ContentFiller is missing.");
    return false;
}

// ---- Rows

ListScrollRectItemInfo* ListScrollRect::GetListItem(int index)
{
    auto const filler = Filler();
    if (!filler || index >= filler->GetItemCount())
        return nullptr;
    // A row in use is returned as it is, without asking the filler. To get fresh data the rows
    // must go to the pool first, as Refresh and PrepareForRebuild do.
    if (auto const row = Pool.GetInUse(index))
        return row;
    auto const type = filler->GetItemType(index);
    auto& row = Pool.Get(type, index);
    // The filler gets the node the pooled row had, if any, and answers with the node to show,
    // which may be another.
    auto const node = filler->GetListItem(index, type, row.Obj.Get());
    if (!(row.Obj == node))
        row.Obj = node;
    if (!node) {
        Log::Error(fmt::format("ListScrollRect::GetListItem returned a null object for item at index {}", index));
        // The row stays in use with size 0, so its index is accounted for and building goes on
        // past it.
        return &row;
    }
    // Large enough: 25 fixed characters and two numbers of at most 11 make 47. The size that fmt
    // returns is that of the uncut text, so a longer format needs a larger buffer.
    char name[64];
    node->SetName({name, fmt::format_to_n(name, sizeof(name), "listItem: index{}  itemType{}", index, type).size});
    // In its place first, so that what it does when it is switched on finds its surroundings.
    node->SetParent(Content.Get());
    SetAnchors(node);
    node->SetActive(true);
    if (!Layout::IsRunning())
        Layout::Rebuild(node); // To be measured.
    return &row;
}

// Rows above the view push down what is in view when they turn out larger than estimated; the view goes along.
// Answers how far.
float ListScrollRect::Measure(ItemInfo const& row, bool isAboveView)
{
    // The cached size is -1 until the row has been measured. Hence even a row of size 0 differs
    // from it and is counted once.
    auto& cached = _cachedSizes[std::size_t(row.Index)];
    auto const size = SizeOf(row);
    if (std::fabs(cached - size) < Tolerance)
        return 0;
    // While a rebuild collects sizes, the rows that it hasn't seen count nothing, not even their spacing.
    auto const estimate = cached >= 0 ? cached : _info.UsedSavedSize ? _info.SavedAvgSize : -Spacing;
    // A row known as 100 that is now 120 grows by 20. One not seen, with a saved average of 90,
    // grows by 30. While a rebuild collects sizes with a spacing of 10, it is 120 - (-10) = 130,
    // the row and its gap.
    auto const growth = size - estimate;
    SetContentSize(ContentSize() + growth);
    // Sum and count cover measured rows only, so a known row adds just its difference and a new
    // one its whole size.
    _info.CurrentTotalSize += cached >= 0 ? size - cached : size;
    _info.CurrentCount += cached < 0;
    cached = size;
    if (!isAboveView)
        return 0;
    ShiftContentBy(growth);
    return growth;
}

// What adds up over thousands of rows is rounded; the last row's end is exact.
void ListScrollRect::AlignEnd(ItemInfo const& row)
{
    if (row.Index == _itemCount - 1)
        SetContentSize(StartOf(row) + SizeOf(row) + TrailingPadding());
}

bool ListScrollRect::AddRowAbove(Range const& range)
{
    auto const row = GetListItem(range.First - 1);
    if (!row)
        return false;
    // Measure has moved the rows in use by its growth, so the old edge moves too. With an edge at
    // 200, a spacing of 10, an estimate of 90 and a real size of 120, the edge becomes 230 and the
    // row starts at 100, where the estimate had put it.
    auto const edge = range.Start + Measure(*row, /*isAboveView=*/true);
    SetStart(*row, edge - Spacing - SizeOf(*row));
    // The first row must start right at the padding. If wrong estimates left it at 35 with a
    // padding of 20, everything moves by -15, and the view with it.
    if (row->Index == 0)
        ShiftContentBy(LeadingPadding() - StartOf(*row));
    return true;
}

bool ListScrollRect::AddRowBelow(Range const& range)
{
    auto const row = GetListItem(range.Last + 1);
    if (!row)
        return false;
    // Placed before it is measured, because AlignEnd needs both the start and the size.
    SetStart(*row, range.End + Spacing);
    Measure(*row, /*isAboveView=*/false);
    AlignEnd(*row);
    return true;
}

// Answers what the rows in use covered before.
ListScrollRect::Range ListScrollRect::ReturnRowsOutOfView()
{
    auto const viewStart = ViewportPosition();
    auto const viewEnd = viewStart + ViewportSize() + CoveredHeight();
    Range range;
    // Backwards, as returning a row takes it out of the list that is being walked.
    for (auto i = Pool.InUse().size(); i-- > 0;) {
        auto const& row = *Pool.InUse()[i];
        auto const start = StartOf(row);
        auto const end = start + SizeOf(row);
        if (range.IsEmpty()) {
            range = {row.Index, row.Index, start, end};
        } else {
            // Rows of size 0 can share an edge with their neighbour. The lower index then counts
            // as the first, and the higher one as the last.
            if (start < range.Start - Tolerance || (start < range.Start + Tolerance && row.Index < range.First))
                range.First = row.Index;
            if (end > range.End + Tolerance || (end > range.End - Tolerance && row.Index > range.Last))
                range.Last = row.Index;
            range.Start = std::min(range.Start, start);
            range.End = std::max(range.End, end);
        }
        // A view of nothing but padding still needs a row to go on from.
        bool const isBelow = start >= viewEnd && row.Index > 0;
        bool const isAbove = end <= viewStart && row.Index < _itemCount - 1;
        if (isBelow || isAbove)
            Pool.Return(row);
    }
    return range;
}

// Adds rows one by one at either end until the view is covered, and sets aside those that left it.
void ListScrollRect::UpdateListItems()
{
    // Without a visible area no row could cover the view.
    if (_disableRecycling || _itemCount == 0 || ViewportSize() <= 0)
        return;
    Guard const guard(_isBuilding);
    for (int added = 0;; ++added) {
        if (added > MaxItemUpdatesBeforeForcedShutdown) {
            Log::Error("ListScrollRect::UpdateListItems: Too many updates => PREVENT CRASH");
            // The limit ends a loop that would not settle, and OnUpdate goes on from here.
            _needsMoreRows = true; // In the next frame.
            return;
        }
        // The range includes rows that were returned just now. After a long jump, with no row left
        // in view, it still tells which row comes next and where.
        auto const range = ReturnRowsOutOfView();
        if (range.IsEmpty())
            return;
        auto const viewStart = ViewportPosition();
        auto const viewEnd = viewStart + ViewportSize() + CoveredHeight();
        // A gap no wider than the spacing counts as covered: with rows from 110, a spacing of 10
        // and the view at 100, nothing is added.
        if (range.First > 0 && viewStart < range.Start - Spacing) {
            if (!AddRowAbove(range))
                return;
        } else if (range.End + Spacing < viewEnd && range.Last < _itemCount - 1) {
            if (!AddRowBelow(range))
                return;
        } else if (range.End < viewStart && !IsDragging()) {
            // Thrown past the last row, because the estimate was too long.
            auto const end = std::max(0.f, ContentSize() - ViewportSize());
            if (viewStart < end + 0.01f)
                return;
            // With a content of 5000 and a view of 800 the last position is 4200; a view at 5100
            // moves back by 900. The next pass then adds rows above the range if they are needed.
            MoveView(end - viewStart);
        } else {
            return;
        }
    }
}

// ---- Building anew

void ListScrollRect::PrepareForRebuild()
{
    // Rows must leave use first, or GetListItem would return them with their old data.
    Pool.PoolInUse();
    _itemCount = Filler()->GetItemCount();
    _cachedSizes.assign(std::size_t(_itemCount), -1.f);
    _info = {};
    // Each measured row adds its size and one spacing, but there is one gap fewer than rows. With
    // paddings of 20 and 20, a spacing of 10 and three rows of 100, it is 30 + 3 * 110 = 360.
    SetContentSize(LeadingPadding() + TrailingPadding() - (_itemCount > 0 ? Spacing : 0));
    MoveView(-ViewportPosition());
}

// Rows not seen yet count with the average size of those that were.
void ListScrollRect::SpreadAverages()
{
    int first = _itemCount;
    int last = -1;
    for (auto const& row : Pool.InUse()) {
        first = std::min(first, row->Index);
        last = std::max(last, row->Index);
    }
    if (last < 0)
        return;
    // Rows measured during this rebuild and returned since are already in the content's size, so
    // they must not be estimated as well.
    while (first > 0 && _cachedSizes[std::size_t(first - 1)] >= 0)
        --first;
    while (last < _itemCount - 1 && _cachedSizes[std::size_t(last + 1)] >= 0)
        ++last;
    _info.SavedAvgSize = _info.CurrentAvgSize();
    _info.UsedSavedSize = true;
    auto const step = _info.SavedAvgSize + Spacing;
    // Of 100 rows, 10 to 14 were measured, with an average of 90 and a spacing of 10. The other 95
    // add 9500, and the 10 before them move the rows and the view by 1000.
    SetContentSize(ContentSize() + step * float(first + _itemCount - 1 - last));
    ShiftContentBy(step * float(first));
}

void ListScrollRect::Rebuild(int itemIndex, float contentOffset)
{
    if (!CanBuild() || _disableRecycling)
        return;
    // A filler may ask for a rebuild while it fills a row. Starting over here would pull away the
    // rows the outer build is using, so OnUpdate does it later.
    if (_isBuilding) {
        _markForRebuild = true;
        return;
    }
    {
        Guard const guard(_isBuilding);
        PrepareForRebuild();
        if (_itemCount == 0)
            return;
        // The row to start from no longer exists, so the list goes on from its last one.
        if (itemIndex >= _itemCount) {
            itemIndex = _itemCount - 1;
            contentOffset = 0;
        }
        auto const row = GetListItem(itemIndex);
        if (!row)
            return;
        SetStart(*row, LeadingPadding());
        Measure(*row, /*isAboveView=*/false);
        // PrepareForRebuild has put the view at 0, so moving by the offset also sets its position.
        MoveView(contentOffset);
        UpdateListItems();
        SpreadAverages();
        // Fewer rows may leave the view behind the end.
        auto const end = std::max(0.f, ContentSize() - ViewportSize());
        // While a finger holds the list, the view may stay beyond the end.
        if (ViewportPosition() > end && !IsDragging()) {
            MoveView(end - ViewportPosition());
            UpdateListItems();
        }
    }
    // After the guard has gone, since Refit would otherwise only set the flag again.
    if (std::exchange(_needsRefit, false))
        Refit(/*forceRebuild=*/true);
}

void ListScrollRect::FullRebuild()
{
    if (CanBuild())
        Rebuild(0, 0);
}

void ListScrollRect::Rebuild()
{
    if (!CanBuild())
        return;
    ItemInfo const* first = nullptr;
    for (auto const& row : Pool.InUse()) {
        if (!first || row->Index < first->Index)
            first = row.get();
    }
    auto const countBefore = _itemCount;
    // Keeps the place by the first row in use. If row 10 starts at 1000, the view is at 1030 and
    // the padding is 20, the offset is 50: the row is built at 20, and the view is again 30 into
    // it.
    Rebuild(first ? first->Index : 0, ViewportPosition() - (first ? StartOf(*first) - LeadingPadding() : 0));
    // With another number of rows, the index being scrolled to may mean a different item.
    if (_itemCount != countBefore)
        _timedScroll = {};
}

void ListScrollRect::LazyRebuild()
{
    if (_isInitialized)
        _markForRebuild = true;
    else
        Initialize();
}

bool ListScrollRect::IsRowPressed() const
{
    // A press that can still become a click holds back the rebuild in OnUpdate, which might fill
    // the row under the finger with another item before the tap arrives.
    return std::ranges::any_of(GetScene().GetInput().HeldPointers(), [this](auto const pointer) {
        return pointer->IsEligibleForClick && pointer->PressHit && pointer->PressHit->IsChildOf(Content.Get());
    });
}

void ListScrollRect::Refit(bool forceRebuild)
{
    if (!_isInitialized) {
        Initialize();
        return;
    }
    // Rows that change their size while being filled end up here; Rebuild or Scrolled catches up
    // once building is over.
    if (_isBuilding) {
        _needsRefit = true;
        return;
    }
    if (_itemCount == 0)
        return;
    Guard const guard(_isBuilding);
    Pool.SortInUse();
    // The first row in view stays where it is, whatever those above it do.
    std::size_t anchor = 0;
    // With rows at 0, 110 and 220, a spacing of 10 and the view at 115, the row at 110 is the
    // anchor.
    while (anchor + 1 < Pool.InUse().size() && StartOf(*Pool.InUse()[anchor + 1]) - Spacing <= ViewportPosition())
        ++anchor;
    auto const anchorStart = Pool.InUse().empty() ? 0 : StartOf(*Pool.InUse()[anchor]);
    auto next = LeadingPadding();
    for (std::size_t i = 0; i < Pool.InUse().size(); ++i) {
        auto& row = *Pool.InUse()[i];
        if (forceRebuild && row.Obj)
            Layout::Rebuild(row.Obj.Get());
        // Space is reserved above for rows not in use, so the first one keeps its start. Row 0
        // goes to the padding instead.
        if (i == 0 && row.Index > 0)
            next = std::max(next, StartOf(row));
        SetStart(row, next);
        // Not treated as above the view even if it is, because the view is corrected once, after
        // the loop.
        Measure(row, /*isAboveView=*/false);
        AlignEnd(row);
        next += SizeOf(row) + Spacing;
    }
    // If the row above shrinks by 60, the anchor moves from 110 to 50 and the view from 115 to 55.
    if (anchor > 0 && anchor < Pool.InUse().size())
        MoveView(StartOf(*Pool.InUse()[anchor]) - anchorStart);
}

void ListScrollRect::Refresh()
{
    if (_disableRecycling)
        return;
    // Refilling in place needs the same number of rows, because the cached sizes go by index.
    // Anything else takes a rebuild.
    if (!_isInitialized || !Filler() || Filler()->GetItemCount() != _itemCount || Pool.InUse().empty()) {
        Rebuild();
        return;
    }
    if (_isBuilding) {
        _markForRebuild = true;
        return;
    }
    {
        Guard const guard(_isBuilding);
        Pool.SortInUse();
        // Index and start are read before the rows go to the pool, so the first one can be put
        // back in the same place.
        auto const index = Pool.InUse().front()->Index;
        auto const start = StartOf(*Pool.InUse().front());
        Pool.PoolInUse();
        auto const row = GetListItem(index);
        if (!row)
            return;
        SetStart(*row, start);
        Measure(*row, /*isAboveView=*/false);
        UpdateListItems();
    }
    Refit(/*forceRebuild=*/true);
}

void ListScrollRect::InitializeNonRecyclable()
{
    // Set before Initialize, so that its FullRebuild builds nothing and the rows are made once,
    // below.
    _disableRecycling = true;
    Initialize();
    if (!Filler())
        return;
    {
        Guard const guard(_isBuilding);
        PrepareForRebuild();
        // The order of building doesn't matter: Refit sorts the rows, places them and measures
        // them into the content's size.
        for (int i = _itemCount - 1; i >= 0 && GetListItem(i); --i) {}
    }
    Refit(/*forceRebuild=*/true);
}

// ---- Movement

void ListScrollRect::Scrolled()
{
    // Movements made while building, or by HandleScroll, are left out, as that code adds the rows
    // itself.
    if (_isBuilding || !Content || !Filler() || _timedScroll.ToIndex >= 0)
        return;
    if (Pool.InUse().empty() && _itemCount > 0 && !_disableRecycling) {
        Log::Warning(
            "Something bad happened and now there are no visible items in the list. Since we have no idea what "
            "items need to be generate we are going to rebuild the list from the beginning.");
        ResetToStart();
        return;
    }
    UpdateListItems();
    if (std::exchange(_needsRefit, false))
        Refit(/*forceRebuild=*/true);
}

void ListScrollRect::OnUpdate()
{
    if (!_isInitialized)
        return;
    if (_markForRebuild && !IsRowPressed()) {
        // Cleared first, so that a request made during the rebuild lasts until the next update.
        _markForRebuild = false;
        Rebuild();
    }
    if (std::exchange(_needsMoreRows, false))
        UpdateListItems();
    HandleScroll();
}

void ListScrollRect::ScrollToListItem(int itemIndex, float offset, float scrollDelta)
{
    // The number of rows is unknown before this, and the index would be refused.
    Initialize();
    if (itemIndex < 0 || itemIndex >= _itemCount)
        return;
    StopMovement();
    // The time is given in milliseconds: 250 becomes 0.25 seconds. With 0 the list jumps at the
    // next update.
    _timedScroll = {itemIndex, GetScene().RealTime(), scrollDelta / 1000, offset};
}

// Covers a growing share of the way that is left, which is estimated anew as rows are measured.
void ListScrollRect::HandleScroll()
{
    if (_timedScroll.ToIndex < 0)
        return;
    auto const way = GetItemPosition(_timedScroll.ToIndex) + _timedScroll.Offset - ViewportPosition();
    if (std::fabs(way) <= 0.5f) {
        _timedScroll = {};
        return;
    }
    auto const time = float(GetScene().RealTime() - _timedScroll.Start);
    // With 1000 to go and 0.25 seconds in all, the share at 0.05 seconds is 0.2, a move of 200. At
    // 0.1 seconds it is 0.4 of the 800 left, or 320. When the time is up, the share is 1.
    MoveView(way * (_timedScroll.Duration > 0 ? std::clamp(time / _timedScroll.Duration, 0.f, 1.f) : 1));
    UpdateListItems();
    auto const allowed = std::clamp(ViewportPosition(), 0.f, std::max(0.f, ContentSize() - ViewportSize()));
    // A row near the end can't reach the view's start. The scroll stops at the limit, or it would
    // try again at each update.
    if (allowed != ViewportPosition()) {
        MoveView(allowed - ViewportPosition());
        _timedScroll = {};
        UpdateListItems();
    }
}

void ListScrollRect::OnBeginDrag(PointerEvent& event)
{
    if (DisableScroll)
        return;
    // Left running, it would give the advertisements their input back in the middle of this drag.
    StopRoutine(_endOfDrag); // Of the drag before.
    DynamicAdInputController::RegisterDisabler(this);
    _isDragged = true;
    _draggingByTouch = event.Id != PointerEvent::Mouse;
    ScrollRectEx::OnBeginDrag(event);
}

void ListScrollRect::OnDrag(PointerEvent& event)
{
    Initialize();
    if (DisableScroll || !_isDragged)
        return;
    // The finger takes over from a scroll that is under way; the wheel does the same in OnScroll.
    _timedScroll = {};
    ScrollRectEx::OnDrag(event);
}

// A drag that has begun ends, also when scrolling was forbidden meanwhile.
void ListScrollRect::OnEndDrag(PointerEvent& event)
{
    // DisableScroll isn't asked here, or what OnBeginDrag registered would stay in force after the
    // finger has left.
    if (!std::exchange(_isDragged, false))
        return;
    ScrollRectEx::OnEndDrag(event);
    // The finger's last touch may still reach an advertisement.
    _endOfDrag =
        ComponentExtensions::RunActionAfter(this, TimeSpan::FromMilliseconds(100), [this] { GiveAdsTheirInputBack(); });
}

void ListScrollRect::OnScroll(PointerEvent& event)
{
    if (DisableScroll)
        return;
    _timedScroll = {};
    ScrollRectEx::OnScroll(event);
}

void ListScrollRect::GiveAdsTheirInputBack() { DynamicAdInputController::UnregisterDisabler(this); }

// A finger throws the list as fast as it moved last; the mouse's jumps are smoothed.
float ListScrollRect::SpeedShare(float seconds) const
{
    return _draggingByTouch ? 1 : ScrollRectEx::SpeedShare(seconds);
}

void ListScrollRect::OnDisable()
{
    ScrollRectEx::OnDisable();
    // An OnEndDrag that arrives after this is ignored.
    _isDragged = false;
    // A list that is to keep all its rows needs InitializeNonRecyclable again after it was
    // switched off.
    _disableRecycling = false;
    GiveAdsTheirInputBack(); // Nobody else would: what waits for that ends now.
}

// ---- Template

EnumNames const& NamesOf(ScrollDirection)
{
    static EnumNames const names{{"Vertical", ScrollDirection::Vertical}, {"Horizontal", ScrollDirection::Horizontal}};
    return names;
}

MemberTable const& ListScrollRect::Members()
{
    static auto const table = MemberTable::Of<ListScrollRect, ScrollRectEx>({
        Field<&ListScrollRect::InitializeOnStart>("initializeOnStart"),
        Field<&ListScrollRect::ContentFillerInterface>("contentFillerInterface").Optional(),
        Field<&ListScrollRect::ScrollDir>("scrollDir"),
        Field<&ListScrollRect::Padding>("padding"),
        Field<&ListScrollRect::Spacing>("spacing"),
        Field<&ListScrollRect::DisableAutoRefreshOnDimensionChanged>("_disableAutoRefreshOnDimensionChanged"),
        Field<&ListScrollRect::DisableScroll>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ListScrollRect>("ListScrollRect");

}
