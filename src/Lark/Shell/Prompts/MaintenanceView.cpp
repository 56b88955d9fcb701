/*
 * Keeps a single full-screen view that is built from its template on first use and then shown or
 * hidden through its canvas. IsShown and Dispose look at the handle alone, so they never build it.
 * Show also stores what the retry button runs, and Hide drops it.
 */
#include "Lark/Shell/Prompts/MaintenanceView.h"

#include "Core/MemberTable.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Shell {

using namespace Stage;

MaintenanceView* MaintenanceView::Instance()
{
    if (!_instance)
        _instance = Templates::Instantiate<MaintenanceView>("MaintenanceView");
    return _instance.Get();
}

void MaintenanceView::Dispose()
{
    if (_instance)
        _instance->GetNode()->Destroy();
}

void MaintenanceView::Show(std::function<void()> tryAgain)
{
    if (_isDeveloper)
        return;
    _tryAgain = std::move(tryAgain);
    _canvas->SetEnabled(true);
}

void MaintenanceView::Hide()
{
    _tryAgain = nullptr;
    _canvas->SetEnabled(false);
}

bool MaintenanceView::IsShown() { return _instance && _instance->_canvas->IsEnabled(); }

void MaintenanceView::OnClick_TryAgain()
{
    // Runs a copy, because the call may lead to Hide, which clears _tryAgain.
    if (auto const tryAgain = _tryAgain)
        tryAgain();
}

void MaintenanceView::OnClick_EnableDeveloperMode()
{
    constexpr int neededTaps = 10;
    // The count isn't reset by Hide: six taps in one break and four in the next are enough.
    if (++_taps < neededTaps)
        return;
    _isDeveloper = true;
    Hide();
}

MemberTable const& MaintenanceView::Members()
{
    static auto const table = MemberTable::Of<MaintenanceView>({
        Field<&MaintenanceView::_canvas>(),
        Handler<&MaintenanceView::OnClick_TryAgain>(),
        Handler<&MaintenanceView::OnClick_EnableDeveloperMode>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MaintenanceView>("MaintenanceView");

}
