#include "Lark/Account/Screens/Registration/NotificationsGraphicAnimation.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

void NotificationsGraphicAnimation::Play()
{
    if (_restingPositions.empty()) {
        for (auto const& card : _notifications)
            _restingPositions.push_back(card->AnchoredPosition().Y);
    }
    auto const sequence = Tweens::NewSequence();
    for (std::size_t i = 0; i < _notifications.size(); ++i) {
        auto const card = _notifications[i].Get();
        auto const group = card->GetOrAddComponent<CanvasGroup>();
        auto const start = float(i) * _animationDuration;
        card->SetLocalScale(0);
        card->SetAnchoredY(_restingPositions[i] + _animationStartPos);
        group->SetAlpha(0);
        sequence->Insert(start, Tweens::Scale(card, 1, _animationDuration));
        sequence->Insert(start, Tweens::AnchoredY(card, _restingPositions[i], _animationDuration));
        sequence->Insert(start, Tweens::Fade(group, 1, _animationDuration));
    }
    _movement = sequence;
}

MemberTable const& NotificationsGraphicAnimation::Members()
{
    static auto const table = MemberTable::Of<NotificationsGraphicAnimation>({
        Field<&NotificationsGraphicAnimation::_notifications>(),
        Field<&NotificationsGraphicAnimation::_animationDuration>(),
        Field<&NotificationsGraphicAnimation::_animationStartPos>(),
    });
    return table;
}

static ComponentType const Registered =
    ComponentType::Add<NotificationsGraphicAnimation>("NotificationsGraphicAnimation");

}
