/*
 * Plays the part of a golfer's fingers on the simulated phone. What the screen reader finds is
 * narrowed by Reachable to what nothing covers, and then tapped. All choices come from one seeded
 * generator, so their number and order decide what a run does.
 */
#include "Lark/Whole/Hands.h"

#include <algorithm>

#include <fmt/format.h>

#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Text/InputField.h"

namespace Lark::Testing {

using namespace Stage;
using ScreenReader::Seen;

namespace {

// Among ordinary texts are a number too large for 64 bits, markup with a placeholder, signs used
// in paths, an emoji of several code points and a very long word.
std::string const Inputs[] = {"a", "Henrik", "7", "+2,3", "99999999999999999999", "-1", " ", "<b>{0}", "%/../'\"",
    "Åsa 🏌️‍♀️", std::string(300, 'W')};

}

void Hands::Tell(std::string const& deed)
{
    if (std::getenv("LARK_TEST_STEPS"))
        fmt::print(stderr, "{}\n", deed);
}

// Takes up to `count` at random that a finger can reach.
std::vector<Seen> Hands::Reachable(std::vector<Seen> found, size_t count)
{
    std::vector<Seen> reachable;
    while (!found.empty() && reachable.size() < count) {
        auto const chosen = found.begin() + Below(found.size());
        if (!ScreenReader::FindCover(_phone.GetScene(), *chosen))
            reachable.push_back(*chosen);
        // What has been drawn is removed whether it was covered or not, so nothing is drawn twice
        // and the loop ends.
        found.erase(chosen);
    }
    return reachable;
}

bool Hands::CanReachAnything() { return !Reachable(ScreenReader::FindTappable(_phone.GetScene()), 1).empty(); }

void Hands::TapOn(Seen const& seen)
{
    Tell("tap " + seen.Node->Path());
    ++_tapCounts[seen.Node->Path()];
    _phone.Tap(seen.Area.Center());
    auto const selected = _phone.GetScene().GetInput().Selected();
    // Three times in four a selected field is filled in: half of these with a plain name, the
    // others with any of Inputs.
    if (selected && selected->GetComponent<InputField>() && Below(4) > 0)
        _phone.Type(Below(2) == 0 ? "Sam" : AnyOf(Inputs));
}

bool Hands::TapOn(std::string const& place)
{
    auto found = ScreenReader::FindNodes(_phone.GetScene(), place);
    if (found.empty())
        found = ScreenReader::FindText(_phone.GetScene(), place);
    auto const reachable = Reachable(std::move(found), 1);
    if (!reachable.empty())
        TapOn(reachable.front());
    return !reachable.empty();
}

void Hands::TapSomething()
{
    auto const found = Reachable(ScreenReader::FindTappable(_phone.GetScene()), 3);
    if (found.empty())
        return GoBack();
    // A path not seen before is entered with a count of 0 and so wins. Of three places tapped 4, 0
    // and 2 times, the second is taken.
    TapOn(std::ranges::min(found, {}, [this](Seen const& seen) { return _tapCounts[seen.Node->Path()]; }));
}

void Hands::DragSomewhere()
{
    Tell("drag");
    // Drawn in a statement of its own, since C++ doesn't fix the order in which arguments are
    // evaluated, and a seed should give the same drag everywhere.
    auto const from = AnyPoint();
    _phone.Drag(from, AnyPoint(), 4);
}

void Hands::TypeSomething()
{
    auto const& text = AnyOf(Inputs);
    Tell("type " + text.substr(0, 30));
    _phone.Type(text);
    if (Below(2) == 0)
        _phone.PressReturn();
}

void Hands::GoBack()
{
    Tell("back");
    _phone.PressBack();
}

void Hands::Pause()
{
    Tell("wait");
    _phone.Wait(1);
}

}
