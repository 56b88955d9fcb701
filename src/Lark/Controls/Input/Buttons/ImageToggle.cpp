/*
 * Flips a boolean on tap or submit and shows the matching picture or icon. Both inputs go through
 * InternalToggle, which updates the look by SetIsOn and then raises OnValueChanged; code that
 * calls SetIsOn gets the look without the event.
 */
#include "Lark/Controls/Input/Buttons/ImageToggle.h"

#include "Stage/Drawing/Image.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void ImageToggle::SetIsOn(bool value)
{
    isOn = value;
    UpdateSprite();
}

void ImageToggle::InternalToggle()
{
    // Only user input is blocked here; SetIsOn works on a disabled toggle as well.
    if (!IsInteractable())
        return;
    SetIsOn(!isOn);
    OnValueChanged(isOn);
}

void ImageToggle::UpdateSprite()
{
    auto const& name = isOn ? trueSprite : falseSprite;
    if (auto const image = GetComponent<Image>())
        image->SetPicture(name);
    else if (auto const icon = GetComponent<Label>())
        icon->SetIcon(name);
    auto const graphic = GetComponent<Graphic>();
    if (!graphic)
        return;
    // Remembered once, before the line below can make the graphic clear. Read later, while off,
    // the colour would be clear and the toggle would stay invisible when on.
    if (!_originalColor)
        _originalColor =
            GraphicExtensions::IsSame(EnabledImageColor, Color::Clear()) ? graphic->Color() : EnabledImageColor;
    if (ZeroAlphaOnFalse)
        graphic->SetColor(isOn ? *_originalColor : Color::Clear());
}

MemberTable const& ImageToggle::Members()
{
    static auto const table = MemberTable::Of<ImageToggle, Control>({
        Field<&ImageToggle::isOn>(),
        Field<&ImageToggle::ZeroAlphaOnFalse>(),
        Field<&ImageToggle::EnabledImageColor>(),
        Field<&ImageToggle::trueSprite>(),
        Field<&ImageToggle::falseSprite>(),
        Field<&ImageToggle::OnValueChanged>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ImageToggle>("ImageToggle");

}
