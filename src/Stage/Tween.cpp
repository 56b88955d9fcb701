/*
 * Moves values over time: eases and keyed curves turn a share of the duration into progress,
 * tweens apply it and a runner steps them. Update calls Advance, which adds to the tween's time
 * and hands it to PlayTo; that works out delay, loop and direction, runs the callbacks and calls
 * ApplyTime. A plain tween eases there and writes its value, while a Sequence plays its parts,
 * which therefore leave the runner. Callbacks may end a tween at any point, so _isOver is checked
 * again after them.
 */
#include "Stage/Tween.h"

#include "Core/CachedCast.h"
#include "Core/MainLoop.h"
#include "Core/UnhandledExceptions.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/FramePacer.h"
#include "Stage/Scene.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Lark::Stage {

static void AddToScene(TweenPtr tween)
{
    Scene::Current().Tweens().Add(std::move(tween));
    FramePacer::WakeWithin(0);
}

// ---- Eases

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

// Since n is d squared, the arcs meet at 1: the first reaches 7.5625 / 7.5625 at t = 1 / d, and
// the second starts there with 0.25 + 0.75.
float OutBounce(float t)
{
    constexpr float n = 7.5625f;
    constexpr float d = 2.75f;
    if (t < 1 / d)
        return n * t * t;
    if (t < 2 / d) {
        t -= 1.5f / d;
        return n * t * t + 0.75f;
    }
    if (t < 2.5f / d) {
        t -= 2.25f / d;
        return n * t * t + 0.9375f;
    }
    t -= 2.625f / d;
    return n * t * t + 0.984375f;
}

// How it starts; the out and in-out forms are made of it.
float In(Ease ease, float t, float overshoot)
{
    switch (ease) {
    case Ease::InSine:
        return 1 - std::cos(t * Pi / 2);
    case Ease::InQuad:
        return t * t;
    case Ease::InCubic:
        return t * t * t;
    case Ease::InQuart:
        return t * t * t * t;
    case Ease::InQuint:
        return t * t * t * t * t;
    case Ease::InExpo:
        return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
    case Ease::InCirc:
        return 1 - std::sqrt(std::max(0.f, 1 - t * t));
    case Ease::InBack:
        // Dips below 0 first: with an overshoot of 1.7, t = 0.5 gives 0.25 * (1.35 - 1.7), about
        // -0.09.
        return t * t * ((overshoot + 1) * t - overshoot);
    case Ease::InElastic:
        return t <= 0 ? 0 : t >= 1 ? 1 : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
    case Ease::InBounce:
        return 1 - OutBounce(1 - t);
    default:
        return t;
    }
}

}

float Evaluate(Ease ease, float t, float overshoot)
{
    if (ease == Ease::Linear)
        return t;
    if (ease == Ease::Default)
        ease = Ease::OutQuad;
    // Relies on the enum listing the eases in threes from InSine on: in, out, in-out. The
    // remainder tells the form, and taking it off gives the in ease, so OutQuad becomes form 1 of
    // InQuad.
    auto const form = (int(ease) - int(Ease::InSine)) % 3;
    auto const in = Ease(int(ease) - form);
    if (form == 0)
        return In(in, t, overshoot);
    if (form == 1)
        return 1 - In(in, 1 - t, overshoot);
    auto const both = in == Ease::InBack ? overshoot * 1.525f : overshoot;
    // Two half-size copies meet at 0.5. InOutQuad at 0.75 is 1 - 0.5 * 0.5 / 2 = 0.875.
    return t < 0.5f ? In(in, t * 2, both) / 2 : 1 - In(in, 2 - t * 2, both) / 2;
}

// ---- Curve

AnimationCurve::AnimationCurve(std::vector<Key> keys) : _keys(std::move(keys))
{
    // Evaluate searches by time, so the keys must be in order. The stable sort keeps keys of equal
    // time as given, which lets two of them make a jump.
    std::stable_sort(_keys.begin(), _keys.end(), [](Key const& a, Key const& b) { return a.Time < b.Time; });
}

AnimationCurve AnimationCurve::Linear(float fromTime, float fromValue, float toTime, float toValue)
{
    // Tangents are in value per unit of time. Equal times would divide by zero, so they get a flat
    // one.
    auto const slope = toTime == fromTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
    return AnimationCurve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}

AnimationCurve AnimationCurve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue)
{
    return AnimationCurve({{fromTime, fromValue, 0, 0}, {toTime, toValue, 0, 0}});
}

