#pragma once

#include "Core/Handle.h"
#include "Stage/Color.h"
#include "Stage/Geometry.h"

#include <cmath>
#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace Lark {

class EnumNames; // Core/EnumNames.h

}

namespace Lark::Stage {

class CanvasGroup;
class Graphic;
class Node;
class Scene;

enum class Ease {
    Default, // The default, OutQuad.
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
};
EnumNames const& NamesOf(Ease);

// Progress of an ease at a fraction of its time. The overshoot counts for the back eases.
float Evaluate(Ease ease, float t, float overshoot = 1.70158f);

// A curve through keys, smooth between them. Outside its keys it keeps the first and the last value.
class AnimationCurve {
public:
    struct Key {
        float Time = 0;
        float Value = 0;
        float InTangent = 0;
        float OutTangent = 0;
    };

    AnimationCurve() = default;
    explicit AnimationCurve(std::vector<Key> keys);
    static AnimationCurve Linear(float fromTime, float fromValue, float toTime, float toValue);
    static AnimationCurve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);

    bool IsEmpty() const { return _keys.empty(); }
    float Duration() const { return _keys.empty() ? 0 : _keys.back().Time; } // Time of the last key.
    float Evaluate(float time) const;
    std::vector<Key> const& Keys() const { return _keys; }

private:
    std::vector<Key> _keys; // By time.
};

enum class LoopKind {
    Restart, // From the beginning again.
    Yoyo,    // Back and forth.
};
EnumNames const& NamesOf(LoopKind);

class Tween;
using TweenPtr = std::shared_ptr<Tween>;

// Animates a value over time. Create one with Tweens; it starts automatically in the next frame. The scene owns it
// until it ends, so you needn't keep the pointer. It stops when its owner is destroyed. All setters can be chained.
class Tween : public std::enable_shared_from_this<Tween> {
public:
    static constexpr int Endless = -1;

    virtual ~Tween() = default;

    TweenPtr SetDelay(float seconds);       // Nothing is written meanwhile.
    TweenPtr SetEase(Ease ease, float overshoot = 1.70158f);
    TweenPtr SetEase(AnimationCurve curve); // Evaluated over 0 to 1.
    TweenPtr SetLoops(int count, LoopKind kind = LoopKind::Restart);
    TweenPtr SetOwner(Trackable const* owner); // Once it is destroyed the tween ends without its callbacks.
    TweenPtr SetSnapping(bool snapsToWhole = true);     // Whole units only.
    TweenPtr OnStart(std::function<void()> callback);    // When the delay is over.
    TweenPtr OnUpdate(std::function<void()> callback);   // After every step, the last one included.
    TweenPtr OnComplete(std::function<void()> callback); // After the end value was written. Replaces the former one.

    bool IsActive() const { return !_isOver; }  // Neither completed nor killed.
    bool IsCompleted() const { return _isOver; } // So that a routine can wait for it.
    bool IsPlaying() const { return !_isOver && !_isPaused; }
    float Duration() const { return _duration; } // Of one loop.
    float Progress() const;                      // 0 to 1 within the loop, before the ease.

    void Pause() { _isPaused = true; }
    void Play() { _isPaused = false; }
    void Rewind(); // Writes the start value and pauses.
    void Restart();
    void Kill();     // At once, without any callback.
    void Complete(); // Writes the end value and calls back now.

protected:
    friend class TweenRunner;
    friend class Sequence;

    explicit Tween(float duration) : _duration(duration > 0 ? duration : 0) // Also for a value that is not a number.
    {
    }
    virtual void Begin() {}             // Once, when the delay is over: takes start values.
    virtual void BeginLoop() {}
    virtual void Apply(float share) = 0; // Applies the eased progress.
    virtual void ApplyTime(float time);  // Within a loop.
    float Snap(float value) const { return _snapsToWhole ? std::nearbyint(value) : value; }

    float _duration;

private:
    bool HasLostOwner(); // Kills the tween if its owner is gone. Also true if it has already ended.
    bool Advance(float seconds); // False once it is over.
    void PlayTo(float time);     // Since it was made, delay included.
    float TotalDuration() const { return _delay + _duration * float(_loops < 0 ? 1 : _loops); }

