/*
 * Lets a node state its layout sizes by hand. Layout reads them through the LayoutSource
 * overrides, and the setters go through Set and SetFills, which mark the node when a value
 * changes. Minimum, preferred and flexible size are picked separately among a node's components,
 * so one that is negative here is left to the others.
 */
#pragma once

#include "Stage/Layout/Layout.h"

namespace Lark::Stage {

// Sets layout sizes explicitly. A negative value means not set.
class LayoutElement : public Component, public LayoutSource {
public:
    static MemberTable const& Members();

    bool IgnoresLayout() const override { return _ignoresLayout; }
    void SetIgnoreLayout(bool ignoresLayout);

    bool FillsAcross(int axis) const override { return _fills[axis]; }
    bool FillsWidth() const { return _fills[0]; } // Of a column.
    bool FillsHeight() const { return _fills[1]; } // Of a row.
    void SetFillsWidth(bool fills) { SetFills(0, fills); }
    void SetFillsHeight(bool fills) { SetFills(1, fills); }

    LayoutSize const& Given(int axis) const { return _sizes[axis]; }
    // With minimum and preferred size equal, a group has no range to shrink the node in, but a
    // flexible share can still enlarge it. A negative size unsets both.
    void SetGiven(int axis, float size) // Exactly this.
    {
        Set(_sizes[axis].Min, size);
        Set(_sizes[axis].Preferred, size);
    }
    float MinWidth() const { return _sizes[0].Min; }
    float MinHeight() const { return _sizes[1].Min; }
    float PreferredWidth() const { return _sizes[0].Preferred; }
    float PreferredHeight() const { return _sizes[1].Preferred; }
    float FlexibleWidth() const { return _sizes[0].Flexible; }
    float FlexibleHeight() const { return _sizes[1].Flexible; }
    void SetMinWidth(float size) { Set(_sizes[0].Min, size); }
    void SetMinHeight(float size) { Set(_sizes[1].Min, size); }
    void SetPreferredWidth(float size) { Set(_sizes[0].Preferred, size); }
    void SetPreferredHeight(float size) { Set(_sizes[1].Preferred, size); }
    void SetFlexibleWidth(float size) { Set(_sizes[0].Flexible, size); }
    void SetFlexibleHeight(float size) { Set(_sizes[1].Flexible, size); }

    int LayoutPriority() const override { return _priority; }
    void SetLayoutPriority(int priority);
    LayoutSize Sizes(int axis) const override { return _sizes[axis]; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    // Takes a reference to a field of _sizes, so that all sizes share the comparison and the mark.
    void Set(float& value, float size);
    void SetFills(int axis, bool fills);

    LayoutSize _sizes[2];
    // Above the default of LayoutSource: a preferred 50 here wins over an 80 from a component of
    // priority 0.
    int _priority = 1;
    bool _ignoresLayout = false;
    bool _fills[2] = {false, false};
};

}