float AnimationCurve::Evaluate(float time) const
{
    if (_keys.empty())
        return 0;
    if (time <= _keys.front().Time)
        return _keys.front().Value;
    if (time >= _keys.back().Time)
        return _keys.back().Value;
    auto const next = std::upper_bound(
        _keys.begin(), _keys.end(), time, [](float value, Key const& key) { return value < key.Time; });
    // The time lies strictly between the first and last key here, so next is neither the beginning
    // nor the end. Its key is later than the time and the one before it is not, so the length is
    // above 0.
    auto const& a = *(next - 1);
    auto const& b = *next;
    auto const length = b.Time - a.Time;
    auto const t = (time - a.Time) / length;
    auto const t2 = t * t;
    auto const t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * length * a.OutTangent + (-2 * t3 + 3 * t2) * b.Value
        + (t3 - t2) * length * b.InTangent;
}

// ---- Tween

TweenPtr Tween::SetDelay(float seconds)
{
    _delay = seconds > 0 ? seconds : 0;
    return shared_from_this();
}

TweenPtr Tween::SetEase(Ease ease, float overshoot)
{
    _ease = ease;
    _overshoot = overshoot;
    // ApplyTime prefers a curve when there is one, so an earlier curve has to go for the ease to
    // count.
    _curve = {};
    return shared_from_this();
}

TweenPtr Tween::SetEase(AnimationCurve curve)
{
    _curve = std::move(curve);
    return shared_from_this();
}

TweenPtr Tween::SetLoops(int count, LoopKind kind)
{
    // 0 counts as one loop; a negative count plays without end.
    _loops = count == 0 ? 1 : count;
    _loopKind = kind;
    return shared_from_this();
}

TweenPtr Tween::SetOwner(Trackable const* owner)
{
    _owner = owner ? Watch(*owner) : Watch();
    return shared_from_this();
}

TweenPtr Tween::SetSnapping(bool snapsToWhole)
{
    _snapsToWhole = snapsToWhole;
    return shared_from_this();
}

TweenPtr Tween::OnStart(std::function<void()> callback)
{
    _onStart = std::move(callback);
    return shared_from_this();
}

TweenPtr Tween::OnUpdate(std::function<void()> callback)
{
    _onUpdate = std::move(callback);
    return shared_from_this();
}

TweenPtr Tween::OnComplete(std::function<void()> callback)
{
    _onComplete = std::move(callback);
    return shared_from_this();
}

float Tween::Progress() const { return _duration > 0 ? std::clamp(_elapsed / _duration, 0.f, 1.f) : 1; }

// Not a plain query: finding the owner gone ends the tween. Also true when it was over already.
bool Tween::HasLostOwner()
{
    if (_owner.IsSet() && !_owner.IsAlive())
        _isOver = true;
    return _isOver;
}

// Leaves the tween paused at its start. _hasBegun stays set, so the start value isn't read again
// and OnStart doesn't run again. A loop of -1 matches no real one, which makes the next PlayTo
// call BeginLoop. Before the first play there is no start value to write back.
void Tween::Rewind()
{
    if (_owner.IsSet() && !_owner.IsAlive())
        return;
    _isPaused = true;
    _time = 0;
    _loop = -1;
    _hasReachedEnd = false;
    if (_hasBegun)
        ApplyTime(0);
}

void Tween::Restart()
{
    Rewind();
    _isPaused = false;
    // The runner drops a tween that is over, so it has to be added again; a part is left to its
    // sequence.
    if (_isOver && !_isInSequence) {
        _isOver = false;
        _isNew = true;
        AddToScene(shared_from_this());
    }
}

void Tween::Kill() { _isOver = true; }

void Tween::Complete()
{
    if (_isOver)
        return;
    auto const self = shared_from_this();
    _time = TotalDuration();
    PlayTo(_time);
    _isOver = true;
}

void Tween::ApplyTime(float time)
{
    auto const share = _duration > 0 ? time / _duration : 1;
    Apply(_curve.IsEmpty() ? Evaluate(_ease, share, _overshoot) : _curve.Evaluate(share));
}

// Tells the runner whether to keep the tween; a paused one stays. The first step counts no time,
// so that a long frame doesn't skip the beginning.
bool Tween::Advance(float seconds)
{
    if (HasLostOwner())
        return false;
    if (_isPaused)
        return true;
    _time += _isNew ? 0 : seconds;
    _isNew = false;
    PlayTo(_time);
    return !_isOver;
}

