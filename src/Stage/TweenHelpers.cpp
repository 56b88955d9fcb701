/*
 * Runs number and alpha tweens for a context node, built on Tweens. A static list pairs a context
 * with its number tween: To replaces the entry, completion and Kill take it out, and IsTweening
 * looks for it. Alpha clears the context's entry but adds none of its own. The list has no lock,
 * so the calls belong on one thread.
 */
#include "Stage/TweenHelpers.h"

#include "Stage/Drawing/Graphic.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Lark::Stage::TweenHelpers {

namespace {

struct Running {
    Handle<Node> Context;
    TweenPtr Tween;
};

std::vector<Running>& GetRunning()
{
    static std::vector<Running> running;
    return running;
}

auto FindRunning(Node* context)
{
    auto& running = GetRunning();
    return std::find_if(running.begin(), running.end(), [&](Running const& one) { return one.Context == context; });
}

}

template<typename T>
void To(std::type_identity_t<T> from, std::type_identity_t<T> to, float time, float delay,
    std::type_identity_t<OnUpdateEvent<T>> onUpdate, Node* context, Ease ease, std::function<void()> onComplete)
{
    // Returns before Kill, so a call without onUpdate leaves the context's former tween running.
    if (!onUpdate)
        return;
    Kill(context);
    auto const update = std::make_shared<OnUpdateEvent<T>>(std::move(onUpdate));
    // Counts in double and rounds for whole types: from 0 to 10, an eased share of 0.26 gives 2.6
    // and hands out 3.
    auto const tween = Tweens::DoubleValue(double(from), double(to), time,
        [update](double value) { (*update)(T(std::is_integral_v<T> ? std::nearbyint(value) : value), false); });
    // The last update gets the end value itself, not one that went through double. The entry is
    // dropped before onComplete, so a tween started there for the same context isn't killed.
    tween->SetDelay(delay)->SetEase(ease)->OnComplete(
        [update, to, hasContext = context != nullptr, context = Handle<Node>(context),
            onComplete = std::move(onComplete)] {
            (*update)(to, true);
            if (hasContext)
                Kill(context.Get());
            if (onComplete)
                onComplete();
        });
    if (!context)
        return;
    tween->SetOwner(context);
    auto& running = GetRunning();
    std::erase_if(running, [](Running const& one) { return !one.Context; });
    running.push_back({Handle<Node>(context), tween});
}

template void To<float>(float, float, float, float, OnUpdateEvent<float>, Node*, Ease, std::function<void()>);
template void To<int>(int, int, float, float, OnUpdateEvent<int>, Node*, Ease, std::function<void()>);
template void To<int64_t>(int64_t, int64_t, float, float, OnUpdateEvent<int64_t>, Node*, Ease, std::function<void()>);

void Alpha(Graphic* gfx, float from, float to, float time, float delay, Node* context, Ease ease,
    std::function<void()> onComplete)
{
    if (!gfx)
        return;
    // Fade has no start value and reads the current alpha when it begins, so this one must be
    // written first.
    gfx->SetAlpha(std::clamp(from, 0.f, 1.f));
    Kill(context);
    Tweens::Fade(gfx, std::clamp(to, 0.f, 1.f), time)
        ->SetDelay(delay)
        ->SetEase(ease)
        ->OnComplete([context = Handle<Node>(context), onComplete = std::move(onComplete)] {
            if (onComplete)
                onComplete();
            Kill(context.Get());
        });
}

void Kill(Node* context)
{
    auto const found = context ? FindRunning(context) : GetRunning().end();
    if (found == GetRunning().end())
        return;
    // Copied first, as erase invalidates the iterator and drops the list's pointer.
    auto const tween = found->Tween;
    GetRunning().erase(found);
    tween->Kill();
}

bool IsTweening(Node* context) { return context && FindRunning(context) != GetRunning().end(); }

}
