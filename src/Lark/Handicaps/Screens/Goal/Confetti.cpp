/*
 * Throws a burst of scraps that rise, fall back under gravity and fade out. Play creates the
 * scraps it lacks, draws a random speed for each and starts one tween that moves them all.
 * Disabling the component stops that tween and hides the scraps.
 */
#include "Lark/Handicaps/Screens/Goal/Confetti.h"

#include <algorithm>
#include <vector>
#include <random>

#include "Core/CollectionExtensions.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Handicaps {

using namespace Stage;

void Confetti::Play()
{
    constexpr int Count = 36;
    constexpr float Seconds = 2.2f;
    constexpr float Gravity = 2000;
    constexpr char const* Colors[] = {"CHART_GREEN", "CHART_RED", "HCPBLUE", "STATS_ORANGE"};
    auto const between = [](float low, float high) {
        return std::uniform_real_distribution(low, high)(CollectionExtensions::RandomNumbers());
    };

    // Scraps stay under the node after a flight, so a later Play reuses them and creates none.
    while (GetNode()->ChildCount() < Count) {
        auto const scrap = Node::Create("Scrap", GetNode());
        scrap->SetSize({28, 16});
        auto const box = scrap->AddComponent<Box>();
        // The colours repeat every four scraps: index 5 gives 5 % 4 = 1, "CHART_RED".
        box->SetColor(Shell::ColorManager::GetColor(Colors[std::size_t(scrap->SiblingIndex()) % std::size(Colors)]));
        box->CatchesPointer = false;
    }
    // Indexed by sibling index during the flight, so the node may hold no more than Count
    // children.
    std::vector<Vec2> speeds;
    for (int index = 0; index < Count; ++index)
        speeds.push_back({_direction * between(120, 720), between(1100, 2100)});

    auto const group = GetComponent<CanvasGroup>();
    auto const fly = [this, speeds, group](float time) {
        for (auto const& scrap : GetNode()->Children()) {
            auto const speed = speeds[std::size_t(scrap->SiblingIndex())];
            // With an upward speed of 1600, a scrap peaks after 0.8 s at 1280 - 640 = 640, and is
            // back at its start after 1.6 s.
            scrap->SetAnchoredPosition({speed.X * time, speed.Y * time - Gravity * time * time / 2});
            scrap->SetRotation(speed.X * time);
        }
        // Stays at 1 until half a second is left, then falls to 0: with 0.25 s left it is 0.5.
        group->SetAlpha(std::min(1.f, 2 * (Seconds - time)));
    };
    // Linear from 0 to Seconds over Seconds, so the value is the elapsed time. Another ease would
    // distort the fall.
    _flight = Tweens::Value(0, Seconds, Seconds, fly)->SetEase(Ease::Linear)->SetOwner(this);
}

void Confetti::OnDisable()
{
    // Stopping midway leaves the group at its last alpha, hence the explicit 0 after it.
    _flight.Kill();
    GetComponent<CanvasGroup>()->SetAlpha(0);
}

MemberTable const& Confetti::Members()
{
    static auto const table = MemberTable::Of<Confetti>({
        Field<&Confetti::_direction>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<Confetti>("Confetti");

}
