/*
 * Fills one row of a form, in which the text, the picture and the input field are each optional.
 * The setup methods skip the parts a row lacks, so the same calls work for differently built rows.
 * Disabling the row empties its parts, so that its next use does not start with old content.
 */
#include "Lark/Achievements/Screens/Challenges/Joining/ChallengeOptInElement.h"

#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengeOptInElement::SetupText(std::string_view localizationKey)
{
    if (_textField)
        _textField->SetTerm(localizationKey);
}

void ChallengeOptInElement::SetupImage(std::string const& textureUrl)
{
    // The size is known only once the texture is there, so the fitting is left to the callback.
    if (_image)
        _image->SetImage(
            textureUrl, /*isVideo=*/false, /*cacheKey=*/{}, /*useTextureSize=*/true, [this] { FitImage(); });
}

void ChallengeOptInElement::FitImage()
{
    // A texture up to this width is taken for a placeholder and cleared instead of laid out: a
    // width of 8 is cleared, while 9 is kept.
    constexpr float PlaceholderWidth = 8;
    auto const size = _image->Texture()->Size();
    if (size.X <= PlaceholderWidth)
        return _image->Clear();
    auto const room = _image->GetNode()->GetOrAddComponent<LayoutElement>();
    room->SetMinWidth(size.X);
    // The height gets a tenth extra: a texture of 200 by 100 reserves at least 200 by 110.
    room->SetMinHeight(size.Y * 1.1f);
}

InputField* ChallengeOptInElement::SetupInputField(bool isNumeric, std::string_view placeholderLocalizationKey)
{
    if (_placeholder)
        _placeholder->SetTerm(placeholderLocalizationKey);
    if (_inputField)
        _inputField->SetContent(isNumeric ? TextContent::Integer : TextContent::Standard);
    // Null if the row has no input field, so the caller has to check before using it.
    return _inputField.Get();
}

// A missing field and an empty one both give an empty string, so the result does not tell them
// apart.
std::string ChallengeOptInElement::GetInputText() const { return _inputField ? _inputField->Text() : ""; }

void ChallengeOptInElement::OnDisable()
{
    SetupText({});
    // The text is cleared without a notification, so that listeners do not take the reset for
    // typing.
    if (_inputField)
        _inputField->SetTextWithoutNotify("");
    if (_image)
        _image->Clear();
}

MemberTable const& ChallengeOptInElement::Members()
{
    static auto const table = MemberTable::Of<ChallengeOptInElement>({
        Field<&ChallengeOptInElement::_textField>().Optional(),
        Field<&ChallengeOptInElement::_inputField>().Optional(),
        Field<&ChallengeOptInElement::_placeholder>().Optional(),
        Field<&ChallengeOptInElement::_image>().Optional(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeOptInElement>("ChallengeOptInElement");

}
