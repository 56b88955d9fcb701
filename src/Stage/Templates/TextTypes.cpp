// What templates can set on texts, and the names of eases.

#include "Core/EnumNames.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

// The unnamed parameter is there for its type alone: the enum picks the overload, the value is
// never read, and so each value of the enum gives the same table.
EnumNames const& NamesOf(TextAlign)
{
    // Built on the first call, so code that runs while other globals are being initialised can
    // already use it. The reference that is returned stays valid until the program exits.
    static EnumNames const names{{"Left", TextAlign::Left}, {"Center", TextAlign::Center}, {"Right", TextAlign::Right},
        {"Justified", TextAlign::Justified}};
    return names;
}

EnumNames const& NamesOf(TextVerticalAlign)
{
    static EnumNames const names{
        {"Top", TextVerticalAlign::Top}, {"Middle", TextVerticalAlign::Middle}, {"Bottom", TextVerticalAlign::Bottom}};
    return names;
}

EnumNames const& NamesOf(TextOverflow)
{
    static EnumNames const names{{"Overflow", TextOverflow::Overflow}, {"Ellipsis", TextOverflow::Ellipsis},
        {"Truncate", TextOverflow::Truncate}};
    return names;
}

EnumNames const& NamesOf(LoopKind)
{
    static EnumNames const names{{"Restart", LoopKind::Restart}, {"Yoyo", LoopKind::Yoyo}};
    return names;
}

EnumNames const& NamesOf(Ease)
{
    // These strings are the names by which an ease is known in text, so changing one breaks texts
    // that use it. A new member of Ease needs its own entry here to have a name.
    static EnumNames const names{{"Default", Ease::Default}, {"Linear", Ease::Linear}, {"InSine", Ease::InSine},
        {"OutSine", Ease::OutSine}, {"InOutSine", Ease::InOutSine}, {"InQuad", Ease::InQuad},
        {"OutQuad", Ease::OutQuad}, {"InOutQuad", Ease::InOutQuad}, {"InCubic", Ease::InCubic},
        {"OutCubic", Ease::OutCubic}, {"InOutCubic", Ease::InOutCubic}, {"InQuart", Ease::InQuart},
        {"OutQuart", Ease::OutQuart}, {"InOutQuart", Ease::InOutQuart}, {"InQuint", Ease::InQuint},
        {"OutQuint", Ease::OutQuint}, {"InOutQuint", Ease::InOutQuint}, {"InExpo", Ease::InExpo},
        {"OutExpo", Ease::OutExpo}, {"InOutExpo", Ease::InOutExpo}, {"InCirc", Ease::InCirc},
        {"OutCirc", Ease::OutCirc}, {"InOutCirc", Ease::InOutCirc}, {"InBack", Ease::InBack},
        {"OutBack", Ease::OutBack}, {"InOutBack", Ease::InOutBack}, {"InElastic", Ease::InElastic},
        {"OutElastic", Ease::OutElastic}, {"InOutElastic", Ease::InOutElastic}, {"InBounce", Ease::InBounce},
        {"OutBounce", Ease::OutBounce}, {"InOutBounce", Ease::InOutBounce}};
    return names;
}

namespace {

// Turns a field of TextStyle into a member of Label. Value is a pointer to the field, such as
// &TextStyle::Size, and selects the instances of StyleValue and SetStyleValue that read and write
// just that field. The default name comes from the same pointer.
template<auto Value>
Member StyleField(std::string_view name = MemberName<Value>())
{
    return Property<&Label::StyleValue<Value>, &Label::SetStyleValue<Value>>(name);
}

}

MemberTable const& Label::Members()
{
    // Icon has nullptr in the place of its getter, so the table can set it but offers no way to
    // read it back. It is also the one entry here with its name written out.
    static auto const table = MemberTable::Of<Label, Graphic>({
        Property<&Label::Text, &Label::SetText>(),
        Property<&Label::Term, &Label::SetTerm>(),
        Property<nullptr, &Label::SetIconName>("Icon"),
        Property<&Label::Margins, &Label::SetMargins>(),
        StyleField<&TextStyle::Font>(),
        StyleField<&TextStyle::Size>(),
        StyleField<&TextStyle::Weight>(),
        StyleField<&TextStyle::IsItalic>(),
        StyleField<&TextStyle::IsUnderlined>(),
        StyleField<&TextStyle::LineHeight>(),
        StyleField<&TextStyle::CharacterSpacing>(),
        StyleField<&TextStyle::ParagraphSpacing>(),
        StyleField<&TextStyle::Align>(),
        StyleField<&TextStyle::VerticalAlign>(),
        StyleField<&TextStyle::Overflow>(),
        StyleField<&TextStyle::Wraps>(),
        StyleField<&TextStyle::MaxLines>(),
        StyleField<&TextStyle::IsRich>(),
        StyleField<&TextStyle::AutoSize>(),
        StyleField<&TextStyle::MinSize>(),
        StyleField<&TextStyle::MaxSize>(),
    });
    return table;
}

// The variable is there for the effect of its initialiser, which registers Label without a call
// from elsewhere.
static ComponentType const Registered = ComponentType::Add<Label>("Label");

}
