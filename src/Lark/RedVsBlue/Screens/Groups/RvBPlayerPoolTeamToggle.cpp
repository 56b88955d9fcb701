#include "Lark/RedVsBlue/Screens/Groups/RvBPlayerPoolTeamToggle.h"

#include <cmath>

#include "Device/Haptics.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using namespace RvBUtils;
using Stage::Color;

namespace {

constexpr float KnobX = 179;

}

void RvBPlayerPoolTeamToggle::Init()
{
    _tween.Kill();
    _activeTeam = RedTeamId;
    Show(0);
}

void RvBPlayerPoolTeamToggle::ChangeTeam()
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    _activeTeam = _activeTeam == RedTeamId ? BlueTeamId : RedTeamId;
    _tween = Stage::Tweens::Value(
        _blueShare, _activeTeam == BlueTeamId ? 1.f : 0.f, _transitionDuration, [this](float share) {
            Show(share);
        })->SetOwner(this);
}

void RvBPlayerPoolTeamToggle::OnToggle_ChangeTeam(int64_t team)
{
    if (team == _activeTeam)
        return;
    ChangeTeam();
    OnTeamChanged();
}

void RvBPlayerPoolTeamToggle::Show(float blueShare)
{
    _blueShare = blueShare;
    auto const gray = Shell::ColorManager::GetColor("CV_TEXT_DARK_GRAY");
    _toggleImage->GetNode()->SetAnchoredX(std::lerp(-KnobX, KnobX, blueShare));
    _toggleImage->SetColor(Lerp(GetTeamColor(RedTeamId), GetTeamColor(BlueTeamId), blueShare));
    _redsText->SetColor(Lerp(Color::White(), gray, blueShare));
    _bluesText->SetColor(Lerp(gray, Color::White(), blueShare));
}

MemberTable const& RvBPlayerPoolTeamToggle::Members()
{
    static auto const table = MemberTable::Of<RvBPlayerPoolTeamToggle>({
        Field<&RvBPlayerPoolTeamToggle::_toggleImage>(),
        Field<&RvBPlayerPoolTeamToggle::_redsText>(),
        Field<&RvBPlayerPoolTeamToggle::_bluesText>(),
        Field<&RvBPlayerPoolTeamToggle::_transitionDuration>(),
        Field<&RvBPlayerPoolTeamToggle::OnTeamChanged>(),
        Handler<&RvBPlayerPoolTeamToggle::OnToggle_ChangeTeam>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBPlayerPoolTeamToggle>("RvBPlayerPoolTeamToggle");

}
