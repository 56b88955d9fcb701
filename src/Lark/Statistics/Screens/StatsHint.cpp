#include "Lark/Statistics/Screens/StatsHint.h"

#include "Core/TaskUtils.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Statistics {

using namespace Stage;

void StatsHint::TryShowOnboarding()
{
    if (GetNode()->IsSelfActive() || !Shell::TriggersAPI::HasTrigger(_trigger))
        return;
    _group->SetAlpha(0);
    GetNode()->SetActive(true);
    _fade = Tweens::Fade(_group.Get(), 1, _fadeDuration);
    TaskUtils::Forget(Shell::TriggersAPI::ConsumeTrigger(_trigger));
}

void StatsHint::Hide() { GetNode()->SetActive(false); }

void StatsHint::OnClick_CloseOnboarding()
{
    _fade = Tweens::Fade(_group.Get(), 0, _fadeDuration)->OnComplete([this] { Hide(); });
}

MemberTable const& StatsHint::Members()
{
    static auto const table = MemberTable::Of<StatsHint>({
        Field<&StatsHint::_group>(),
        Field<&StatsHint::_trigger>(),
        Handler<&StatsHint::OnClick_CloseOnboarding>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsHint>("StatsHint");

}
