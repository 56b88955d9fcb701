#pragma once

#include "Stage/Color.h"
#include "Stage/Drawing/Mesh.h"
#include "Stage/Geometry.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Lark {

class EnumNames; // Core/EnumNames.h

}

namespace Lark::Stage {

enum class TextAlign { Left, Center, Right, Justified };
EnumNames const& NamesOf(TextAlign);
enum class TextVerticalAlign { Top, Middle, Bottom };
EnumNames const& NamesOf(TextVerticalAlign);
enum class TextOverflow {
    Overflow, // Runs over the edges of its box.
    Ellipsis, // What doesn't fit is cut and ends in "…".
    Truncate, // What doesn't fit is cut.
};
EnumNames const& NamesOf(TextOverflow);

struct TextStyle {
    std::string Font = "Inter";
    float Size = 44;            // In canvas units, like every length here.
    int Weight = 500;
    bool IsItalic = false;
    bool IsUnderlined = false;
    float LineHeight = 0;       // Distance between baselines; 0 takes the font's own.
    float CharacterSpacing = 0;
    float ParagraphSpacing = 0;
    Color Color;
    TextAlign Align = TextAlign::Left;
    TextVerticalAlign VerticalAlign = TextVerticalAlign::Top;
    TextOverflow Overflow = TextOverflow::Overflow;
    bool Wraps = true;
    int MaxLines = 0;           // 0 = no limit.
    bool IsRich = true; // Whether tags are interpreted or shown literally.
    bool IsRightToLeft = false;
    bool AutoSize = false;      // The largest size from MinSize to MaxSize whose text fits its box.
    float MinSize = 18;
    float MaxSize = 72;

    friend bool operator==(TextStyle const&, TextStyle const&) = default;
};

// A text that is shaped, broken into lines and measured. The work is done lazily on the first query after a change, so
// results are always up to date.
//
// Points and boxes are in the space of the text's box: the origin is its LOWER LEFT corner and y grows upwards.
// Positions in the text are byte offsets into the plain text (the tags taken out), always at a character's edge.
class TextLayout {
public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    void SetText(std::string_view text);
    void SetStyle(TextStyle const& style);
    std::string const& Text() const;
    TextStyle const& Style() const;
    std::string const& PlainText() const;

    // The preferred size: with one line for each paragraph, or wrapped at the given width.
    Vec2 PreferredSize() const;
    Vec2 PreferredSize(float width) const;

    // Sets the box that the text is laid out in. The queries below refer to it.
    void SetBox(Vec2 size);
    int LineCount() const;
    bool IsTruncated() const;     // Something didn't fit and was cut, or runs over.
    float RenderedSize() const;   // Font size in use, after auto-size.
    Rect TextBounds() const;      // Where the lines are.

    // Links: <link="id">. Empty where there is none.
    std::string LinkAt(Vec2 point) const;
    std::vector<Rect> LinkBounds(std::string_view id) const;

    // Editing.
    int PositionAt(Vec2 point) const;                // Nearest place for the caret.
    Rect CaretAt(int position) const;                // Its width is 0.
    std::vector<Rect> SelectionBounds(int from, int to) const;
    int PreviousPosition(int position) const;        // One user-perceived character back.
    int NextPosition(int position) const;
    int LineStart(int position) const;
    int LineEnd(int position) const;

    // Adds the glyphs, moved by the offset. They are drawn for this many pixels per unit, so that they stay sharp;
    // coloured glyphs (emoji) keep their colours and take the alpha.
    void AddTo(Mesh& mesh, Vec2 offset, float pixelsPerUnit) const;

private:
    struct Content;
    std::unique_ptr<Content> _content;
};

// For code that splits or counts texts.
namespace RichText {

// The text without its tags.
std::string Plain(std::string_view text);
// Escapes tags, so that the text is shown literally.
std::string Escape(std::string_view text);

}

}
