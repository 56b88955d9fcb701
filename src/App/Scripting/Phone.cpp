/*
 * Plays the user of the running application, one frame at a time on a steered clock. Run picks a
 * method by the verb; it checks its arguments, waits for the place it needs, feeds the input and
 * lets frames pass. The waits go through NextFrame, which also drives OnTick and, by way of
 * RunFrame, the film. PassUntil measures time on the steered clock, while WaitUntil adds real time
 * for answers from outside. An empty Failure means success.
 */
#include "App/Scripting/Phone.h"

#include "App/Scripting/Golfers.h"
#include "Core/MainLoop.h"
#include "Device/Lifecycle.h"
#include "Device/Preferences.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/AppVersionManager.h"
#include "Lark/Social/Screens/HomeSuggestions.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/Input/Input.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <utility>

namespace Lark::App {

using namespace Stage;
using ScreenReader::Seen;

namespace {

constexpr double SecondsPerFrame = 1.0 / 60;
constexpr int FramesPerTick = 6;
constexpr double FastSeconds = 10; // Of a wait. After them the clock runs no faster than a real one.
constexpr double AnswerSeconds = 5; // How long a touch waits for requests under way.
constexpr double DoubleTapGap = 0.1;
constexpr float ReferenceWidth = 1080; // Distances are given for a screen of this width.

// Real time, after which whatever a step waits for counts as missing.
std::chrono::duration<double> Patience()
{
    // A text that is no number counts as 0. Even then WaitUntil runs through its fast part.
    auto const seconds = std::getenv("LARK_PATIENCE");
    return std::chrono::duration<double>(seconds ? std::atof(seconds) : 30);
}

std::string Quote(std::string const& text) { return "\"" + text + "\""; }

Failure NeedsPlace(Step const& step) { return step.Verb() + " needs a text in quotation marks or the name of a node"; }

// Whether the text has the part without cutting a number in two: "Hole 4" has "4", but "14.2" has not.
bool HasPart(std::string const& text, std::string const& part)
{
    // At position 0 the "at - 1" below wraps round to the largest number, which the comparison
    // with the size turns down.
    auto const isDigit = [&](std::size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
    // A point, comma or colon belongs to a number only between two digits, so the full stop in
    // "Hole 4." doesn't.
    auto const isInNumber = [&](std::size_t at) {
        return isDigit(at)
            || (at < text.size() && std::string_view(".,:").find(text[at]) != std::string_view::npos && isDigit(at - 1)
                && isDigit(at + 1));
    };
    // A cut lies between two characters of the same number. Looking for "2" in "14.2", the point
    // before it and the 2 itself both belong, so this is no match.
    auto const cutsNumber = [&](std::size_t at) { return at > 0 && isInNumber(at - 1) && isInNumber(at); };
    // A rejected match doesn't end the search: in "14, 4" the first 4 is part of 14, but the
    // second stands alone.
    for (auto at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) {
        if (!cutsNumber(at) && !cutsNumber(at + part.size()))
            return true;
    }
    return false;
}

// Covered or not, in reading order: a scrolled list has its rows in another one.
std::vector<Seen> FindAll(Scene& scene, Place const& place)
{
    auto found = place.IsText ? ScreenReader::FindText(scene, place.Text) : ScreenReader::FindNodes(scene, place.Text);
    if (place.IsText && !place.Text.starts_with("icon:"))
        std::erase_if(found, [&](Seen const& seen) { return !HasPart(ScreenReader::Read(scene, seen), place.Text); });
    // Y grows upwards, hence the minus. Rounding to steps of 20 puts slightly uneven neighbours in
    // one row: centres at 508 and 495 both give 25 and are ordered from left to right, while 480
    // gives 24 and comes later.
    std::ranges::stable_sort(found, {},
        [](Seen const& seen) { return std::pair(-std::lround(seen.Area.Center().Y / 20), seen.Area.Left()); });
    return found;
}

std::optional<Vec2> TakeDirection(Step& step)
{
    constexpr std::pair<std::string_view, Vec2> Directions[] = {
        {"up", {0, 1}}, {"down", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}};
    for (auto const& [name, direction] : Directions) {
        if (step.Take(name))
            return direction;
    }
    return std::nullopt;
}

}

Phone::Phone(Application& application) : _application(application), _scene(application.GetScene())
{
    // From here on time is counted in frames, so a wait can go by faster than in reality.
    MainLoop::SteerClock(SecondsPerFrame);
}

Failure Phone::Run(Step step)
{
    // Verbs that share a method are told apart there by asking the step for its verb again.
    constexpr std::pair<std::string_view, Failure (Phone::*)(Step&)> Actions[] = {
        {"start", &Phone::Start},
        {"open", &Phone::OpenRoute},
        {"signin", &Phone::SignIn},
        {"background", &Phone::SetFocus},
        {"foreground", &Phone::SetFocus},
        {"tap", &Phone::Tap},
        {"doubletap", &Phone::Tap},
        {"hold", &Phone::Tap},
        {"drag", &Phone::Drag},
        {"fling", &Phone::Drag},
        {"pinch", &Phone::Pinch},
        {"type", &Phone::Type},
        {"copy", &Phone::Copy},
        {"paste", &Phone::Type},
        {"key", &Phone::PressKey},
        {"wait", &Phone::Wait},
        {"gone", &Phone::Gone},
        {"reads", &Phone::Reads},
        {"shot", &Phone::Shot},
        {"film", &Phone::StartFilm},
        {"print", &Phone::Print},
    };
    for (auto const& [verb, action] : Actions) {
        if (verb == step.Verb())
            return (this->*action)(step);
    }
    return "there is no step " + step.Verb();
}

// ---- Time

void Phone::RunFrame()
{
    _scene.Step();
    // The film ends itself: dropping it saves the pictures. StartFilm makes sure of a renderer
    // before there is a film, so the pointer is set here.
    if (_film && !_film->Record(*_renderer, _scene))
        _film.reset();
    // Without this the clock would run away from servers and other threads.
    if (MainLoop::HasOutsideWork())
        MainLoop::SleepUntilPost(SecondsPerFrame);
}

void Phone::RunTick()
{
    // These frames bypass NextFrame, so OnTick isn't called and the count of the current tick
    // stays as it was.
    for (int i = 0; i < FramesPerTick; ++i)
        RunFrame();
}

void Phone::NextFrame()
{
    RunFrame();
    // Counts from 0 to 5, so OnTick comes after every sixth frame, about ten times a second on the
    // steered clock.
    _framesOfTick = (_framesOfTick + 1) % FramesPerTick;
    if (_framesOfTick == 0 && OnTick)
        OnTick();
}

void Phone::Pass(double seconds)
{
    PassUntil([] { return false; }, seconds);
}

bool Phone::PassUntil(Condition const& isDone, double seconds)
{
    // Half a frame less keeps rounding errors from adding a frame. For 0.1 seconds the end is at
    // 0.0917: five frames reach 0.083, the sixth 0.1, and that is enough.
    auto const end = MainLoop::Now() + seconds - SecondsPerFrame / 2;
    // The condition comes before the time, so one that already holds costs no frame, and one met
    // by the last frame still counts.
    while (!isDone()) {
        if (MainLoop::Now() >= end)
            return false;
        NextFrame();
    }
    return true;
}

// Nothing here knows that a push or an event is on its way, so only real time can tell that none will come.
bool Phone::WaitUntil(Condition const& isDone)
{
    // The deadline is set before the fast part, so its real time counts too. That part may run for
    // ten seconds of the steered clock, up to 600 frames. Only if it fails is each further frame
    // preceded by a real pause.
    auto const deadline = std::chrono::steady_clock::now() + Patience();
    if (PassUntil(isDone, FastSeconds))
        return true;
    while (std::chrono::steady_clock::now() < deadline) {
        MainLoop::SleepUntilPost(SecondsPerFrame);
        NextFrame();
        if (isDone())
            return true;
    }
    return false;
}

// Until nothing has moved for a while. What never rests, like a loading screen, is taken as it is.
void Phone::Settle()
{
    int still = 0;
    auto drawn = _scene.DrawnFrames();
    PassUntil(
        [&] {
            // A drawn frame or outside work starts the count again. Eleven quiet checks are
            // needed, and as the first comes before any frame, a screen at rest takes ten frames.
            still = drawn == _scene.DrawnFrames() && !MainLoop::HasOutsideWork() ? still + 1 : 0;
            drawn = _scene.DrawnFrames();
            return still > 10;
        },
        3);
}

// ---- The application

Failure Phone::WaitForStart()
{
    // One frame goes first, because a splash screen that can't be found counts as gone.
    NextFrame();
    bool const hasStarted = WaitUntil([this] {
        auto const splash = _scene.Find("AppCanvas/SplashCanvas");
        return !splash || !splash->IsActiveInHierarchy();
    });
    return hasStarted ? "" : "the splash screen doesn't go away";
}

Failure Phone::Start(Step& step) { return step.IsAtEnd() ? WaitForStart() : "start takes no arguments"; }

Failure Phone::Open(std::string const& route)
{
    return _application.Open(route) ? WaitForStart() : "there is no screen " + route;
}

Failure Phone::OpenRoute(Step& step)
{
    auto const route = step.TakeText();
    return route && step.IsAtEnd() ? Open(*route) : "open needs a route or a link";
}

Failure Phone::SignIn(Step& step)
{
    auto const name = step.TakeText();
    auto const password = step.TakeText().value_or(Golfers::Password());
    if (!name || !step.IsAtEnd())
        return "signin needs a golfer, and may have a password";
    // The name is looked up before any waiting, so a wrong one fails at once.
    auto const account = Golfers::FindAccount(*name);
    if (!account)
        return "no golfer, or more than one, is called " + *name;
    if (auto failure = WaitForStart(); !failure.empty())
        return failure;

    auto& session = Services::Need<Api::ISession>();
    // A session left from earlier is ended first, and the screen comes to rest before the new
    // login.
    if (session.Data().IsValid()) {
        auto const logOut = session.LogOut();
        if (!WaitUntil([&] { return logOut.IsCompleted(); }))
            return "the former golfer isn't signed out";
        Settle();
    }
    // Both have to be settled before the login, or the prompts could cover the home screen that
    // the next steps want to touch.
    Services::Need<Shell::AppVersionManager>().SkipWhatsNew();
    Device::Preferences::Get().SetInt(Social::SkipHomePromptsKey, 1);
    Device::Preferences::Get().Save();
    auto const login = session.Login(*account, password);
    // The result may be read only once the login has completed.
    if (!WaitUntil([&] { return login.IsCompleted(); }))
        return "the server doesn't answer";
    if (login.Value().HasError())
        return *account + " can't sign in: " + login.Value().Error()->ToString();
    // A completed login isn't enough: the application must report itself ready and the router must
    // have moved on from "/main".
    bool const isReady = WaitUntil([] {
        return Services::Need<Shell::AppManager>().IsAppReady()
            && Shell::Router::History().GetLatestEntry().Uri != "/main";
    });
    Settle();
    return isReady ? "" : "the golfer's data doesn't load";
}

Failure Phone::SetFocus(Step& step)
{
    bool const isInBackground = step.Verb() == "background";
    if (!step.IsAtEnd())
        return step.Verb() + " takes no arguments";
    // The exchange stores the new state and yields the old one. If they are equal, nothing is sent
    // to the application.
    if (std::exchange(_isInBackground, isInBackground) == isInBackground)
        return "Lark is in the " + step.Verb() + " already";
    Device::Lifecycle::Get().OnFocus(!isInBackground);
    NextFrame();
    return {};
}

// ---- Looking

Phone::Found Phone::Find(Place const& place, FindCover findCover)
{
    Failure problem = Quote(place.Text) + " doesn't show";
    // The index counts only matches that aren't covered. With index 1 and three matches, the first
    // of them covered, the third is the one found.
    auto skipped = place.Index;
    for (auto const& seen : FindAll(_scene, place)) {
        // Each covered match replaces the message, so if none fits, the last cover is named rather
        // than a text that doesn't show.
        if (auto const cover = findCover(_scene, seen))
            problem = Quote(place.Text) + " is covered by " + cover->Path();
        else if (skipped-- == 0)
            return {.Seen = seen};
    }
    return {.Problem = problem};
}

Failure Phone::Wait(Step& step)
{
    if (auto const seconds = step.TakeNumber()) {
        Pass(*seconds);
        return step.IsAtEnd() ? "" : "wait needs either seconds or a place";
    }
    auto const place = step.TakePlace();
    if (!place || !step.IsAtEnd())
        return NeedsPlace(step);
    Found found;
    // The last attempt stays in found. Its problem is empty on success and otherwise tells what
    // was wrong when time ran out.
    WaitUntil([&] {
        found = Find(*place, ScreenReader::FindVisibleCover);
        return found.Seen.has_value();
    });
    return found.Problem;
}

Failure Phone::Gone(Step& step)
{
    auto const place = step.TakePlace();
    if (!place || !step.IsAtEnd())
        return NeedsPlace(step);
    // Covered matches count as showing. Index 0 wants none left, index 1 at most one.
    bool const isGone = WaitUntil([&] { return FindAll(_scene, *place).size() <= place->Index; });
    return isGone ? "" : Quote(place->Text) + " still shows";
}

Failure Phone::Reads(Step& step)
{
    auto const place = step.TakePlace();
    auto const wanted = step.TakeText();
    if (!place || !wanted || !step.IsAtEnd())
        return "reads needs the name of a node and a text in quotation marks";
    Failure failure;
    WaitUntil([&] {
        auto const found = Find(*place, ScreenReader::FindVisibleCover);
        failure = found.Problem;
        // When nothing is found, the wanted text stands in for the read one, so the comparison
        // holds and the problem from Find is kept.
        if (auto const text = found.Seen ? ScreenReader::Read(_scene, *found.Seen) : *wanted; text != *wanted)
            failure = Quote(place->Text) + " reads " + Quote(text) + ", not " + Quote(*wanted);
        return failure.empty();
    });
    return failure;
}

Failure Phone::Print(Step& step)
{
    if (!step.IsAtEnd())
        return "print takes no arguments";
    // At rest, the description doesn't catch a screen halfway through a change.
    Settle();
    std::fputs(ScreenReader::Describe(_scene).c_str(), stdout);
    std::fflush(stdout);
    return {};
}

// ---- Fingers and keys

Failure Phone::WaitToTouch(Place const& place, Vec2& point)
{
    if (_isInBackground)
        return "Lark is in the background";
    Found found;
    // Something like an event stream may never end, so after five seconds on the steered clock
    // outside work no longer holds up the touch.
    auto const lastAnswer = MainLoop::Now() + AnswerSeconds;
    // The exchange keeps the new centre and compares it with that of the check before: at 300,
    // 320, 320 the third check passes. A place that never rests is touched at its last centre when
    // patience runs out, since only a missing or covered one leaves a problem.
    WaitUntil([&] {
        found = Find(place, ScreenReader::FindCover);
        // What still moves, or what an answer is about to replace, would be gone before the finger lifts.
        return found.Seen && std::exchange(point, found.Seen->Area.Center()) == found.Seen->Area.Center()
            && (!MainLoop::HasOutsideWork() || MainLoop::Now() > lastAnswer);
    });
    _scene.GetInput().ForgetLastTap(); // This touch is meant, however soon it follows the last.
    return found.Problem;
}

void Phone::Press(Vec2 point, double seconds)
{
    _scene.GetInput().PointerDown(0, point);
    Pass(seconds);
    _scene.GetInput().PointerUp(0, point);
}

Failure Phone::Tap(Step& step)
{
    auto const place = step.TakePlace();
    if (!place || !step.IsAtEnd())
        return NeedsPlace(step);
    Vec2 point;
    if (auto failure = WaitToTouch(*place, point); !failure.empty())
        return failure;
    // A hold lasts a second, a tap a single frame.
    Press(point, step.Verb() == "hold" ? 1 : SecondsPerFrame);
    if (step.Verb() == "doubletap") {
        // The second press follows after six frames, at the same point and without another search.
        Pass(DoubleTapGap);
        Press(point, SecondsPerFrame); // On whatever is there by now.
    }
    // Two frames let the application react before the next step looks at it.
    Pass(2 * SecondsPerFrame);
    return {};
}

Failure Phone::Drag(Step& step)
{
    auto const from = step.TakePlace();
    auto const direction = TakeDirection(step);
    // A direction must be followed by a number; without a direction, a second place is expected.
    auto const distance = direction ? step.TakeNumber() : std::nullopt;
    auto const to = direction ? std::nullopt : step.TakePlace();
    if (!from || !(distance || to) || !step.IsAtEnd())
        return step.Verb() + " needs a place, and then up, down, left or right with a distance, or another place";
    Vec2 start;
    if (auto failure = WaitToTouch(*from, start); !failure.empty())
        return failure;
    Vec2 end;
    if (to) {
        // The target is looked up only once the start is at rest. It may be covered, and covered
        // matches count for its index, unlike at the start.
        auto const targets = FindAll(_scene, *to);
        if (targets.size() <= to->Index)
            return Quote(to->Text) + " doesn't show";
        end = targets[to->Index].Area.Center();
    } else {
        // The width scales both axes: on a screen 540 wide, a distance of 300 becomes 150.
        end = start + *direction * (float(*distance) * float(_scene.Screen().Width) / ReferenceWidth);
    }

    bool const isFlung = step.Verb() == "fling";
    auto& input = _scene.GetInput();
    input.PointerDown(0, start);
    NextFrame();
    // A fling takes 8 frames and lifts in full motion, so the content keeps its speed. A drag
    // takes 15, a quarter of a second.
    auto const frames = isFlung ? 8 : 15;
    for (int i = 1; i <= frames; ++i) {
        input.PointerMove(0, Lerp(start, end, float(i) / float(frames)));
        NextFrame();
    }
    if (!isFlung)
        Pass(0.2); // Held still, so that nothing moves on.
    input.PointerUp(0, end);
    Settle();
    return {};
}

Failure Phone::Pinch(Step& step)
{
    auto const place = step.TakePlace();
    bool const isOut = step.Take("out");
    auto const factor = isOut || step.Take("in") ? step.TakeNumber() : std::nullopt;
    // The words in and out carry the direction, so a factor of 1 or less has no meaning here.
    if (!place || !factor || *factor <= 1 || !step.IsAtEnd())
        return "pinch needs a place, in or out, and a factor above 1";
    Vec2 middle;
    if (auto failure = WaitToTouch(*place, middle); !failure.empty())
        return failure;

    // From the middle to each finger. At their widest they stay on the place.
    Vec2 const wide{Find(*place, ScreenReader::FindCover).Seen->Area.Width * 0.4f, 0};
    // On a place 500 wide, each finger is at most 200 from the middle. With a factor of 2 the
    // narrow distance is 100, so the fingers' gap goes between 400 and 200.
    Vec2 const narrow = wide * float(1 / *factor);
    auto const start = isOut ? narrow : wide;
    auto const end = isOut ? wide : narrow;
    // Both fingers act within the same frame and on opposite sides, which keeps the middle in
    // place.
    auto const withBoth = [&](void (Input::*action)(int, Vec2), Vec2 spread) {
        (_scene.GetInput().*action)(0, middle - spread);
        (_scene.GetInput().*action)(1, middle + spread);
        NextFrame();
    };
    withBoth(&Input::PointerDown, start);
    constexpr int Frames = 15;
    for (int i = 1; i <= Frames; ++i)
        withBoth(&Input::PointerMove, Lerp(start, end, float(i) / Frames));
    Pass(0.2);
    withBoth(&Input::PointerUp, end);
    Settle();
    return {};
}

Failure Phone::Type(Step& step)
{
    auto text = step.TakeText();
    if (!text || !step.IsAtEnd())
        return step.Verb() + " needs a text in quotation marks";
    // For a paste the text names a file, and its first line takes the place of the name. An empty
    // file counts as nothing copied.
    if (step.Verb() == "paste") {
        std::ifstream file(*text);
        if (!std::getline(file, *text))
            return "nothing has been copied to that file";
    }
    // Text goes to the selected field, so a script has to tap one first.
    if (!_scene.GetInput().Selected())
        return "no text field is selected";
    _scene.GetInput().Type(*text);
    NextFrame();
    return {};
}

Failure Phone::Copy(Step& step)
{
    auto const place = step.TakePlace();
    auto const path = step.TakeText();
    if (!place || !path || !step.IsAtEnd())
        return "copy needs a place and a file";
    Found found;
    if (!WaitUntil([&] { return (found = Find(*place, ScreenReader::FindVisibleCover)).Seen.has_value(); }))
        return found.Problem;
    std::ofstream file(*path);
    // The flush comes before the test, so that a failed write shows up as well as a file that
    // can't be opened.
    return file << ScreenReader::Read(_scene, *found.Seen) << std::flush ? "" : *path + " can't be written";
}

Failure Phone::PressKey(Step& step)
{
    constexpr std::pair<std::string_view, Key> Keys[] = {{"return", Key::Return}, {"back", Key::Escape},
        {"backspace", Key::Backspace}, {"delete", Key::Delete}, {"tab", Key::Tab}, {"left", Key::Left},
        {"right", Key::Right}, {"up", Key::Up}, {"down", Key::Down}, {"home", Key::Home}, {"end", Key::End}};
    auto const name = step.TakeText().value_or("");
    for (auto const& [known, key] : Keys) {
        // A missing name has become an empty text, which fits no key. Anything after the name
        // fails too.
        if (known == name && step.IsAtEnd()) {
            _scene.GetInput().PressKey({key});
            NextFrame();
            return {};
        }
    }
    return "key needs the name of one key, like return or back";
}

// ---- Pictures

bool Phone::CanDraw()
{
    // Made for the first picture and then kept. If that fails, the next step tries again.
    if (!_renderer)
        _renderer = Renderer::Create({});
    return _renderer != nullptr;
}

Failure Phone::TakePicture(std::string const& path)
{
    if (!CanDraw())
        return "nothing can be drawn on this machine";
    // The screen comes to rest first, so the picture doesn't show it halfway through a change.
    Settle();
    return SavePicture(*_renderer->Capture(_scene), path) ? "" : path + " can't be written";
}

Failure Phone::Shot(Step& step)
{
    auto const path = step.TakeText();
    return path && step.IsAtEnd() ? TakePicture(*path) : "shot needs a file";
}

Failure Phone::StartFilm(Step& step)
{
    auto const path = step.TakeText();
    auto const seconds = step.TakeNumber();
    if (!path || !seconds || *seconds <= 0 || !step.IsAtEnd())
        return "film needs a file and seconds";
    if (!CanDraw())
        return "nothing can be drawn on this machine";
    // A film still running gets its remaining frames before the new one takes its place. The new
    // one isn't waited for: the steps that follow fill it.
    FinishFilm();
    _film.emplace(*path, *seconds, _scene.Screen());
    return {};
}

void Phone::FinishFilm()
{
    // RunFrame drops the film when Record returns false, which ends this loop. Until then the
    // application runs on as in any wait.
    while (_film)
        NextFrame();
}

}
