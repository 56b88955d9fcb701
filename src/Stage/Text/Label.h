#pragma once

#include "Core/Event.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Text/TextLayout.h"

#include <string>
#include <string_view>

namespace Lark::Stage {

// Shows rich text. Its size, line count and truncation are up to date immediately after a change.
class Label : public Graphic, public LayoutSource {
public:
    static MemberTable const& Members();

    std::string const& Text() const { return _layout.Text(); }
    void SetText(std::string_view text);

    TextStyle const& Style() const { return _layout.Style(); }
    void SetStyle(TextStyle const& style); // The style's colour is ignored: use SetColor.
    // Changes one thing of the style: label->ChangeStyle([](TextStyle& style) { style.Size = 46; });
    template<typename Change>
    void ChangeStyle(Change change)
    {
        auto style = Style();
        change(style);
        SetStyle(style);
    }
    template<auto Field>
    auto StyleValue() const
    {
        return Style().*Field;
    }
    template<auto Field>
    void SetStyleValue(std::remove_cvref_t<decltype(TextStyle().*Field)> value)
    {
        ChangeStyle([&](TextStyle& style) { style.*Field = value; });
    }
    void SetFontSize(float size);

    // Shows the translation of a term and follows changes of the language. An empty term shows nothing. Setting a text
    // clears the term.
    std::string const& Term() const { return _term; }
    void SetTerm(std::string_view term);
    // An icon of the theme instead of a text, "golf_course" for example.
    void SetIcon(std::string_view name);
    void SetIconName(std::string name) { SetIcon(name); }

    Edges const& Margins() const { return _margins; }
    void SetMargins(Edges const& margins);

    float PreferredWidth() const; // In one line for each paragraph.
    float PreferredHeight() const; // At the current width.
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

    void ShowText(std::string_view text);

    mutable TextLayout _layout;
    std::string _term;
    Subscription _languageChange;
    Edges _margins;
};

}