// Puts the tween at an absolute time, delay included, forwards or backwards. With a delay of 1, a
// duration of 2 and 3 loops, time 4.5 is 3.5 after the delay: loop 1, 1.5 into it, where Yoyo
// applies 0.5. From time 7 on it holds the end of loop 2.
void Tween::PlayTo(float time)
{
    // Callbacks may kill the tween or drop the last pointer to it.
    auto const self = shared_from_this();
    auto const call = [](std::function<void()> const& callback) {
        // Runs a copy, since a callback may replace the member it was called from.
        if (auto const copy = callback)
            copy();
    };
    auto const local = time - _delay;
    // Nothing is written until the delay is over. Once begun, a time within the delay shows the
    // start instead, as after a Restart.
    if (HasLostOwner() || (local < 0 && !_hasBegun))
        return;
    if (!_hasBegun) {
        _hasBegun = true;
        Begin();
        call(_onStart);
        if (_isOver)
            return;
    }

    bool const isEndless = _loops < 0;
    bool const isFinished = !isEndless && local >= _duration * float(_loops);
    int loop = 0;
    float within = 0;
    // Dividing would give loop 3 of 3 at 0 here, so the last loop is taken at its full length.
    if (isFinished) {
        loop = _loops - 1;
        within = _duration;
    } else if (_duration > 0 && local > 0) {
        loop = int(local / _duration);
        within = local - float(loop) * _duration;
    }
    if (loop != _loop) {
        _loop = loop;
        BeginLoop();
    }
    // Stored before Yoyo turns it round, so Progress grows from 0 to 1 on the way back too.
    _elapsed = within;
    ApplyTime(_loopKind == LoopKind::Yoyo && loop % 2 == 1 ? _duration - within : within);
    if (_isOver)
        return;
    call(_onUpdate);
    if (_isOver)
        return;
    // A sequence may play a finished part again, so OnComplete runs on reaching the end and not
    // again until the time has gone back before it.
    if (!isFinished) {
        _hasReachedEnd = false;
    } else if (!std::exchange(_hasReachedEnd, true)) {
        if (!_isInSequence)
            _isOver = true; // Whoever asks in the callback finds it completed.
        call(_onComplete);
    }
}

// ---- Sequence

void Sequence::Add(float start, TweenPtr part, std::function<void()> callback)
{
    auto end = start;
    if (part) {
        // The flag makes the runner drop the part at its next Update, so that the sequence alone
        // moves it. A part that had ended becomes playable again.
        part->_isInSequence = true;
        part->_isOver = false;
        end += part->TotalDuration();
    }
    _duration = std::max(_duration, end);
    // Callbacks at one time run in the order of adding.
    auto const place = std::upper_bound(
        _items.begin(), _items.end(), start, [](float time, Item const& item) { return time < item.Start; });
    _items.insert(place, {start, std::move(part), std::move(callback)});
}

std::shared_ptr<Sequence> Sequence::Append(TweenPtr tween)
{
    // Remembered for Join: after appending 1 s at 0, a joined part of 2 s starts at 0 too, and the
    // next Append starts at 2.
    _lastStart = _duration;
    Add(_lastStart, std::move(tween), {});
    return Self();
}

std::shared_ptr<Sequence> Sequence::Join(TweenPtr tween)
{
    Add(_lastStart, std::move(tween), {});
    return Self();
}

std::shared_ptr<Sequence> Sequence::Insert(float time, TweenPtr tween)
{
    // Leaves _lastStart alone, so a later Join still goes with what was appended last.
    Add(time, std::move(tween), {});
    return Self();
}

std::shared_ptr<Sequence> Sequence::AppendInterval(float seconds)
{
    _lastStart = _duration;
    _duration += std::max(0.f, seconds);
    return Self();
}

std::shared_ptr<Sequence> Sequence::AppendCallback(std::function<void()> callback)
{
    _lastStart = _duration;
    Add(_duration, nullptr, std::move(callback));
    return Self();
}

std::shared_ptr<Sequence> Sequence::InsertCallback(float time, std::function<void()> callback)
{
    Add(time, nullptr, std::move(callback));
    return Self();
}

void Sequence::ApplyTime(float time)
{
    // Items between the last time and this one are caught up, even when a step jumps right over
    // them. No ease is applied to the time.
    auto const from = std::exchange(_played, time);
    if (time >= from) {
        for (std::size_t i = 0; i < _items.size() && !IsCompleted(); ++i) {
            auto const& item = _items[i];
            if (item.Start > time)
                break;
            if (!item.Part) {
                // A callback at 2 runs in the step from 1.9 to 2.1 and not in the next, which
                // comes from 2.1.
                if (item.Start > from) {
                    if (auto const callback = item.Callback)
                        callback();
                }
            } else if (!item.Part->_isOver
                && (item.Start + item.Part->TotalDuration() >= from || item.Part->_loops < 0)) {
                // A part that ended within the step gets a time past its end and so lands on its
                // end value: one from 1 to 2, in a step from 1.9 to 2.3, is played to 1.3.
                item.Part->PlayTo(time - item.Start);
            }
        }
        return;
    }
    // Backwards, the last ones first, so that the values of the beginning are written last.
    for (auto i = _items.size(); i-- > 0 && !IsCompleted();) {
        auto const& item = _items[i];
        // Callbacks don't run backwards, and a part that hasn't begun has written nothing to undo.
        // One that starts after the new time is put at its delay, where its own beginning is.
        if (item.Part && !item.Part->_isOver && item.Part->_hasBegun && item.Start <= from)
            item.Part->PlayTo(std::max(item.Part->_delay, time - item.Start));
    }
}

