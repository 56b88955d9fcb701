/*
 * Animates properties of nodes by named states, each a list of tracks. Play looks up a state,
 * stops the running sequence and builds a new one with a tween per track, reading and writing
 * values through Get and Set. SetFlag turns a changed flag into a call of Play, and OnEnable plays
 * the start state. The tables at the end make states and tracks settable from templates.
 */
#include "Stage/StateAnimator.h"

#include "Core/EnumNames.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"

#include <algorithm>

namespace Lark::Stage {

namespace {

// Must pick the same component as Set, or a tween would start from the value of one and write to
// another. A canvas group goes before a graphic. With no fitting component this gives 1.
float Get(Node* node, StateAnimator::Property property)
{
    using enum StateAnimator::Property;
    switch (property) {
    case X:
        return node->AnchoredPosition().X;
    case Y:
        return node->AnchoredPosition().Y;
    case Width:
        return node->Width();
    case Height:
        return node->Height();
    case Scale:
        // Only X is read, so a node scaled unevenly starts from its horizontal scale.
        return node->LocalScale().X;
    case Rotation:
        return node->EulerAngles().Z;
    case Alpha:
        if (auto const group = node->GetComponent<CanvasGroup>())
            return group->Alpha();
        if (auto const graphic = node->GetComponent<Graphic>())
            return graphic->Color().A;
        return 1;
    case FillAmount:
        if (auto const image = node->GetComponent<Image>())
            return image->FillAmount();
        if (auto const arc = node->GetComponent<Arc>())
            return arc->FillAmount();
        return 1;
    }
    return 0;
}

// Does nothing for Alpha or FillAmount when the node has no component that carries them.
void Set(Node* node, StateAnimator::Property property, float value)
{
    using enum StateAnimator::Property;
    switch (property) {
    case X:
        node->SetAnchoredX(value);
        break;
    case Y:
        node->SetAnchoredY(value);
        break;
    case Width:
        node->SetWidth(value);
        break;
    case Height:
        node->SetHeight(value);
        break;
    case Scale:
        node->SetLocalScale(value);
        break;
    case Rotation:
        node->SetRotation(value);
        break;
    case Alpha:
        if (auto const group = node->GetComponent<CanvasGroup>())
            group->SetAlpha(value);
        else if (auto const graphic = node->GetComponent<Graphic>())
            graphic->SetAlpha(value);
        break;
    case FillAmount:
        if (auto const image = node->GetComponent<Image>())
            image->SetFillAmount(value);
        else if (auto const arc = node->GetComponent<Arc>())
            arc->SetFillAmount(value);
        break;
    }
}

}

bool StateAnimator::Play(std::string_view name)
{
    auto const state =
        std::find_if(States.begin(), States.end(), [name](State const& state) { return state.Name == name; });
    // Returns before Stop, so an unknown name leaves the running animation alone.
    if (state == States.end())
        return false;
    Stop();
    _current = name;
    _sequence = Tweens::NewSequence();
    for (auto const& track : state->Tracks) {
        // A track without a node is skipped, and the others still play.
        if (!track.Node)
            continue;
        auto const node = track.Node.Get();
        auto const property = track.Property;
        // Applied at once, not after the delay: with From 0 and Delay 0.2 the node already shows 0
        // while it waits.
        if (track.From)
            Set(node, property, *track.From);
        auto const from = track.From;
        // Tracks overlap freely, each placed by its own delay: one with Delay 0.2 and Duration 0.1
        // ends at 0.3. The lambdas hold copies, as they outlive this loop.
        _sequence->Insert(track.Delay,
            Tweens::To([=] { return from ? *from : Get(node, property); },
                [=](float value) { Set(node, property, value); }, track.To, track.Duration)
                ->SetEase(track.Ease)
                ->SetOwner(node));
    }
    _sequence->SetOwner(this);
    _sequence->SetLoops(state->Repeats ? Tween::Endless : 1);
    // The event is copied, so the callback doesn't reach into States, which may have changed by
    // then.
    _sequence->OnComplete([end = state->OnEnd] { end(); });
    return true;
}

// Can be called when nothing plays. Keeps _current, so Current still names the last state played.
void StateAnimator::Stop()
{
    if (_sequence)
        _sequence->Kill();
    _sequence = nullptr;
}

// A flag never set counts as false, so clearing it first is no change and plays nothing.
bool StateAnimator::GetFlag(std::string const& name) const
{
    auto const found = _flags.find(name);
    return found != _flags.end() && found->second;
}

void StateAnimator::SetFlag(std::string const& name, bool value)
{
    if (GetFlag(name) == value)
        return;
    // Stored before Play, so that whatever Play sets off reads the new value.
    _flags[name] = value;
    auto const when = (value ? "" : "!") + name;
    for (auto const& state : States) {
        // Clearing "selected" looks for "!selected". Only the first match plays; with no match the
        // running animation goes on.
        if (state.When == when) {
            Play(state.Name);
            return;
        }
    }
}

void StateAnimator::OnEnable()
{
    if (!StartState.empty())
        Play(StartState);
}

// The argument only selects the overload; its value is ignored.
EnumNames const& NamesOf(StateAnimator::Property)
{
    using enum StateAnimator::Property;
    static EnumNames const names{{"X", X}, {"Y", Y}, {"Width", Width}, {"Height", Height}, {"Scale", Scale},
        {"Rotation", Rotation}, {"Alpha", Alpha}, {"FillAmount", FillAmount}};
    return names;
}

MemberTable const& StateAnimator::Track::Members()
{
    static auto const table = MemberTable::Of<Track>({
        Field<&Track::Node>(),
        Field<&Track::Property>(),
        Field<&Track::From>(),
        Field<&Track::To>(),
        Field<&Track::Delay>(),
        Field<&Track::Duration>(),
        Field<&Track::Ease>(),
    });
    return table;
}

MemberTable const& StateAnimator::State::Members()
{
    static auto const table = MemberTable::Of<State>({
        Field<&State::Name>(),
        Field<&State::When>(),
        Field<&State::Repeats>(),
        Field<&State::Tracks>(),
        Field<&State::OnEnd>(),
    });
    return table;
}

// The handler is named explicitly because templates say "Play", not "Handle_Play". Flags are
// absent, so they are set from code.
MemberTable const& StateAnimator::Members()
{
    static auto const table = MemberTable::Of<StateAnimator>({
        Field<&StateAnimator::States>(),
        Field<&StateAnimator::StartState>(),
        Handler<&StateAnimator::Handle_Play>("Play"),
    });
    return table;
}

// The initializer does the registering during static initialization, with no call needed
// elsewhere.
static ComponentType const Registered = ComponentType::Add<StateAnimator>("StateAnimator");

}
