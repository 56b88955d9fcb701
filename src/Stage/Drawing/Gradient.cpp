/*
 * Stores colour and alpha keys separately, sorted by time, and blends between the neighbours of a
 * given time. SetKeys goes through Take, which leaves at least one key in each array. Evaluate
 * relies on that and on the sorting, as Between searches by halves.
 */
#include "Stage/Drawing/Gradient.h"

#include <algorithm>

namespace Lark::Stage {

namespace {

// The key before the time, the one after it, and how far it is from one to the other.
template<typename Key>
struct Between {
    Key const& Before;
    Key const& After;
    float Share;

    // Finds the first key later than the time. Before the first key or after the last, both
    // neighbours are the same key and Share is 0, so the end values continue outwards.
    Between(Key const* keys, int count, float time)
        : Between(keys, count, time, int(std::upper_bound(keys, keys + count, time, [](float wanted, Key const& key) {
              return wanted < key.Time;
          }) - keys))
    {
    }

private:
    Between(Key const* keys, int count, float time, int next)
        : Before(keys[std::max(0, next - 1)]),
          After(keys[std::min(next, count - 1)]),
          Share(After.Time > Before.Time ? (time - Before.Time) / (After.Time - Before.Time) : 0)
    {
    }
};

template<typename Key>
int Take(std::array<Key, Gradient::MaxKeys>& keys, Key const* given, int count)
{
    count = std::clamp(count, 0, Gradient::MaxKeys);
    std::copy_n(given, count, keys.begin());
    // Stable, so two keys at the same time keep their given order and make a hard step: the later
    // one counts from that time on.
    std::stable_sort(keys.begin(), keys.begin() + count, [](Key const& a, Key const& b) { return a.Time < b.Time; });
    if (count == 0)
        keys[0] = {};
    return std::max(1, count);
}

}

Gradient::Gradient(Stage::Color const& from, Stage::Color const& to)
{
    ColorKey const colors[] = {{from, 0}, {to, 1}};
    AlphaKey const alphas[] = {{from.A, 0}, {to.A, 1}};
    SetKeys(colors, 2, alphas, 2);
}

void Gradient::SetKeys(ColorKey const* colors, int colorCount, AlphaKey const* alphas, int alphaCount)
{
    _colorCount = Take(_colors, colors, colorCount);
    _alphaCount = Take(_alphas, alphas, alphaCount);
}

Color Gradient::Evaluate(float time) const
{
    Between const colors(_colors.data(), _colorCount, time);
    Between const alphas(_alphas.data(), _alphaCount, time);
    // Replaces the blended colour's alpha with the one from the alpha keys.
    return Lerp(colors.Before.Color, colors.After.Color, colors.Share)
        .WithAlpha(alphas.Before.Alpha + (alphas.After.Alpha - alphas.Before.Alpha) * alphas.Share);
}

}
