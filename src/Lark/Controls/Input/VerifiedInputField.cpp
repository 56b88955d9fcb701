/*
 * Recolours an image at each update by the text of the field on its own node, which has to be long
 * enough and, where a second field is set, equal to that one's text. The answer is worked out
 * afresh each time, so neither field has to report a change.
 */
#include "Lark/Controls/Input/VerifiedInputField.h"

#include "Core/Text.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

using namespace Stage;

void VerifiedInputField::OnUpdate()
{
    if (auto const field = GetComponent<InputField>())
        GraphicExtensions::SetColor(TargetImage.Get(), IsValid(*field) ? ValidColor : InvalidColor);
}

bool VerifiedInputField::IsValid(InputField const& field) const
{
    // An empty text passes whatever MinInputLength says, so this doesn't make a field required.
    if (field.IsSelected() || field.Text().empty())
        return true;
    if (Text::Length(field.Text()) < MinInputLength)
        return false;
    return !OtherInputField || field.Text() == OtherInputField->Text();
}

MemberTable const& VerifiedInputField::Members()
{
    static auto const table = MemberTable::Of<VerifiedInputField>({
        Field<&VerifiedInputField::OtherInputField>().Optional(),
        Field<&VerifiedInputField::TargetImage>().Optional(),
        Field<&VerifiedInputField::ValidColor>(),
        Field<&VerifiedInputField::InvalidColor>(),
        Field<&VerifiedInputField::MinInputLength>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<VerifiedInputField>("VerifiedInputField");

}
