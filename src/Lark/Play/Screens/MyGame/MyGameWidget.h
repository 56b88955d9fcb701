#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <cstdint>

namespace Lark::Play {

class MyGameWidgetPage;

// Compares a golfer's time, shots and holes of this month with those of the last: UI/Play/MyGame/Widget.
class MyGameWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    Task<> Setup(int64_t userId); // A failure leaves zeros.
    void Reset() override;

private:
    Handle<MyGameWidgetPage> _timePlayed;
    Handle<MyGameWidgetPage> _shotsTaken;
    Handle<MyGameWidgetPage> _holesPlayed;
    int64_t _lastUserId = 0;
    Stage::LatestLoad _load{this};
};

}
