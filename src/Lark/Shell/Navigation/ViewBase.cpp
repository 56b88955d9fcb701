/*
 * Leads a page through opening, reloading and closing, with hooks for the derived view. PreOpen
 * stores the context and marks the page as in use, Open calls OnOpen, and PreClose takes the mark
 * back. A happening that the view listens for makes it outdated: a page in use reloads after a
 * pause, and a closed one keeps the note until Open. PreOpen has to come before Open, which relies
 * on the state it sets.
 */
#include "Lark/Shell/Navigation/ViewBase.h"

#include <utility>

#include "Core/EnumNames.h"
#include "Core/TaskUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/FindAll.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

void ViewBase::OnCreate()
{
    _canvas = GetNode()->GetOrAddComponent<Canvas>();
    _pointerReceiver = GetNode()->GetOrAddComponent<PointerReceiver>();
}

void ViewBase::ReloadAfter(std::vector<Happening> happenings, std::function<void()> reload)
{
    _reload = std::move(reload);
    _happenings = Happenings::Listen(std::move(happenings), [this] { MarkOutdated(); });
}

void ViewBase::MarkOutdated()
{
    _isOutdated = true;
    if (_shouldUpdate)
        TaskUtils::Forget(ReloadSoon());
}

Task<> ViewBase::ReloadSoon()
{
    constexpr int Pause = 500; // Milliseconds, in which a removed row slides away.
    co_await _reloading.Only(TaskUtils::SafeDelay(Pause));
    // Cleared before the reload, so that a happening during it counts again.
    _isOutdated = false;
    _reload();
}

void ViewBase::Open(Shell::ViewContext const& context, bool isPrevious)
{
    // Set before OnOpen, so that the view can ask BeginsAnew from there.
    _isReturn = isPrevious || context.IsRefresh;
    bool const wasOutdated = std::exchange(_isOutdated, false);
    OnOpen(context, isPrevious);
    // Only a return needs this extra reload; a new visit drops the note. The last test covers an
    // OnOpen that led to the page being closed.
    if (wasOutdated && (isPrevious || context.IsRefresh) && _shouldUpdate)
        _reload();
}

bool ViewBase::BeginsAnew()
{
    // The depth of the stack tells apart two visits with the same parameters. Going back to id 7
    // at depth 2 is no new beginning, but opening id 7 from there at depth 3 is.
    Place const place{Router::History().Count(), _viewContext.RouteParams};
    bool const isReturn =
        std::exchange(_isReturn, true); // Whatever opens the page once more, a new language for example.
    // The exchange stands on the left so that it always runs and the place is remembered whatever
    // the answer.
    return std::exchange(_begun, place) != place || !isReturn;
}

void ViewBase::PreOpen(Shell::ViewContext const& context)
{
    _viewContext = context;
    SceneNodeExtensions::SetActiveIfNeeded(_objectsToForceActivateOnOpen, true);
    _shouldUpdate = true;
    OnPreOpen(context);
}

void ViewBase::PreClose()
{
    auto& input = GetScene().GetInput();
    // Only a selection inside this page is dropped.
    if (auto const* const selected = input.Selected(); selected && selected->IsChildOf(GetNode()))
        input.Select(nullptr); // Nobody types into a page that is gone.
    // Comes before the calls below, so that a happening they cause only marks the page and starts
    // no reload.
    _shouldUpdate = false;
    LatestLoad::NotifyClosed(GetNode());
    OnPreClose();
}

void ViewBase::ToggleComponents(bool isActive)
{
    if (_canvas)
        _canvas->SetEnabled(isActive);
    if (_pointerReceiver)
        _pointerReceiver->SetEnabled(isActive);
    for (auto const& node : _componentsToSetStateByViewState) {
        if (!node)
            continue;
        // Switches every component of the node, so one that was disabled for another reason is
        // enabled when the page opens.
        for (auto const component : node->GetComponents<Component>())
            component->SetEnabled(isActive);
    }
    // Told last, when the components already have their new state.
    for (auto const listener : FindAll<ICanvasListener>(*GetNode()))
        isActive ? listener->OnCanvasOpen() : listener->OnCanvasClose();
}

EnumNames const& NamesOf(BottomBarType)
{
    static EnumNames const names{{"None", BottomBarType::None}, {"Social", BottomBarType::Social},
        {"Statistics", BottomBarType::Statistics}, {"Game", BottomBarType::Game}};
    return names;
}

MemberTable const& ViewBase::StatusBarSettings::Members()
{
    static auto const table = MemberTable::Of<StatusBarSettings>({
        Field<&StatusBarSettings::Show>(),
        Field<&StatusBarSettings::Color>(),
        Field<&StatusBarSettings::WhiteStatusBarIcons>(),
    });
    return table;
}

MemberTable const& ViewBase::SafeAreaSettings::Members()
{
    static auto const table = MemberTable::Of<SafeAreaSettings>({
        Field<&SafeAreaSettings::ForceShow>(),
        Field<&SafeAreaSettings::Color>(),
    });
    return table;
}

MemberTable const& ViewBase::ViewProperties::Members()
{
    static auto const table = MemberTable::Of<ViewProperties>({
        Field<&ViewProperties::BottomBarType>(),
        Field<&ViewProperties::History>(),
        Field<&ViewProperties::DisableFPSLimit>(),
    });
    return table;
}

MemberTable const& ViewBase::Members()
{
    // The canvas and the pointer receiver aren't listed, since OnCreate gets or adds them.
    static auto const table = MemberTable::Of<ViewBase>({
        Field<&ViewBase::StatusBar>(),
        Field<&ViewBase::SafeArea>(),
        Field<&ViewBase::Properties>(),
        Field<&ViewBase::_componentsToSetStateByViewState>(),
        Field<&ViewBase::_objectsToForceActivateOnOpen>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ViewBase>("ViewBase");

}
