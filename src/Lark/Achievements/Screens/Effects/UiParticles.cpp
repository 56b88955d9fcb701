/*
 * Plays a burst of dots with a single tween, whose share from 0 to 1 sets the place, scale and
 * alpha of every dot. Play creates the dots that are still lacking and gives each a new end and
 * size, so later runs reuse the nodes but look different.
 */
#include "Lark/Achievements/Screens/Effects/UiParticles.h"

#include <cmath>
#include <numbers>
#include <random>

#include "Core/CollectionExtensions.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Achievements {

using namespace Stage;

void UiParticles::Play(std::function<void()> whenStopped)
{
    // A factor from half to full, drawn separately for distance and size.
    std::uniform_real_distribution<float> random(0.5f, 1);
    _particles.resize(std::size_t(_count));
    float angle = 0;
    for (auto& particle : _particles) {
        if (!particle.Dot) {
            particle.Dot = Node::Create("Particle", GetNode())->AddComponent<Box>();
            particle.Dot->CatchesPointer = false;
            particle.Dot->SetRadius(_size);
        }
        // Spreads the dots evenly over the circle: 24 of them lie 15 degrees apart.
        angle += 2 * std::numbers::pi_v<float> / float(_count);
        particle.End =
            Vec2{std::cos(angle), std::sin(angle)} * (_distance * random(CollectionExtensions::RandomNumbers()));
        particle.Dot->GetNode()->SetSize(Vec2{_size, _size} * random(CollectionExtensions::RandomNumbers()));
    }
    // Brings reused dots back to the middle before the tween takes its first step.
    Show(0);
    _flight = Tweens::Value(0, 1, _duration, [this](float share) { Show(share); })
                  ->SetEase(Ease::Linear)
                  ->SetOwner(this)
                  ->OnComplete(std::move(whenStopped));
}

void UiParticles::Clear()
{
    _flight.Kill();
    // At share 1 the alpha is 0, so the dots vanish but stay for the next run.
    Show(1);
}

void UiParticles::Show(float share)
{
    for (auto const& [dot, end] : _particles) {
        if (!dot)
            continue;
        // The flight slows down while the fall speeds up. At share 0.5 a dot has covered 0.875 of
        // its way but sunk only a quarter of the fall.
        dot->GetNode()->SetAnchoredPosition(end * Evaluate(Ease::OutCubic, share) - Vec2{0, _fall * share * share});
        dot->GetNode()->SetLocalScale(1 - share / 2);
        dot->SetColor(_color.WithAlpha(1 - share * share));
    }
}

MemberTable const& UiParticles::Members()
{
    static auto const table = MemberTable::Of<UiParticles>({
        Field<&UiParticles::_count>(),
        Field<&UiParticles::_size>(),
        Field<&UiParticles::_distance>(),
        Field<&UiParticles::_fall>(),
        Field<&UiParticles::_duration>(),
        Field<&UiParticles::_color>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<UiParticles>("UiParticles");

}
