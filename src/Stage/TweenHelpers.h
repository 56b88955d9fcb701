#pragma once

#include "Stage/Tween.h"

#include <concepts>
#include <cstdint>
#include <functional>
#include <type_traits>

namespace Lark::Stage {

// Number and alpha tweens, one at a time for each context: starting one kills the context's previous tween without its
// callbacks. Other tweens are in Tweens.
namespace TweenHelpers {

// Called with every new value, and once more at the end with isCompleted.
template<typename T>
using OnUpdateEvent = std::function<void(T newVal, bool isCompleted)>;

// To(0, 1, 0.3f, 0, ...) counts in floats, To<int> and To<int64_t> in whole numbers.
template<typename T = float>
void To(std::type_identity_t<T> from, std::type_identity_t<T> to, float time, float delay,
    std::type_identity_t<OnUpdateEvent<T>> onUpdate, Node* context = nullptr, Ease ease = Ease::Linear,
    std::function<void()> onComplete = {});
extern template void To<float>(float, float, float, float, OnUpdateEvent<float>, Node*, Ease, std::function<void()>);
extern template void To<int>(int, int, float, float, OnUpdateEvent<int>, Node*, Ease, std::function<void()>);
extern template void To<int64_t>(
    int64_t, int64_t, float, float, OnUpdateEvent<int64_t>, Node*, Ease, std::function<void()>);

// Takes the first alpha at once, whatever the delay. The fade stops what runs for the context and isn't stopped itself.
void Alpha(Graphic* gfx, float from, float to, float time, float delay, Node* context = nullptr,
    Ease ease = Ease::Linear, std::function<void()> onComplete = {});

void Kill(Node* context);
bool IsTweening(Node* context);

}

}
