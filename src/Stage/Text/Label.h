#pragma once

#include "Stage/Drawing/Graphic.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Text/TextLayout.h"

#include <string>
#include <string_view>

namespace Lark::Stage {

// Shows a text with tags. Sizes, line count and truncation are right in the statement after a change.
class Label : public Graphic, public LayoutSource {
public:
    std::string const& Text() const { return _layout.Text(); }
    void SetText(std::string_view text);

    TextStyle const& Style() const { return _layout.Style(); }
    void SetStyle(TextStyle const& style); // Its colour doesn't count: SetColor sets that.
    // Changes one thing of the style: label->ChangeStyle([](TextStyle& style) { style.Size = 46; });
    template<typename Change>
    void ChangeStyle(Change change)
    {
        auto style = Style();
        change(style);
        SetStyle(style);
    }
    void SetFontSize(float size);

    Edges const& Margins() const { return _margins; }
    void SetMargins(Edges const& margins);

    float PreferredWidth() const;  // In one line for each paragraph.
    float PreferredHeight() const; // At the present width.
    Vec2 PreferredSize(float width) const;
    int LineCount() const { return GetLayout().LineCount(); }
    bool IsTruncated() const { return GetLayout().IsTruncated(); }

    // The id of the link at a point of the screen; empty where there is none.
    std::string LinkAt(Vec2 worldPoint) const;

    // For carets and selections: the text in its present box, and where that box's lower left corner is in the node.
    TextLayout const& GetLayout() const;
    Vec2 LayoutOrigin() const;

    LayoutSize Sizes(int axis) const override;
    bool SnapsToPixels() const override { return true; }

protected:
    void BuildMesh(Mesh& mesh, float pixelsPerUnit) override;

private:
    Vec2 WantedSize() const; // What a layout would ask for; nothing outside of one.

    mutable TextLayout _layout;
    Edges _margins;
};

}
