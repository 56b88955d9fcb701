#pragma once

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Home {

// Makes the button on its node the play button: to the user's open rounds if there are any, else to the play menu.
class PlayGolfButton : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> OnClick_PlayGolf();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnClick();

    Stage::LatestLoad _load{this};
};

}
