/*
 * Plays scripts on an application: a line is split into words, its verb picks a step, and the step
 * answers a text that is empty when it succeeded. Time passes only through Step, which moves the
 * scene by one frame and lets a running film take its picture, and the waits are built on it.
 * Steps find their targets with the screen reader and act through the scene's input, as a finger
 * or keyboard would. The first failure ends the script, after the screen has been described and
 * the film saved.
 */
#include "App/Script.h"

#include "Core/MainLoop.h"
#include "Device/ScreenArea.h"
#include "Stage/Drawing/Png.h"
#include "Stage/Input/Input.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>

namespace Lark::App {

using namespace Stage;

namespace {

constexpr double SecondsPerFrame = 1.0 / 60;
constexpr double Patience = 10; // Seconds until something that was waited for counts as missing.

// The whole text has to be a number: "12" is read, "12px" and an empty text are not. Negative
// numbers pass, so callers check the range themselves.
std::optional<float> ReadNumber(std::string const& text)
{
    float value = 0;
    auto const end = text.data() + text.size();
    auto const read = std::from_chars(text.data(), end, value);
    return read.ec == std::errc() && read.ptr == end ? std::optional(value) : std::nullopt;
}

std::string Quote(std::string const& text) { return "\"" + text + "\""; }

// Answers what went wrong.
std::string Save(Texture const& picture, std::string const& path)
{
    // The error isn't looked at, because saving fails too when the folder is missing, and that is
    // reported. A bare file name has no folder to create.
    std::error_code error;
    if (auto const folder = std::filesystem::path(path).parent_path(); !folder.empty())
        std::filesystem::create_directories(folder, error);
    return Png::Save(picture, path) ? std::string() : path + " can't be written";
}

}

Script::Script(Application& application) : _application(application), _scene(application.GetScene())
{
    // Comes before any step, since all waits and films are measured with MainLoop::Now.
    MainLoop::SteerClock(SecondsPerFrame);
}

bool Script::RunFile(std::string const& path)
{
    std::ifstream file(path);
    if (!file) {
        std::fprintf(stderr, "%s: can't be read\n", path.c_str());
        return false;
    }
    std::string line;
    // Empty lines and comments are counted too, so the number in a message is that of the line in
    // the file.
    for (int number = 1; std::getline(file, line); ++number) {
        auto const failure = Run(line);
        if (failure.empty())
            continue;
        std::fprintf(stderr, "%s:%d: %s\nThe screen shows:\n%s", path.c_str(), number, failure.c_str(),
            ScreenReader::Describe(_scene).c_str());
        SaveFilm(); // It may show why.
        return false;
    }
    // A film that is still running at the end of the script gets its full length. The loop ends
    // when SaveFilm empties the field.
    while (_film)
        Step();
    return true;
}

Script::Failure Script::Run(std::string_view line)
{
    auto words = Split(line);
    if (!words)
        return "a quotation mark is missing";
    // An empty line or a mere comment succeeds without a frame passing.
    if (words->empty())
        return {};
    // A copy, because the word itself is erased next. From then on the words and their count are
    // the arguments alone.
    auto const verb = words->front().Text;
    words->erase(words->begin());
    auto const first = words->empty() ? std::string() : words->front().Text;
    auto const count = words->size();

    if (verb == "open" && count == 1)
        return Open(first);
    if (verb == "tap" || verb == "hold") {
        auto const place = TakePlace(*words);
        // TakePlace removes what it understands, so any word left over makes the line wrong.
        if (!place || !words->empty())
            return verb + " needs a text in quotation marks or the name of a node";
        Vec2 point;
        if (auto failure = FindReachable(*place, point); !failure.empty())
            return failure;
        _scene.GetInput().PointerDown(0, point);
        // The condition is never true, so this only lets time pass: one frame for a tap, sixty for
        // a hold.
        StepUntil([] { return false; }, verb == "hold" ? 1 : SecondsPerFrame);
        _scene.GetInput().PointerUp(0, point);
        Step();
        Step();
        return {};
    }
    if (verb == "drag" || verb == "fling")
        return Drag(std::move(*words), verb == "fling");
    if (verb == "type" && count == 1)
        return TypeText(first);
    if (verb == "key" && count == 1)
        return PressKey(first);
    if (verb == "wait" || verb == "gone") {
        // "wait 2" waits two seconds, whereas "wait "2"" waits for a text and "gone 2" for a node
        // of that name. The check of the count also protects front() when there are no words.
        if (auto const seconds = ReadNumber(first);
            verb == "wait" && seconds && count == 1 && !words->front().IsQuoted) {
            StepUntil([] { return false; }, double(*seconds));
            return {};
        }
        auto const place = TakePlace(*words);
        if (!place || !words->empty())
            return verb + " needs a text in quotation marks or the name of a node";
        // One comparison serves both verbs: wait ends when the place is found, gone when it isn't.
        // With an index, "gone "Save" 2" is fulfilled as soon as fewer than two of them show.
        if (StepUntil([&] { return Find(*place).has_value() == (verb == "wait"); }, Patience))
            return {};
        return Quote(place->Text) + (verb == "wait" ? " doesn't show" : " still shows");
    }
    if (verb == "shot" && count == 1)
        return SavePicture(first);
    if (verb == "film" && count == 2) {
        auto const seconds = ReadNumber(words->back().Text);
        // Seconds must be above zero, as the interval between the pictures is derived from them.
        return seconds && *seconds > 0 ? StartFilm(first, *seconds) : "film needs a file and seconds";
    }
    if (verb == "print" && count == 0) {
        Settle();
        std::fputs(ScreenReader::Describe(_scene).c_str(), stdout);
        // Flushed, so that it appears before anything a later step writes to the error stream.
        std::fflush(stdout);
        return {};
    }
    if (verb == "screen" && (count == 2 || count == 4))
        return SetScreen(*words);
    return "there is no step like this: " + std::string(line);
}

Script::Failure Script::SetScreen(std::vector<Word> const& words)
{
    std::vector<float> pixels;
    for (auto const& word : words) {
        auto const number = ReadNumber(word.Text);
        // The size of the list is also the position of the current word: the first two, width and
        // height, have to be at least 1, the two covers may be 0.
        if (!number || *number < (pixels.size() < 2 ? 1 : 0) || *number > 8192)
            return "screen needs a width and a height in pixels, and may have what the phone covers above and below";
        pixels.push_back(*number);
    }
    // Fills up with zeros, so "screen 1080 1920" takes away covers that were set earlier.
    pixels.resize(4);
    _scene.SetScreen({int(pixels[0]), int(pixels[1])});
    // Only a simulated area can be told its insets. With any other kind just the size changes.
    if (auto const area = dynamic_cast<Device::SimulatedScreenArea*>(&Device::ScreenArea::Get()))
        area->SetSafeInsets({.Top = pixels[2], .Bottom = pixels[3]});
    return {};
}

// None means that a quotation mark wasn't closed, an empty list that there is nothing to do.
// Quoted words may be empty or contain spaces.
std::optional<std::vector<Script::Word>> Script::Split(std::string_view line)
{
    std::vector<Word> words;
    for (std::size_t at = 0; at < line.size();) {
        if (std::isspace(static_cast<unsigned char>(line[at]))) {
            ++at;
            continue;
        }
        // Starts a comment only where a word could begin; "a#b" is one word.
        if (line[at] == '#')
            break;
        Word word{{}, line[at] == '"'};
        if (word.IsQuoted) {
            for (++at; at < line.size() && line[at] != '"'; ++at) {
                // A backslash makes the next character plain, so a quotation mark after it doesn't
                // end the word; only n becomes a line break. At the very end of the line there is
                // nothing to escape.
                bool const isEscaped = line[at] == '\\' && at + 1 < line.size();
                at += isEscaped;
                word.Text += isEscaped && line[at] == 'n' ? '\n' : line[at];
            }
            if (at == line.size())
                return std::nullopt;
            ++at;
        } else {
            while (at < line.size() && !std::isspace(static_cast<unsigned char>(line[at])))
                word.Text += line[at++];
        }
        words.push_back(std::move(word));
    }
    return words;
}

// Changes the list it is given, so that two places can be taken one after the other.
std::optional<Script::Place> Script::TakePlace(std::vector<Word>& words)
{
    if (words.empty())
        return std::nullopt;
    Place place{words.front().Text, words.front().IsQuoted || words.front().Text.starts_with("icon:")};
    words.erase(words.begin());
    if (!words.empty() && !words.front().IsQuoted) {
        // Scripts count from 1, Index from 0: "Save" 2 gives the index 1. A number below 1 isn't
        // taken and stays in the list for the caller to deal with.
        if (auto const index = ReadNumber(words.front().Text); index && *index >= 1) {
            place.Index = int(*index) - 1;
            words.erase(words.begin());
        }
    }
    return place;
}

// ---- Time

void Script::Step()
{
    // The scene moves first, so the film sees the frame that has just been made.
    _scene.Step();
    if (_film)
        FilmFrame();
    // Without this the clock would run away from servers and other threads.
    if (MainLoop::HasOutsideWork())
        MainLoop::SleepUntilPost(SecondsPerFrame);
}

// The condition is asked before the time, so what holds already costs no frame, and what comes
// true in the last frame still counts.
template<typename Condition>
bool Script::StepUntil(Condition const& isDone, double seconds)
{
    // Half a frame less, so that rounding can't add a frame: one second ends after 60 steps, as
    // 59/60 lies below the limit and 60/60 above.
    auto const end = MainLoop::Now() + seconds - SecondsPerFrame / 2;
    while (!isDone()) {
        if (MainLoop::Now() >= end)
            return false;
        Step();
    }
    return true;
}

// Until nothing has moved for a while. What never rests, like a loading screen, is taken as it is.
void Script::Settle()
{
    int still = 0;
    auto drawn = _scene.DrawnFrames();
    StepUntil(
        [&] {
            // Counts checks in a row without a new drawing or outside work, and begins again at
            // any sign of either. Eleven are needed, which takes at least ten frames; after three
            // seconds it gives up.
            still = drawn == _scene.DrawnFrames() && !MainLoop::HasOutsideWork() ? still + 1 : 0;
            drawn = _scene.DrawnFrames();
            return still > 10;
        },
        3);
}

// ---- Places

std::optional<ScreenReader::Seen> Script::Find(Place const& place)
{
    auto found =
        place.IsText ? ScreenReader::FindText(_scene, place.Text) : ScreenReader::FindNodes(_scene, place.Text);
    // As one reads: a list that is scrolled has its rows in another order.
    std::ranges::stable_sort(found, {}, [](ScreenReader::Seen const& seen) {
        // Rows are 20 units high and go from top to bottom, since Y grows upwards, then from left
        // to right. Centers at 603 and 597 both round to row 30, so a slight offset doesn't decide
        // the order.
        return std::pair(-std::lround(seen.Area.Center().Y / 20), seen.Area.Left());
    });
    // An index past the last match finds nothing. It can't be negative, because TakePlace accepts
    // no number below 1.
    return std::size_t(place.Index) < found.size() ? std::optional(found[std::size_t(place.Index)]) : std::nullopt;
}

// Waits until the place shows uncovered with its center unchanged between two checks. When time
// runs out, the answer is that of the last check: it is empty for something visible that still
// moves, and the point is then where it was last seen.
Script::Failure Script::FindReachable(Place const& place, Vec2& point)
{
    Failure failure;
    Vec2 former;
    StepUntil(
        [&] {
            auto const seen = Find(place);
            auto const cover = seen ? ScreenReader::FindCover(_scene, *seen) : nullptr;
            failure = !seen ? Quote(place.Text) + " doesn't show"
                : cover     ? Quote(place.Text) + " is covered by " + cover->Path()
                            : "";
            // What is on its way would be gone before the finger is.
            former = point;
            if (seen)
                point = seen->Area.Center();
            return failure.empty() && former == point;
        },
        Patience);
    return failure;
}

// ---- Steps

Script::Failure Script::Open(std::string const& route)
{
    if (!_application.Open(route))
        return "there is no screen " + route;
    Step();
    // The outcome of this wait isn't used: a cover that stays for the whole time doesn't make the
    // step fail.
    StepUntil( // Nothing can be seen behind the picture that covers the start.
        [this] {
            auto const cover = _scene.Find("AppCanvas/SplashCanvas");
            return !cover || !cover->IsActiveInHierarchy();
        },
        Patience);
    return {};
}

// "drag PLACE up 600" or "drag PLACE PLACE".
Script::Failure Script::Drag(std::vector<Word> words, bool isFlung)
{
    auto const from = TakePlace(words);
    Vec2 start;
    Vec2 end;
    if (!from || words.empty())
        return "drag and fling need a place and where to: up, down, left or right with a distance, or another place";
    if (auto failure = FindReachable(*from, start); !failure.empty())
        return failure;
    // Needs exactly two words after the starting place, as in "up 600". A quoted text with a
    // number looks alike, but is a place with an index, hence the check for quotation marks.
    auto const distance = words.size() == 2 ? ReadNumber(words[1].Text) : std::nullopt;
    if (distance && !words[0].IsQuoted) {
        auto const& way = words[0].Text;
        Vec2 const direction = way == "up" ? Vec2{0, 1}
            : way == "down"                ? Vec2{0, -1}
            : way == "left"                ? Vec2{-1, 0}
            : way == "right"               ? Vec2{1, 0}
                                           : Vec2();
        if (direction == Vec2())
            return "drag and fling know up, down, left and right, not " + way;
        // Distances are meant for a screen 1080 wide and scaled to the real one: 600 becomes 300
        // pixels at a width of 540.
        end = start + direction * (*distance * float(_scene.Screen().Width) / 1080);
    } else {
        auto const to = TakePlace(words);
        // Unlike the start, the target isn't waited for; it has to show at this moment.
        auto const seen = to && words.empty() ? Find(*to) : std::nullopt;
        if (!seen)
            return "there is no such place to drag to";
        end = seen->Area.Center();
    }
    auto& input = _scene.GetInput();
    input.PointerDown(0, start);
    Step();
    // A fling covers its way in 8 frames, about 0.13 seconds, a drag in 15, which is 0.25 seconds.
    auto const frames = isFlung ? 8 : 15;
    // Counts from 1 up to the number of frames, so the last move lands exactly on the end.
    for (int i = 1; i <= frames; ++i) {
        input.PointerMove(0, Lerp(start, end, float(i) / float(frames)));
        Step();
    }
    if (!isFlung)
        StepUntil([] { return false; }, 0.2); // Held still, so that nothing moves on.
    input.PointerUp(0, end);
    // The release may have set something in motion, and the next line should find it at rest.
    Settle();
    return {};
}

Script::Failure Script::TypeText(std::string const& text)
{
    // Typing doesn't choose a field by itself, so a script has to tap one first.
    if (!_scene.GetInput().Selected())
        return "no text field is selected";
    _scene.GetInput().Type(text);
    Step();
    return {};
}

Script::Failure Script::PressKey(std::string const& name)
{
    constexpr std::pair<std::string_view, Key> Keys[] = {{"return", Key::Return}, {"back", Key::Escape},
        {"backspace", Key::Backspace}, {"delete", Key::Delete}, {"tab", Key::Tab}, {"left", Key::Left},
        {"right", Key::Right}, {"up", Key::Up}, {"down", Key::Down}, {"home", Key::Home}, {"end", Key::End}};
    for (auto const& [known, key] : Keys) {
        if (known == name) {
            _scene.GetInput().PressKey({key});
            Step();
            return {};
        }
    }
    return "there is no key " + name;
}

// The renderer is created at the first need, so scripts without pictures also run where nothing
// can be drawn. After a failure the next call tries again.
bool Script::CanDraw()
{
    if (!_renderer)
        _renderer = Renderer::Create({});
    return _renderer != nullptr;
}

Script::Failure Script::SavePicture(std::string const& path)
{
    if (!CanDraw())
        return "nothing can be drawn on this machine";
    Settle();
    return Save(*_renderer->Capture(_scene), path);
}

Script::Failure Script::StartFilm(std::string const& path, double seconds)
{
    if (!CanDraw())
        return "nothing can be drawn on this machine";
    while (_film)
        Step(); // The one before has its full length.
    // Eight pictures have seven gaps, so a film of 7 seconds takes one each second, the first at
    // the next step and the last at the end.
    _film = Film{.Path = path, .Interval = seconds / (Film::Pictures - 1), .NextTime = MainLoop::Now()};
    // Whole numbers: 1080 pixels become 270, and a remainder at the edge is left out.
    _film->Width = _scene.Screen().Width / Film::Shrinking;
    _film->Height = _scene.Screen().Height / Film::Shrinking;
    _film->Pixels.resize(std::size_t(_film->Width) * std::size_t(_film->Height) * Film::Pictures);
    return {};
}

void Script::FilmFrame()
{
    if (MainLoop::Now() < _film->NextTime)
        return;
    auto const picture = _renderer->Capture(_scene);
    if (picture->Width() / Film::Shrinking != _film->Width || picture->Height() / Film::Shrinking != _film->Height) {
        SaveFilm(); // The screen has another size now.
        return;
    }
    for (int y = 0; y < _film->Height; ++y) {
        for (int x = 0; x < _film->Width; ++x) {
            int sums[4] = {};
            // Walks through the block of 4 by 4 pixels that becomes one: i = 6 is its second row
            // and third column.
            for (int i = 0; i < Film::Shrinking * Film::Shrinking; ++i) {
                auto const row = y * Film::Shrinking + i / Film::Shrinking;
                auto const column = x * Film::Shrinking + i % Film::Shrinking;
                auto const pixel =
                    picture->Pixels()[std::size_t(row) * std::size_t(picture->Width()) + std::size_t(column)];
                // Channels are summed apart, as adding whole pixels would carry from one into the
                // next.
                for (int channel = 0; channel < 4; ++channel)
                    sums[channel] += int(pixel >> (8 * channel) & 0xff);
            }
            uint32_t pixel = 0;
            for (int channel = 0; channel < 4; ++channel)
                pixel |= uint32_t(sums[channel] / (Film::Shrinking * Film::Shrinking)) << (8 * channel);
            // A row of the strip runs across all pictures. With a width of 270, the third picture
            // begins at column 540.
            _film->Pixels[std::size_t(y) * std::size_t(_film->Width * Film::Pictures)
                + std::size_t(_film->Taken * _film->Width + x)] = pixel;
        }
    }
    // Counted from the planned time and not from now, so that delays don't add up.
    _film->NextTime += _film->Interval;
    if (++_film->Taken == Film::Pictures)
        SaveFilm();
}

// What has been taken until now; the rest stays empty.
void Script::SaveFilm()
{
    if (!_film)
        return;
    // The field is emptied before saving, which ends the loops that step while a film runs, even
    // if the file can't be written. Such a failure is printed but doesn't stop the script.
    auto const film = *std::exchange(_film, {});
    auto const failure = Save(Texture(film.Width * Film::Pictures, film.Height, film.Pixels, true), film.Path);
    if (!failure.empty())
        std::fprintf(stderr, "%s\n", failure.c_str());
}

}
