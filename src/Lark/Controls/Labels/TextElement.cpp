/*
 * Sets a label's text and, if asked to, the colours of the label and its background.
 */
#include "Lark/Controls/Labels/TextElement.h"

#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void TextElement::Setup(std::string_view text, std::optional<Color> backgroundColor, std::optional<Color> textColor)
{
    _text->SetText(text);
    // Without a colour the present one stays, also that of an earlier Setup.
    if (textColor)
        _text->SetColor(*textColor);
    if (backgroundColor && _background)
        _background->SetColor(*backgroundColor);
}

// Clears only the text. An element that is used again keeps its colours until Setup is given
// others.
void TextElement::Reset() { _text->SetText({}); }

MemberTable const& TextElement::Members()
{
    static auto const table = MemberTable::Of<TextElement>({
        Field<&TextElement::_text>(),
        Field<&TextElement::_background>().Optional(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<TextElement>("TextElement");

}
