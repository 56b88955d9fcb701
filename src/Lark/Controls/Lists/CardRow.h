#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class Box;

}

namespace Lark::Controls {

// A row that makes one white card with those above and below it. ItemList tells the first and the last of them, which get
// the corners. A node "Line" parts a row from the one above, a "Divider" from the one below.
class CardRow : public Stage::Component {
public:
    static MemberTable const& Members();

    void Shape(bool isFirst, bool isLast);

private:
    Handle<Stage::Box> _plate; // That of the row itself, if there is none.
};

}
