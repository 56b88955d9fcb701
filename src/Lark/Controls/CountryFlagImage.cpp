/*
 * Turns a two-letter country code into the UTF-8 bytes of its flag emoji and puts them on a label.
 * Any other code gives an empty text, which clears the label.
 */
#include "Lark/Controls/CountryFlagImage.h"

#include "Core/Text.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

std::string CountryFlagImage::FlagOf(std::string_view countryCode)
{
    // Lets "se" work like "SE".
    auto const code = Text::ToUpper(countryCode);
    std::string flag;
    for (auto const letter : code) {
        if (code.size() != 2 || letter < 'A' || letter > 'Z')
            return {};
        flag += "\xF0\x9F\x87"; // A flag is its two letters in this range.
        // The last byte counts on from 0xA6 for A: "SE" ends in 0xB8 for S and 0xAA for E. Z gives
        // 0xBF, still a valid last byte.
        flag += char(0xA6 + letter - 'A');
    }
    return flag;
}

void CountryFlagImage::Setup(std::string_view countryCode)
{
    if (auto const label = _image ? _image.Get() : GetComponent<Label>())
        label->SetText(FlagOf(countryCode));
}

MemberTable const& CountryFlagImage::Members()
{
    static auto const table = MemberTable::Of<CountryFlagImage>({Field<&CountryFlagImage::_image>("_image")});
    return table;
}

static ComponentType const Registered = ComponentType::Add<CountryFlagImage>("CountryFlagImage");

}
