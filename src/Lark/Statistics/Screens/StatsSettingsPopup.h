#pragma once

#include <functional>

#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Overlays/FadeInPopup.h"

namespace Lark::Statistics {

class StatisticsSettings;

// Offers to collect statistics, at the beginning of a round.
class StatsSettingsPopup final : public Controls::FadeInPopup, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    static void Open(std::function<void()> onClose = {});

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Close(); }

private:
    void OnClick_Save();
    void OnClick_Close();

    Handle<StatisticsSettings> _statisticsSettings;
    std::function<void()> _onClose;
};

}
