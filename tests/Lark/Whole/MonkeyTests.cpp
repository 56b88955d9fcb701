#include <cstdlib>
#include <random>

#include "Core/DateTime.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Whole/Tour.h"
#include "Stage/Scene.h"
#include "Stage/ScreenReader.h"

using namespace Lark;
using namespace Lark::Stage;

namespace {

int Setting(char const* name, int fallback)
{
    auto const value = std::getenv(name);
    return value ? std::atoi(value) : fallback;
}

// Uses the application at random. A crash, a hang or a logged exception fails the test.
struct Monkey : Testing::Tour {
    void Act()
    {
        struct Action {
            int Weight;
            std::string (Monkey::*Do)(); // Tells what it did.
        };
        static constexpr Action actions[] = {{640, &Monkey::TapSomething}, {100, &Monkey::DragSomewhere},
            {60, &Monkey::TypeSomething}, {60, &Monkey::GoBack}, {70, &Monkey::Pause}, {40, &Monkey::Jump},
            {15, &Monkey::SwitchNetwork}, {10, &Monkey::LookAway}, {3, &Monkey::StartAgain}, {2, &Monkey::Leave}};
        int chance = Below(1000);
        for (auto const& action : actions) {
            if ((chance -= action.Weight) >= 0)
                continue;
            auto const route = OpenRoute();
            auto const deed = (this->*action.Do)();
            if (std::getenv("LARK_TEST_STEPS"))
                fmt::print(stderr, "{}: {}\n", route, deed);
            Step(Below(4) == 0 ? 1 : 12); // Sometimes before an answer has come or a sheet has closed.
            return;
        }
    }

    std::mt19937 Random;

private:
    int Below(size_t limit) { return int(Random() % limit); }
    Vec2 AnyPoint() { return {float(Below(1080)), float(Below(1920))}; }

    std::string TapSomething()
    {
        for (auto found = ScreenReader::FindTappable(GetScene()); !found.empty();) {
            auto const chosen = found.begin() + Below(found.size());
            if (!ScreenReader::FindCover(GetScene(), *chosen)) {
                auto const path = chosen->Node->Path();
                Tap(chosen->Area.Center());
                return "tap " + path;
            }
            found.erase(chosen);
        }
        return GoBack();
    }

    std::string DragSomewhere()
    {
        auto const from = AnyPoint();
        Drag(from, AnyPoint(), 4);
        return "drag";
    }

    std::string TypeSomething()
    {
        static std::string const texts[] = {"a", "Henrik", "7", "+2,3", "99999999999999999999", "-1", " ", "<b>{0}",
            "%/../'\"", "Åsa 🏌️‍♀️", std::string(300, 'W')};
        auto const& text = texts[Below(std::size(texts))];
        Type(text);
        if (Below(2) == 0)
            PressReturn();
        return "type " + text;
    }

    std::string GoBack()
    {
        PressBack();
        return "back";
    }

    std::string Pause()
    {
        Wait(1);
        return "wait";
    }

    std::string Jump()
    {
        Server.Restore();
        _isOffline = false;
        if (!IsSignedIn()) {
            SignIn();
            return "sign in";
        }
        auto const& route = Routes[Below(Routes.size())];
        Prepare(route);
        Shell::Router::Next(UriOf(route));
        return "open " + UriOf(route);
    }

    std::string SwitchNetwork()
    {
        _isOffline = !_isOffline;
        _isOffline ? Server.Disconnect() : Server.Restore();
        return _isOffline ? "offline" : "online";
    }

    std::string LookAway()
    {
        SetFocus(false);
        AdvanceClock(TimeSpan::FromSeconds(Below(120)));
        SetFocus(true);
        return "look away";
    }

    std::string StartAgain()
    {
        Restart();
        return "restart";
    }

    std::string Leave()
    {
        SignOut();
        return "sign out";
    }

    bool _isOffline = false;
};

}

// For a long run: LARK_SEED=7 LARK_ACTIONS=5000. LARK_TEST_STEPS=1 prints every action.
TEST_CASE_FIXTURE(Monkey, "A monkey breaks nothing")
{
    Random.seed(unsigned(Setting("LARK_SEED", 1)));
    for (int count = Setting("LARK_ACTIONS", 200); count > 0; --count)
        Act();
}
