#include "Lark/Chat/Screens/EventNotificationUIElement.h"

#include "Core/TaskUtils.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/StatusBar.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

using namespace Stage;

void EventNotificationUIElement::Show(EventNotification const& notification)
{
    auto const canvas = Shell::AppCanvas::Instance();
    if (!canvas)
        return;
    if (_current)
        _current->Close(_current->_slideOutTimeFast);
    auto const node = PoolingExtensions::AddChildren(canvas->GetNode(), "UI/Chat/Banner");
    node->SetActive(true);
    _current = node->GetComponent<EventNotificationUIElement>();
    TaskUtils::Forget(_current->Setup(notification));
}

Task<> EventNotificationUIElement::Setup(EventNotification notification)
{
    _onOpen = std::move(notification.OnOpen);
    _isClosing = false;
    _title->SetText(notification.Title);
    _subtitle->SetText(notification.Subtitle);
    _subtitle->GetNode()->SetActive(!notification.Subtitle.empty());
    _message->SetText(notification.Message);
    _avatar->GetNode()->SetActive(notification.SenderId != 0);
    if (notification.SenderId != 0)
        _avatar->Setup(notification.SenderId);

    GetNode()->SetAnchoredY(_startY);
    _slide =
        Tweens::AnchoredY(GetNode(), _targetY - Shell::AppCanvas::Instance()->GetStatusBar()->Height(), _slideInTime);
    co_await _showing.Only(TaskUtils::SafeDelay(TimeSpan::FromSeconds(_showTime)));
    Close(_slideOutTime);
}

void EventNotificationUIElement::Close(float seconds)
{
    if (!std::exchange(_isClosing, true))
        _slide = Tweens::AnchoredY(GetNode(), _startY, seconds)->OnComplete([this] { PoolingSystem::Release(this); });
}

void EventNotificationUIElement::OnDrag(PointerEvent& event)
{
    constexpr float SwipeDistance = 30;
    if (event.Position.Y - event.PressPosition.Y > SwipeDistance)
        Close(_slideOutTimeFast);
}

void EventNotificationUIElement::OnClick_Open()
{
    Close(_slideOutTimeFast);
    _onOpen();
}

MemberTable const& EventNotificationUIElement::Members()
{
    using Banner = EventNotificationUIElement;
    static auto const table = MemberTable::Of<Banner>({
        Field<&Banner::_avatar>(),
        Field<&Banner::_title>(),
        Field<&Banner::_subtitle>(),
        Field<&Banner::_message>(),
        Field<&Banner::_slideInTime>(),
        Field<&Banner::_showTime>(),
        Field<&Banner::_slideOutTime>(),
        Field<&Banner::_slideOutTimeFast>(),
        Field<&Banner::_startY>(),
        Field<&Banner::_targetY>(),
        Handler<&Banner::OnClick_Open>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<EventNotificationUIElement>("EventNotificationUIElement");

}
