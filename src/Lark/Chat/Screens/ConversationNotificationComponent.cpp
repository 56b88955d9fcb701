#include "Lark/Chat/Screens/ConversationNotificationComponent.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Chat {

using namespace Stage;

void ConversationNotificationComponent::ShowNotification(std::string const& text)
{
    _message->SetText(text);
    _canvasGroup->SetAlpha(0);
    _fade = Tweens::Fade(_canvasGroup.Get(), 1, _animationDuration)->OnComplete([this] {
        _fade = Tweens::Fade(_canvasGroup.Get(), 0, _animationDuration)->SetDelay(_visibilityTime - _animationDuration);
    });
}

void ConversationNotificationComponent::OnDisable()
{
    _fade.Kill();
    if (_canvasGroup)
        _canvasGroup->SetAlpha(0);
}

MemberTable const& ConversationNotificationComponent::Members()
{
    using Notice = ConversationNotificationComponent;
    static auto const table = MemberTable::Of<Notice>({
        Field<&Notice::_message>(),
        Field<&Notice::_canvasGroup>(),
        Field<&Notice::_visibilityTime>(),
        Field<&Notice::_animationDuration>(),
    });
    return table;
}

static auto const Registered =
    ComponentType::Add<ConversationNotificationComponent>("ConversationNotificationComponent");

}
