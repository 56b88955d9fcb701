// What templates can set on text fields.

#include "Core/EnumNames.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Stage {

// The parameter has no name because only its type counts: it picks the overload. The table is
// built at the first call and then lasts, so the reference may be kept.
EnumNames const& NamesOf(TextContent)
{
    static EnumNames const names{{"Standard", TextContent::Standard}, {"Email", TextContent::Email},
        {"Password", TextContent::Password}, {"Integer", TextContent::Integer}, {"Decimal", TextContent::Decimal},
        {"Name", TextContent::Name}};
    return names;
}

EnumNames const& NamesOf(TextLines)
{
    static EnumNames const names{
        {"Single", TextLines::Single}, {"Wrapped", TextLines::Wrapped}, {"Multiple", TextLines::Multiple}};
    return names;
}

MemberTable const& EditableText::Members()
{
    // Control is named as the base so that its own table counts here too. TextArea and Placeholder
    // may be missing, so code has to test them before use; TextLabel isn't marked so.
    static auto const table = MemberTable::Of<EditableText, Control>({
        Field<&EditableText::TextLabel>(),
        Field<&EditableText::TextArea>().Optional(),
        Field<&EditableText::Placeholder>().Optional(),
        Field<&EditableText::IsInForm>(),
        Field<&EditableText::CaretColor>(),
        Field<&EditableText::SelectionColor>(),
        Field<&EditableText::CaretWidth>(),
        Field<&EditableText::SelectsAllOnBegin>(),
        Field<&EditableText::ResizeMinHeight>(),
        Field<&EditableText::ResizeMaxHeight>(),
        Property<&EditableText::Text, &EditableText::SetTextWithoutNotify>(),
        Property<&EditableText::Content, &EditableText::SetContent>(),
        Property<&EditableText::Lines, &EditableText::SetLines>(),
        Property<&EditableText::LineLimit, &EditableText::SetLineLimit>(),
        Property<&EditableText::CharacterLimit, &EditableText::SetCharacterLimit>(),
        Property<&EditableText::AllowsEmoji, &EditableText::SetAllowsEmoji>(),
        Property<&EditableText::IsReadOnly, &EditableText::SetReadOnly>(),
        Field<&EditableText::OnValueChanged>(),
        Field<&EditableText::OnScrolled>(),
        Handler<&EditableText::Select>(),
    });
    return table;
}

MemberTable const& InputField::Members()
{
    // OnEndEdit stands here and again in the table of TextField, since EditableText lists no such
    // event.
    static auto const table = MemberTable::Of<InputField, EditableText>({
        Field<&InputField::OnBeginEdit>(),
        Field<&InputField::OnEndEdit>(),
        Field<&InputField::OnSelectionChanged>(),
    });
    return table;
}

MemberTable const& TextField::Members()
{
    static auto const table = MemberTable::Of<TextField, EditableText>({
        Field<&TextField::OnSelected>(),
        Field<&TextField::OnDeselected>(),
        Field<&TextField::OnEndEdit>(),
        Field<&TextField::OnSubmitted>(),
    });
    return table;
}

// Both names equal those of the classes, which ComponentType::Of needs to get from an object to
// its type. EditableText isn't registered, so no element can be called that; its table is reached
// through the two that name it as their base.
static ComponentType const Registered[] = {
    ComponentType::Add<InputField>("InputField"),
    ComponentType::Add<TextField>("TextField"),
};

}
