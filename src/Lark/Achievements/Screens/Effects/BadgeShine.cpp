/*
 * Moves a band across a root node in an endless linear tween, whose share from 0 to 1 becomes the
 * band's place and width. A new duration factor needs a new tween, while root and width are read
 * afresh on every step.
 */
#include "Lark/Achievements/Screens/Effects/BadgeShine.h"

#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Achievements {

using namespace Stage;

void BadgeShine::SetDurationFactor(float factor)
{
    _durationFactor = factor;
    // A stopped sweep stays stopped and uses the factor at its next start.
    if (_sweep.IsActive())
        Restart();
}

void BadgeShine::Restart()
{
    _sweep = Tweens::Value(0, 1, _duration * _durationFactor, [this](float share) { Show(share); })
                 ->SetEase(Ease::Linear)
                 ->SetLoops(Tween::Endless)
                 ->SetOwner(this);
}

void BadgeShine::Stop()
{
    _sweep.Kill();
    if (_band)
        _band->SetActive(false);
}

void BadgeShine::Show(float share)
{
    // Without a root the band sweeps over this node alone.
    auto const& root = _root ? *_root.Get() : *GetNode();
    auto const area = root.LocalRect();
    // The sweep runs in the root's space, the band lies in this node's. Halfway over an area from
    // 0 to 300 is 150 in the root, and each badge converts that to its own X.
    float const x = GetNode()->ToLocal(root.ToWorld({area.X + area.Width * share, 0})).X;
    _band->SetActive(std::abs(x) < GetNode()->Width()); // Nothing is drawn anew while it is elsewhere.
    _band->SetWidth(area.Width * _width);
    _band->SetAnchoredX(x);
}

MemberTable const& BadgeShine::Members()
{
    static auto const table = MemberTable::Of<BadgeShine>({
        Field<&BadgeShine::_band>(),
        Field<&BadgeShine::_duration>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<BadgeShine>("BadgeShine");

}
