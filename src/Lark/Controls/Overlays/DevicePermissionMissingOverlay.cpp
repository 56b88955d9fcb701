/*
 * Opens a pooled overlay that explains one missing permission, and lets the caller wait until it
 * is gone. Open starts the wait, Init fills in the picture and texts from the matching entry of
 * _configs, and the base class ends the wait when the overlay is disabled.
 */
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

Task<> DevicePermissionMissingOverlay::Open(Device::Permission type)
{
    auto const canvas = Shell::AppCanvas::Instance();
    auto const overlay = canvas ? canvas->OpenResourceToView<DevicePermissionMissingOverlay>(
                                      "PermissionMissingOverlay", /*ignoreStatusBarAndSafeArea=*/true)
                                : nullptr;
    if (!overlay)
        co_return;
    // Ask must come before Init: Init may release the overlay at once, and only a wait that has
    // already begun is ended by that.
    auto const answer = overlay->Ask();
    overlay->Init(type);
    (void)co_await answer;
}

void DevicePermissionMissingOverlay::Init(Device::Permission type)
{
    auto const config = std::ranges::find(_configs, type, &Config::Type);
    if (config == _configs.end()) {
        PoolingSystem::Release(this);
        return;
    }
    // Replaces instead of adding, since a reused overlay may still hold the picture of another
    // permission.
    PoolingExtensions::ReplaceChildren(_imageRoot.Get(), {config->PermissionImage});
    // The enum name is part of the key, so renaming a permission also means renaming its text
    // terms.
    auto const term = "DevicePermissionMissing_" + std::string(NamesOf(type).NameOf(int64_t(type)).value_or(""));
    _title->SetText(Texts::ScriptLocalization::Get(term + "_Title"));
    _content->SetText(Texts::ScriptLocalization::Get(term + "_Content"));
}

MemberTable const& DevicePermissionMissingOverlay::Config::Members()
{
    static auto const table = MemberTable::Of<Config>({
        Field<&Config::Type>(),
        Field<&Config::PermissionImage>(),
    });
    return table;
}

MemberTable const& DevicePermissionMissingOverlay::Members()
{
    static auto const table = MemberTable::Of<DevicePermissionMissingOverlay>({
        Field<&DevicePermissionMissingOverlay::_configs>(),
        Field<&DevicePermissionMissingOverlay::_imageRoot>(),
        Field<&DevicePermissionMissingOverlay::_title>(),
        Field<&DevicePermissionMissingOverlay::_content>(),
    });
    return table;
}

static ComponentType const Registered =
    ComponentType::Add<DevicePermissionMissingOverlay>("DevicePermissionMissingOverlay");

}
