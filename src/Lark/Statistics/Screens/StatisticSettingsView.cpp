/*
 * Puts the StatisticsSettings component on a page of its own: opening fills the switches, the back
 * button saves them and then leaves, and closing stops the component. The back key clicks the same
 * button, so it takes the same way out.
 */
#include "Core/ViewInterfaces.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Statistics/Screens/StatisticsSettings.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Statistics {

using namespace Stage;

// The page on which the user chooses which statistics to collect. Leaving it saves them.
class StatisticSettingsView final : public Shell::ViewBase, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { _backButton->Click(); }

private:
    void OnOpen(Shell::ViewContext const&, bool) override { _settings->Setup(); }
    // Saves nothing: that has been done in OnClick_Previous before the router is called.
    void OnClose(bool) override { _settings->Stop(); }

    Task<> OnClick_Previous()
    {
        // The page stays until the save is done. If no switch has changed, Save returns without
        // sending anything.
        co_await _saving.Only(_settings->Save());
        Shell::Router::PreviousOrDefault();
    }

    Handle<StatisticsSettings> _settings;
    Handle<Button> _backButton;
    LatestLoad _saving{this};
};

MemberTable const& StatisticSettingsView::Members()
{
    static auto const table = MemberTable::Of<StatisticSettingsView, ViewBase>({
        Field<&StatisticSettingsView::_settings>(),
        Field<&StatisticSettingsView::_backButton>(),
        Handler<&StatisticSettingsView::OnClick_Previous>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticSettingsView>("StatisticSettingsView");

}