// ---- Making them

namespace {

template<typename T>
class ValueTween final : public Tween {
public:
    ValueTween(std::function<T()> get, T to, float seconds, std::function<void(T)> set)
        : Tween(seconds), _get(std::move(get)), _to(to), _set(std::move(set))
    {
    }

protected:
    // Read on the first play and not on creation, so a part of a sequence starts from what earlier
    // parts have left.
    void Begin() override { _from = _get(); }
    void Apply(float share) override
    {
        // The exact end value, whatever the rounding.
        if (share == 0)
            _set(Snapped(_from));
        else if (share == 1)
            _set(Snapped(_to));
        else if constexpr (std::is_same_v<T, double>)
            _set(_from + (_to - _from) * double(share));
        else
            _set(Snapped(Mix(_from, _to, share)));
    }

private:
    static float Mix(float a, float b, float t) { return Lerp(a, b, t); }
    static double Mix(double a, double b, float t) { return a + (b - a) * double(t); }
    static Vec2 Mix(Vec2 a, Vec2 b, float t) { return Lerp(a, b, t); }
    static Vec3 Mix(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
    static Color Mix(Color const& a, Color const& b, float t) { return Lerp(a, b, t); }
    float Snapped(float value) const { return Snap(value); }
    Vec2 Snapped(Vec2 value) const { return {Snap(value.X), Snap(value.Y)}; }
    template<typename U>
    U Snapped(U const& value) const
    {
        return value;
    }

    std::function<T()> _get;
    T _from{};
    T _to;
    std::function<void(T)> _set;
};

// With an owner, PlayTo stops before the getter or setter once that owner is gone. The node and
// graphic tweens below need this, as their lambdas hold the bare pointer.
template<typename T>
TweenPtr Start(Trackable const* owner, std::function<T()> get, T to, float seconds, std::function<void(T)> set)
{
    TweenPtr const tween = std::make_shared<ValueTween<T>>(std::move(get), to, seconds, std::move(set));
    if (owner)
        tween->SetOwner(owner);
    AddToScene(tween);
    return tween;
}

template<typename T>
TweenPtr StartFrom(T from, T to, float seconds, std::function<void(T)> set)
{
    return Start<T>(nullptr, [from] { return from; }, to, seconds, std::move(set));
}

class JumpTween final : public Tween {
public:
    JumpTween(Node* node, Vec2 to, float height, int jumps, float seconds)
        : Tween(seconds), _node(node), _to(to), _height(height), _jumps(std::max(1, jumps))
    {
    }

protected:
    void Begin() override { _from = _node->AnchoredPosition(); }
    void Apply(float share) override
    {
        if (!_node)
            return;
        // The share of the current hop. With 2 jumps, a share of 0.25 is halfway through the
        // first, and 4 * height * 0.5 * 0.5 is the full height.
        auto const within = std::fmod(share * float(_jumps), 1.f);
        auto position = Lerp(_from, _to, share);
        if (share < 1)
            position.Y += 4 * _height * within * (1 - within);
        _node->SetAnchoredPosition(position);
    }

private:
    Handle<Node> _node;
    Vec2 _from;
    Vec2 _to;
    float _height;
    int _jumps;
};

}

namespace Tweens {

TweenPtr Value(float from, float to, float seconds, std::function<void(float)> set)
{
    return StartFrom(from, to, seconds, std::move(set));
}
TweenPtr DoubleValue(double from, double to, float seconds, std::function<void(double)> set)
{
    return StartFrom(from, to, seconds, std::move(set));
}
TweenPtr Value(Vec2 from, Vec2 to, float seconds, std::function<void(Vec2)> set)
{
    return StartFrom(from, to, seconds, std::move(set));
}
TweenPtr Value(Color from, Color to, float seconds, std::function<void(Color)> set)
{
    return StartFrom(from, to, seconds, std::move(set));
}

TweenPtr To(std::function<float()> get, std::function<void(float)> set, float to, float seconds)
{
    return Start<float>(nullptr, std::move(get), to, seconds, std::move(set));
}

TweenPtr AnchoredPosition(Node* node, Vec2 to, float seconds)
{
    return Start<Vec2>(
        node, [node] { return node->AnchoredPosition(); }, to, seconds,
        [node](Vec2 value) { node->SetAnchoredPosition(value); });
}

TweenPtr AnchoredX(Node* node, float to, float seconds)
{
    return Start<float>(
        node, [node] { return node->AnchoredPosition().X; }, to, seconds,
        [node](float value) { node->SetAnchoredX(value); });
}

TweenPtr AnchoredY(Node* node, float to, float seconds)
{
    return Start<float>(
        node, [node] { return node->AnchoredPosition().Y; }, to, seconds,
        [node](float value) { node->SetAnchoredY(value); });
}

TweenPtr LocalY(Node* node, float to, float seconds)
{
    return Start<float>(
        node, [node] { return node->LocalPosition().Y; }, to, seconds,
        [node](float value) { node->SetLocalPosition({node->LocalPosition().X, value}); });
}

TweenPtr SizeDelta(Node* node, Vec2 to, float seconds)
{
    return Start<Vec2>(
        node, [node] { return node->SizeDelta(); }, to, seconds, [node](Vec2 value) { node->SetSizeDelta(value); });
}

TweenPtr Scale(Node* node, float to, float seconds) { return Scale(node, Vec3{to, to, to}, seconds); }

TweenPtr Scale(Node* node, Vec3 to, float seconds)
{
    return Start<Vec3>(
        node, [node] { return node->LocalScale(); }, to, seconds, [node](Vec3 value) { node->SetLocalScale(value); });
}

TweenPtr Rotation(Node* node, float toDegrees, float seconds)
{
    // Angles are mixed as plain numbers, not the shorter way round: from 350 to 10 turns back
    // through 340 degrees.
    return Start<float>(
        node, [node] { return node->EulerAngles().Z; }, toDegrees, seconds,
        [node](float value) { node->SetRotation(value); });
}

TweenPtr Fade(Graphic* graphic, float toAlpha, float seconds)
{
    return Start<float>(
        graphic, [graphic] { return graphic->Color().A; }, toAlpha, seconds,
        [graphic](float value) { graphic->SetAlpha(value); });
}

TweenPtr Fade(CanvasGroup* group, float toAlpha, float seconds)
{
    return Start<float>(
        group, [group] { return group->Alpha(); }, toAlpha, seconds, [group](float value) { group->SetAlpha(value); });
}

TweenPtr ColorTo(Graphic* graphic, Color to, float seconds)
{
    return Start<Color>(
        graphic, [graphic] { return graphic->Color(); }, to, seconds,
        [graphic](Color value) { graphic->SetColor(value); });
}

TweenPtr Jump(Node* node, Vec2 to, float height, int jumps, float seconds)
{
    TweenPtr const tween = std::make_shared<JumpTween>(node, to, height, jumps, seconds);
    tween->SetOwner(node);
    AddToScene(tween);
    return tween;
}

SequencePtr NewSequence()
{
    auto const sequence = std::make_shared<Sequence>();
    // It is handed to the runner while still empty, so its parts belong in it before the next
    // Update, which may already play it.
    AddToScene(sequence);
    return sequence;
}

}

// ---- Runner

void TweenRunner::Update(float seconds)
{
    // New tweens join before the walk, because its callbacks may start others and erase_if can't
    // have its vector grow.
    _tweens.insert(_tweens.end(), std::make_move_iterator(_added.begin()), std::make_move_iterator(_added.end()));
    _added.clear();
    std::erase_if(_tweens, [&](TweenPtr const& tween) {
        if (tween->_isInSequence)
            return true; // The sequence moves it.
        try {
            return !tween->Advance(seconds);
        } catch (...) {
            // The tween that threw is dropped; the others still get their step.
            ReportUnhandled("A tween's step");
            return true;
        }
    });
    for (auto const& tween : _tweens) {
        // An endless tween keeps the frames coming by what it draws, and doesn't while it is hidden.
        bool const isEndless = tween->_hasBegun && tween->_loops < 0 && !CachedCast<Sequence>(*tween);
        if (!tween->IsPlaying() || isEndless)
            continue;
        // With a delay of 2 and 0.5 passed, the next frame is needed within 1.5 s; once the delay
        // is over this is 0. Endless sequences still get here.
        FramePacer::WakeWithin(std::max(0.f, tween->_delay - tween->_time));
    }
}

}