    float _delay = 0;
    float _time = 0;
    float _elapsed = 0;
    int _loops = 1;
    int _loop = -1;
    LoopKind _loopKind = LoopKind::Restart;
    Ease _ease = Ease::Default;
    float _overshoot = 1.70158f;
    AnimationCurve _curve;
    Watch _owner;
    std::function<void()> _onStart;
    std::function<void()> _onUpdate;
    std::function<void()> _onComplete;
    bool _hasBegun = false;
    bool _hasReachedEnd = false;
    bool _isOver = false;
    bool _isPaused = false;
    bool _isInSequence = false;
    bool _isNew = true;
    bool _snapsToWhole = false;
};

// Several tweens as one. Append goes on where the sequence ends, Join starts with the last appended one.
class Sequence : public Tween {
public:
    Sequence() : Tween(0) {}
    std::shared_ptr<Sequence> Append(TweenPtr tween);
    std::shared_ptr<Sequence> Join(TweenPtr tween);
    std::shared_ptr<Sequence> Insert(float time, TweenPtr tween);
    std::shared_ptr<Sequence> AppendInterval(float seconds);
    std::shared_ptr<Sequence> AppendCallback(std::function<void()> callback);
    std::shared_ptr<Sequence> InsertCallback(float time, std::function<void()> callback);

protected:
    void Apply(float) override {}
    void BeginLoop() override { _played = -1; }
    void ApplyTime(float time) override;

private:
    struct Item {
        float Start = 0;
        TweenPtr Part; // Null for a callback.
        std::function<void()> Callback;
    };
    std::shared_ptr<Sequence> Self() { return std::static_pointer_cast<Sequence>(shared_from_this()); }

    void Add(float start, TweenPtr part, std::function<void()> callback);

    std::vector<Item> _items;
    float _lastStart = 0;
    float _played = -1; // Up to where the items have been played in this loop.
};
using SequencePtr = std::shared_ptr<Sequence>;

// Creates tweens. Those that take a node or a graphic stop when it is destroyed. Without a start value, a tween starts
// from the current value at the time it begins.
namespace Tweens {

TweenPtr Value(float from, float to, float seconds, std::function<void(float)> set);
TweenPtr DoubleValue(double from, double to, float seconds, std::function<void(double)> set);
TweenPtr Value(Vec2 from, Vec2 to, float seconds, std::function<void(Vec2)> set);
TweenPtr Value(Color from, Color to, float seconds, std::function<void(Color)> set);
TweenPtr To(std::function<float()> get, std::function<void(float)> set, float to, float seconds);

TweenPtr AnchoredPosition(Node* node, Vec2 to, float seconds);
TweenPtr AnchoredX(Node* node, float to, float seconds);
TweenPtr AnchoredY(Node* node, float to, float seconds);
TweenPtr LocalY(Node* node, float to, float seconds);
TweenPtr SizeDelta(Node* node, Vec2 to, float seconds);
TweenPtr Scale(Node* node, float to, float seconds);
TweenPtr Scale(Node* node, Vec3 to, float seconds);
TweenPtr Rotation(Node* node, float toDegrees, float seconds); // Raw degrees, never the shorter way.
TweenPtr Fade(Graphic* graphic, float toAlpha, float seconds);
TweenPtr Fade(CanvasGroup* group, float toAlpha, float seconds);
TweenPtr ColorTo(Graphic* graphic, Color to, float seconds);
// Along an arc: so many jumps of this height on the way to the anchored position.
TweenPtr Jump(Node* node, Vec2 to, float height, int jumps, float seconds);

SequencePtr NewSequence();

}

// Runs the tweens of a scene.
class TweenRunner {
public:
    void Add(TweenPtr tween) { _added.push_back(std::move(tween)); }
    void Update(float seconds);
    bool IsBusy() const { return !_tweens.empty() || !_added.empty(); }

private:
    std::vector<TweenPtr> _tweens;
    std::vector<TweenPtr> _added;
};

}
