#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Statistics/Services/StatsCollection.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class LayoutElement;
class Toggle;

}

namespace Lark::Statistics {

// The switches for what is collected during a round, on the settings page and in the popup. See
// resources/UI/Statistics/SettingsSwitches.xml.
class StatisticsSettings final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(); // Shows the user's settings, and follows them until Stop.
    void Stop() { _refreshes.End(); }
    Task<> Save(); // It goes on when the switches are gone.

private:
    void OnDisable() override { Stop(); }
    void Read();
    StatsCollection::Settings Switches() const;

    void OnCollectChanged(bool isOn);
    void OnAdvancedChanged(bool isOn);
    void OnDetailChanged();
    void OnOthersBasicChanged(bool isOn);
    void OnOthersAdvancedChanged(bool isOn);
    void OnClick_BasicStatsInfo();
    void OnClick_AdvancedStatsInfo();
    void OnClick_GroupStatsInfo();

    Handle<Stage::Toggle> _collect;
    Handle<Stage::Toggle> _advanced; // Stands for the three details, and isn't stored.
    Handle<Stage::Toggle> _penalties;
    Handle<Stage::Toggle> _puttLength;
    Handle<Stage::Toggle> _greenMiss;
    Handle<Stage::Toggle> _othersBasic;
    Handle<Stage::Toggle> _othersAdvanced;
    Handle<Stage::LayoutElement> _advancedSubOptions;
    bool _offersDetails = false; // They show once statistics are collected, not only while one of them is on.
    float _subOptionsSize = 450;
    float _animationTime = 0.4f;

    StatsCollection::Settings _known; // As last read or saved.
    Subscription _refreshes;
    Stage::TweenSlot _opening;
};

}
