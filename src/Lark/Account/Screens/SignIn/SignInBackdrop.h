#pragma once

#include <optional>

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Account {

// The drawn course with a white sheet over it, behind the pages of the sign-in. From page to page the sheet's upper edge
// moves and the picture follows, so that the flag stays in sight; above a high sheet there is only sky.
class SignInBackdrop : public Stage::Component {
public:
    // Counted from the upper edge of the screen; below 0 from the lower one. What lies on the sheet moves with it.
    void MoveSheet(float top, Stage::Node* content);

    static MemberTable const& Members();

protected:
    void OnRectChanged() override;

private:
    struct Place {
        float SheetTop = 0;
        float PictureTop = 0;
        float PictureHeight = 0;
    };
    Place GetPlace() const;
    void Show(Place const& place);

    Handle<Stage::Node> _picture;
    Handle<Stage::Node> _sheet;

    std::optional<float> _top; // Nullopt until there is a sheet.
    Handle<Stage::Node> _content;
    Place _shown;
    Stage::TweenSlot _movement;
};

}
