#pragma once

#include <functional>

#include "Lark/Courses/Model/CountryObject.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class CountryFlagImage;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Account {

// A row of a list of countries.
class CountryListElement : public Stage::Component {
public:
    using SelectHandler = std::function<void(Courses::CountryObject const&)>;

    void Setup(Courses::CountryObject country, SelectHandler onSelect, bool selected);
    void ShowLine(bool isShown); // To the country above.
    void OnClick_SelectCountry();

    static MemberTable const& Members();

private:
    Handle<Controls::CountryFlagImage> _flag;
    Handle<Stage::Label> _name;
    Handle<Stage::Node> _checkmark; // The nodes that mark the row as selected.
    Handle<Stage::Node> _line;

    Courses::CountryObject _country;
    SelectHandler _onSelect;
};

}
