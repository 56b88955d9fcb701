/*
 * Keeps a set of switches in step with the user's record and with each other. Read fills them from
 * the record, the handlers pass a change on to the switches that depend on it, and Save sends them
 * if they differ from _known, the state last read or saved. The code sets switches without
 * notifying, so that one change doesn't set off the other handlers. Setup has to come first: it
 * takes the first _known and starts listening for refreshes.
 */
#include "Lark/Statistics/Screens/StatisticsSettings.h"

#include "Lark/Base/Services.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Statistics/Screens/StatisticsInfoPopup.h"
#include "Lark/Statistics/Services/StatsCollection.h"
#include "Stage/Controls/Control.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Statistics {

using namespace Stage;

void StatisticsSettings::Setup()
{
    // Read leaves _known alone while there is no user. Taken here, it still equals the untouched
    // switches at the first refresh, and the record is read then.
    _known = Switches(); // The user's record may come later.
    Read();
    _refreshes = Services::Need<Shell::CurrentUser>().OnRefresh.Add([this](auto const&) {
        if (Switches() == _known) // What the golfer has switched and not saved yet stays.
            Read();
        StatsCollection::ApplyToCurrentGame();
    });
}

void StatisticsSettings::Read()
{
    auto const user = Services::Need<Shell::CurrentUser>().User();
    if (!user)
        return;
    _collect->SetIsOnWithoutNotify(user->CollectStats);
    _penalties->SetIsOnWithoutNotify(user->CollectPenaltyStats);
    _puttLength->SetIsOnWithoutNotify(user->CollectPuttLengthStats);
    _greenMiss->SetIsOnWithoutNotify(user->CollectGreenMissStats);
    _othersBasic->SetIsOnWithoutNotify(user->EnterBasicStatsForOthers);
    _othersAdvanced->SetIsOnWithoutNotify(user->EnterAdvancedStatsForOthers);
    // Called by hand, since the switches above were set silently. If nothing is collected, it also
    // turns the three details off, whatever the record says. _known is taken after that, so this
    // doesn't count as a change by the golfer.
    OnCollectChanged(user->CollectStats);
    _known = Switches();
}

Task<> StatisticsSettings::Save()
{
    auto const switches = Switches();
    if (switches == _known)
        co_return; // While none are collected, the details show as off, whatever they are.
    // Set before the wait, so that a second call in the meantime finds nothing new to save.
    _known = switches;
    co_await StatsCollection::Save(switches);
}

// The names match the fields that Read takes from the user. _advanced is left out, as it follows
// from the three details.
StatsCollection::Settings StatisticsSettings::Switches() const
{
    return {
        {"CollectStats", _collect->IsOn()},
        {"CollectPenaltyStats", _penalties->IsOn()},
        {"CollectPuttLengthStats", _puttLength->IsOn()},
        {"CollectGreenMissStats", _greenMiss->IsOn()},
        {"EnterBasicStatsForOthers", _othersBasic->IsOn()},
        {"EnterAdvancedStatsForOthers", _othersAdvanced->IsOn()},
    };
}

// Turning collection off takes the details with it. Turning it on leaves them as they are and only
// updates what is shown.
void StatisticsSettings::OnCollectChanged(bool isOn)
{
    if (!isOn)
        OnAdvancedChanged(/*isOn=*/false);
    else
        OnDetailChanged();
}

// Sets the three details together. They need collection, so turning them on turns that on as well;
// turning them off leaves it as it is.
void StatisticsSettings::OnAdvancedChanged(bool isOn)
{
    for (auto const& detail : {_penalties, _puttLength, _greenMiss})
        detail->SetIsOnWithoutNotify(isOn);
    if (isOn)
        _collect->SetIsOnWithoutNotify(true);
    OnDetailChanged();
}

// Works out the advanced switch from the details: one of the three is enough, so with only the
// putt length on it shows as on.
void StatisticsSettings::OnDetailChanged()
{
    bool const isAdvanced = _penalties->IsOn() || _puttLength->IsOn() || _greenMiss->IsOn();
    _advanced->SetIsOnWithoutNotify(isAdvanced);
    // With _offersDetails the options open as soon as statistics are collected, even if no detail
    // is on. Without it they open only while at least one is on.
    bool const showsDetails = _offersDetails ? _collect->IsOn() : isAdvanced;
    // At height 0 the node goes off, and the first step above 0 brings it back.
    auto const setHeight = [this](float height) {
        _advancedSubOptions->SetGiven(/*axis=*/1, height);
        _advancedSubOptions->GetNode()->SetActive(height > 0);
    };
    // Starts from the present height, not from an end, so a change halfway through turns the
    // movement round without a jump.
    _opening = Tweens::Value(
        _advancedSubOptions->PreferredHeight(), showsDetails ? _subOptionsSize : 0, _animationTime, setHeight)
                   ->SetOwner(this);
}

// Advanced statistics for others need the basic ones. Turning basic off takes advanced with it,
// and OnOthersAdvancedChanged turns basic on when advanced is chosen, so neither leaves advanced
// on alone.
void StatisticsSettings::OnOthersBasicChanged(bool isOn)
{
    if (!isOn)
        _othersAdvanced->SetIsOnWithoutNotify(false);
}

void StatisticsSettings::OnOthersAdvancedChanged(bool isOn)
{
    if (isOn)
        _othersBasic->SetIsOnWithoutNotify(true);
}

void StatisticsSettings::OnClick_BasicStatsInfo() { StatisticsInfoPopup::Open(StatsInfo::Basic); }

void StatisticsSettings::OnClick_AdvancedStatsInfo() { StatisticsInfoPopup::Open(StatsInfo::Advanced); }

void StatisticsSettings::OnClick_GroupStatsInfo() { StatisticsInfoPopup::Open(StatsInfo::Group); }

MemberTable const& StatisticsSettings::Members()
{
    static auto const table = MemberTable::Of<StatisticsSettings>({
        Field<&StatisticsSettings::_collect>(),
        Field<&StatisticsSettings::_advanced>(),
        Field<&StatisticsSettings::_penalties>(),
        Field<&StatisticsSettings::_puttLength>(),
        Field<&StatisticsSettings::_greenMiss>(),
        Field<&StatisticsSettings::_othersBasic>(),
        Field<&StatisticsSettings::_othersAdvanced>(),
        Field<&StatisticsSettings::_advancedSubOptions>(),
        Field<&StatisticsSettings::_offersDetails>(),
        Field<&StatisticsSettings::_subOptionsSize>(),
        Field<&StatisticsSettings::_animationTime>(),
        Handler<&StatisticsSettings::OnCollectChanged>(),
        Handler<&StatisticsSettings::OnAdvancedChanged>(),
        Handler<&StatisticsSettings::OnDetailChanged>(),
        Handler<&StatisticsSettings::OnOthersBasicChanged>(),
        Handler<&StatisticsSettings::OnOthersAdvancedChanged>(),
        Handler<&StatisticsSettings::OnClick_BasicStatsInfo>(),
        Handler<&StatisticsSettings::OnClick_AdvancedStatsInfo>(),
        Handler<&StatisticsSettings::OnClick_GroupStatsInfo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsSettings>("StatisticsSettings");

}
