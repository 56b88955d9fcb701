/*
 * Holds an action back until enough clicks have come or a node's height lies within the camera's
 * view. The click counter is driven by the button's event, whereas the viewport trigger polls in a
 * task of its own, which ends after the action or once the camera or canvas no longer qualifies.
 */
#include "Stage/Effects/Triggers.h"

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Stage {

void MultiClickButton::OnCreate()
{
    if (_buttonRef)
        _buttonRef->OnClick.Add(this, &MultiClickButton::OnClick);
}

void MultiClickButton::OnClick()
{
    // With 10 required, the clicks 1 to 9 are only logged and the tenth acts.
    if (++_clicks < _requiredClicks) {
        Log::Info("MultiClickButton::OnClick: " + std::to_string(_requiredClicks - _clicks) + " more required");
        return;
    }
    // Done before the action, so a click that the action itself causes counts towards the next
    // round.
    if (_resetAfterRealClick)
        _clicks = 0;
    _onClick();
}

MemberTable const& MultiClickButton::Members()
{
    static auto const table = MemberTable::Of<MultiClickButton>({
        Field<&MultiClickButton::_buttonRef>(),
        Field<&MultiClickButton::_requiredClicks>(),
        Field<&MultiClickButton::_onClick>(),
        Field<&MultiClickButton::_resetAfterRealClick>(),
    });
    return table;
}

void TriggerWhenInViewport::Setup(std::function<void()> action, Camera* cam, Canvas* parentCanvas)
{
    if (cam && parentCanvas)
        TaskUtils::Forget(Watch(std::move(action), cam, parentCanvas));
}

Task<> TriggerWhenInViewport::Watch(std::function<void()> action, Handle<Camera> cam, Handle<Canvas> parentCanvas)
{
    // The parameters are held by value in the coroutine and so outlast Setup. The handles are
    // tested again after each delay, since either object may have gone meanwhile.
    while (cam && parentCanvas && parentCanvas->IsEnabled()) {
        // Only the node's position counts, not its extent: a tall node may show an edge without
        // firing.
        auto const height = cam->WorldToViewport(GetNode()->WorldPosition()).Y;
        if (height >= 0 && height <= 1) {
            if (action)
                action();
            co_return;
        }
        co_await TaskUtils::SafeDelay(_checkPeriod);
    }
}

MemberTable const& TriggerWhenInViewport::Members()
{
    static auto const table = MemberTable::Of<TriggerWhenInViewport>({Field<&TriggerWhenInViewport::_checkPeriod>()});
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<MultiClickButton>("MultiClickButton"),
    ComponentType::Add<TriggerWhenInViewport>("TriggerWhenInViewport"),
};

}
