#pragma once

#include <vector>

#include "Lark/Controls/Lists/IContentFiller.h"
#include "Lark/Controls/Lists/ListScrollRectPool.h"
#include "Lark/Controls/Lists/ScrollRectEx.h"

namespace Lark::Controls {

enum class ScrollDirection { Vertical, Horizontal };
EnumNames const& NamesOf(ScrollDirection);

// A virtualised list: it only has rows for the visible items, and recycles them.
//
//     <Mask/>
//     <ListScrollRect Content="Rows" contentFillerInterface="root" spacing="12" padding="0 24"/>
//     <Node Name="Rows"/>
//
// Rows may have any size and may change it. Rows that haven't been shown yet are estimated at the average size; the
// visible content doesn't move when an estimate is corrected.
//
// Positions count from the beginning of the content: downwards, or to the right.
class ListScrollRect : public ScrollRectEx {
public:
    static MemberTable const& Members();

    ListScrollRect();

    bool InitializeOnStart = true;
    Handle<Stage::Node> ContentFillerInterface; // Has a component that is an IContentFiller.
    ScrollDirection ScrollDir = ScrollDirection::Vertical;
    Stage::Edges Padding; // Only that along the list is used.
    float Spacing = 0;
    bool DisableAutoRefreshOnDimensionChanged = false; // Else rows are built again when the list's width changes.
    bool DisableScroll = false; // Drags and the mouse wheel then do nothing at all.

    // Looks for the content filler and builds the first rows. Everything below does it when it is still to be done.
    void Initialize();
    bool Initialized() const { return _isInitialized; }

    // ---- After the data has changed

    void LazyRebuild(); // In the next frame, keeping the first visible row in place. Usually the right choice.
    void Rebuild(); // The same at once.
    void FullRebuild(); // From the beginning of the list.
    void ResetToStart() { Rebuild(0, 0); }
    // The row takes the place that the first one has in a list at rest; the view then moves on by the offset.
    void Rebuild(int itemIndex, float contentOffset);
    void Refresh(); // Fills the visible rows again.
    // After rows have changed their size; they are laid out first when that is still to come.
    void Refit(bool forceRebuild);
    // A finger is on a row, and may be about to tap it. Whoever shows new rows at once asks first, so that the tap
    // reaches what the golfer looked at. LazyRebuild waits by itself.
    bool IsRowPressed() const;

    // Builds all rows and keeps them, until the list is disabled. For lists of a few items.
    void InitializeNonRecyclable();

    // Moves the row, plus the offset, to the beginning of the view within this many milliseconds.
    void ScrollToListItem(int itemIndex, float offset, float scrollDelta);

    // ---- Where things are

    int ItemCount() const { return _itemCount; }
    float GetItemPosition(int itemIndex) const; // Estimated for rows that are not in use.
    float ViewportPosition() const; // How far the list is scrolled.
    float ViewportSize() const; // Without what the phone covers of it.
    float ContentSize() const;
    float ContentPosition() const { return -ViewportPosition(); }
    void SetContentPosition(float position);
    float SpaceAbove() const { return ViewportPosition(); }
    float SpaceBelow() const { return ContentSize() - ViewportPosition() - ViewportSize(); }

    ListScrollRectPool Pool;

    void OnBeginDrag(Stage::PointerEvent& event) override;
    void OnDrag(Stage::PointerEvent& event) override;
    void OnEndDrag(Stage::PointerEvent& event) override;
    void OnScroll(Stage::PointerEvent& event) override;

protected:
    using ScrollRectEx::SetContentPosition;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;
    float SpeedShare(float seconds) const override;

private:
    using ItemInfo = ListScrollRectItemInfo;

    static constexpr int MaxItemUpdatesBeforeForcedShutdown = 2500; // Prevents an endless loop when rows have no size.

    // The row sizes measured since the last rebuild, from which the others are estimated.
    struct SizeInfo {
        float CurrentTotalSize = 0;
        int CurrentCount = 0;
        float SavedAvgSize = 0;
        bool UsedSavedSize = false;

        float CurrentAvgSize() const { return CurrentCount > 0 ? CurrentTotalSize / float(CurrentCount) : 0; }
    };
    struct TimedScroll {
        int ToIndex = -1;
        double Start = 0;
        float Duration = 0;
        float Offset = 0;
    };
    // What the rows in use cover.
    struct Range {
        int First = 0;
        int Last = -1;
        float Start = 0;
        float End = 0;
        bool IsEmpty() const { return Last < First; }
    };

    IContentFiller* Filler() const { return _fillerOwner ? _contentFiller : nullptr; }
    bool CanBuild();
    float LeadingPadding() const;
    float TrailingPadding() const;
    float StartOf(ItemInfo const& row) const;
    float SizeOf(ItemInfo const& row) const;
    void SetStart(ItemInfo& row, float start) const;
    void SetAnchors(Stage::Node* node) const;
    void SetContentSize(float size);
    void MoveView(float distance);
    void ShiftContentBy(float distance);

    ItemInfo* GetListItem(int index);
    float Measure(ItemInfo const& row, bool isAboveView);
    void PrepareForRebuild();
    void SpreadAverages();
    Range ReturnRowsOutOfView();
    void UpdateListItems();
    bool AddRowAbove(Range const& range);
    bool AddRowBelow(Range const& range);
    void AlignEnd(ItemInfo const& row);
    void Scrolled();
    void HandleScroll();
    void GiveAdsTheirInputBack();

    IContentFiller* _contentFiller = nullptr;
    Handle<Component> _fillerOwner;
    bool _isInitialized = false;
    bool _isVertical = true;
    int _itemCount = 0;
    std::vector<float> _cachedSizes; // -1 = not measured.
    SizeInfo _info;
    TimedScroll _timedScroll;
    bool _disableRecycling = false;
    bool _markForRebuild = false;
    bool _isBuilding = false; // A refit or rebuild requested while rows are being filled is deferred.
    bool _needsRefit = false;
    bool _needsMoreRows = false;
    bool _isDragged = false;
    bool _draggingByTouch = false;
    Stage::RoutineHandle _endOfDrag;
};

}
