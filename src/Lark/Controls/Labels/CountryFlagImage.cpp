/*
 * Turns a country code into a picture name, "se" into "flags/SE", and shows it on the image that
 * was set or else on the one of its own node.
 */
#include "Lark/Controls/Labels/CountryFlagImage.h"

#include "Core/Text.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void CountryFlagImage::Setup(std::string_view countryCode)
{
    auto const image = _image ? _image.Get() : GetComponent<Image>();
    if (!image)
        return;
    image->SetPicture(countryCode.empty() ? "" : "flags/" + Text::ToUpper(countryCode));
    // Hides the whole node if no sprite was found. A later code that has one shows it again.
    image->GetNode()->SetActive(image->GetSprite() != nullptr);
}

MemberTable const& CountryFlagImage::Members()
{
    static auto const table = MemberTable::Of<CountryFlagImage>({Field<&CountryFlagImage::_image>().Optional()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<CountryFlagImage>("CountryFlagImage");

}
