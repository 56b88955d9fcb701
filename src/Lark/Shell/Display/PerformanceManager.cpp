/*
 * Applies the frame rate and the sleep timeout from the settings once, when the manager is built,
 * and frees unused sprites when the device reports low memory. Scopes and components put their own
 * address into the manager's set and take it out again, so that HasLimiters() stays true until the
 * last of them has gone.
 */
#include "Lark/Shell/Display/PerformanceManager.h"

#include "Device/Lifecycle.h"
#include "Device/SystemInfo.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

PerformanceManager::PerformanceManager(PerformanceSettings const& settings)
    : _lowMemory(Device::Lifecycle::Get().OnLowMemory.Add(Stage::Sprites::FreeUnused))
{
    Stage::Scene::Current().FrameRate = settings.DefaultDesiredFramerate;
    DisplayManager::SetSleepTimeout(settings.SleepDimTimeInSeconds);
}

bool PerformanceManager::IsLowMemoryDevice() const { return Device::SystemInfo::Get().MemoryMegabytes() < 1024; }

LimiterScope::LimiterScope()
{
    // The manager is looked up again at the end of the scope instead of being kept, so a scope
    // does nothing where there is no manager.
    if (auto const manager = Services::Get<PerformanceManager>())
        manager->RegisterLimiter(this);
}

LimiterScope::~LimiterScope()
{
    if (auto const manager = Services::Get<PerformanceManager>())
        manager->UnregisterLimiter(this);
}

void DynamicFpsDisabler::OnEnable()
{
    if (auto const manager = Services::Get<PerformanceManager>())
        manager->RegisterLimiter(this);
}

void DynamicFpsDisabler::OnDisable()
{
    if (auto const manager = Services::Get<PerformanceManager>())
        manager->UnregisterLimiter(this);
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<DynamicFpsDisabler>("DynamicFpsDisabler");

}
