#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Account {

// The drawn course with a white sheet over it, behind the pages of the sign-in. From page to page the sheet's upper edge
// moves and the picture follows, so that the flag stays in sight; above a high sheet there is only sky.
class SignInBackdrop : public Stage::Component {
public:
    // Counted from the upper edge of the screen; below 0 from the lower one.
    void MoveSheet(float top, bool skipAnimation = false);
    void HideSheet(bool skipAnimation = false);

    static constexpr float MovingTime = 0.24f;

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

    float _top = 0;
    bool _isSheetHidden = true;
    Place _shown;
    Stage::TweenSlot _movement;
};

}
