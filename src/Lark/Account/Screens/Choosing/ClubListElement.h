#pragma once

#include <functional>

#include "Lark/Courses/Model/ClubObject.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Account {

// A row of a list of golf clubs.
class ClubListElement : public Stage::Component {
public:
    using SelectHandler = std::function<void(Courses::ClubObjectPtr const&)>;

    void SetData(Courses::ClubObjectPtr club, SelectHandler selectClub, bool selected);
    void OnClick();

    static MemberTable const& Members();

private:
    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _countryName;
    Handle<Stage::Node> _checkmark; // The nodes that mark the row as selected.

    Courses::ClubObjectPtr _club;
    SelectHandler _selectClub;
};

}
