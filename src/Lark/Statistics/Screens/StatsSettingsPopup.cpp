#include "Lark/Statistics/Screens/StatsSettingsPopup.h"

#include <utility>

#include "Core/TaskUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Statistics/Screens/StatisticsSettings.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Statistics {

using namespace Stage;

void StatsSettingsPopup::Open(std::function<void()> onClose)
{
    auto const popup =
        Shell::AppCanvas::Instance()->OpenResourceToView<StatsSettingsPopup>("UI/Statistics/StatisticsSettingsPopup");
    popup->_onClose = std::move(onClose);
    TaskUtils::Forget(popup->FadeIn());
    popup->_statisticsSettings->Setup();
}

void StatsSettingsPopup::OnClick_Save()
{
    TaskUtils::Forget(_statisticsSettings->Save());
    OnClick_Close();
}

void StatsSettingsPopup::OnClick_Close()
{
    FadeOut([this] {
        auto const onClose = std::exchange(_onClose, {});
        PoolingSystem::Release(this);
        if (onClose)
            onClose();
    });
}

MemberTable const& StatsSettingsPopup::Members()
{
    static auto const table = MemberTable::Of<StatsSettingsPopup, FadeInPopup>({
        Field<&StatsSettingsPopup::_statisticsSettings>(),
        Handler<&StatsSettingsPopup::OnClick_Save>(),
        Handler<&StatsSettingsPopup::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsSettingsPopup>("StatsSettingsPopup");

}
