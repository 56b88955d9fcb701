#pragma once

#include <string_view>

#include "Stage/Component.h"

namespace Lark::Stage {

class Image;

}

namespace Lark::Controls {

// Shows the flag of a country, out of resources/pictures/flags. See resources/Controls/Flag.xml.
class CountryFlagImage : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view countryCode); // "SE". Anything else shows nothing.

private:
    Handle<Stage::Image> _image; // Defaults to the one on the node.
};

}
