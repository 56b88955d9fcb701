#pragma once

#include "Core/Event.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Layout/Layout.h"

namespace Lark::Stage {

class Mask;

}

// How sheets share the height of their page. See resources/Controls/Sheet.xml.
namespace Lark::Controls {

// As high as its content, but never up to the upper edge of the page: then its SheetRows scroll.
class SheetSize : public Stage::Component, public Stage::LayoutController {
public:
    void SetLayoutHorizontal() override {}
    void SetLayoutVertical() override;

protected:
    void OnEnable() override { Stage::Layout::MarkForRebuild(GetNode()); }
};

// The part of a sheet that shrinks and scrolls when the sheet doesn't fit.
class SheetRows : public Stage::ScrollView, public Stage::LayoutSource, public Stage::LayoutController {
public:
    static MemberTable const& Members();

    Stage::LayoutSize Sizes(int axis) const override;
    void SetLayoutHorizontal() override {}
    void SetLayoutVertical() override;
    bool PlacesChildren() const override { return true; }

protected:
    void OnEnable() override;
    void OnAfterLayout() override;
    float CoveredHeight() const override { return 0; } // Its SheetFoot lies there.

private:
    Handle<Stage::Mask> _mask;
};

// Keeps the last row of a sheet above the lower edge and the safe area inset.
class SheetFoot : public Stage::Component, public Stage::LayoutSource {
public:
    static MemberTable const& Members();

    Stage::LayoutSize Sizes(int axis) const override;

protected:
    void OnEnable() override;
    void OnDisable() override { _safeAreaChange.End(); }

private:
    float _minHeight = 32;
    Subscription _safeAreaChange;
};

}
