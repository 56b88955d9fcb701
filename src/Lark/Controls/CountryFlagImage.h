#pragma once

#include <string>
#include <string_view>

#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// Shows the flag of a country on a label: the emoji font has them all.
class CountryFlagImage : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view countryCode); // "SE". Anything else shows nothing.

    static std::string FlagOf(std::string_view countryCode);

private:
    Handle<Stage::Label> _image; // The one on the node unless it is set.
};

}
