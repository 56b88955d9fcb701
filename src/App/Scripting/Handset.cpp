#include "App/Scripting/Handset.h"

#include "Device/Notifications.h"
#include "Lark/Shell/LocalizationService.h"
#include "Stage/Input/Input.h"
#include "Stage/Templates/Template.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Lark::App {

using namespace Device;

namespace {

constexpr double SlowSeconds = 3;
constexpr double AccuracyInMetres = 5;

// "90 seconds", "1 day".
std::optional<TimeSpan> TakeDuration(Step& step)
{
    constexpr std::pair<std::string_view, double> Units[] = {
        {"second", 1}, {"minute", 60}, {"hour", 60 * 60}, {"day", 24 * 60 * 60}};
    // The number comes before the unit: "2 hours" gives 2 * 3600 = 7200 seconds. A negative one is
    // refused, since forward or back already tells the direction.
    auto const count = step.TakeNumber();
    if (!count || *count < 0 || *count > 100'000)
        return std::nullopt;
    for (auto const& [unit, seconds] : Units) {
        if (step.Take(unit) || step.Take(std::string(unit) + "s"))
            return TimeSpan::FromSeconds(*count * seconds);
    }
    return std::nullopt;
}

}

Handset::Handset()
{
    // The real values are copied once, so a script starts from the machine it runs on and changes
    // only the copy.
    auto const real = SystemInfo::Create();
    _system->DataFolder = real->PersistentDataFolder(); // First: the id is kept there.
    _system->Id = real->DeviceId();
    _system->LanguageCode = real->Language();
    _system->CountryCode = real->Country();
}

Handset::Action Handset::FindAction(std::string_view verb)
{
    constexpr std::pair<std::string_view, Action> Actions[] = {
        {"network", &Handset::SetNetwork},
        {"clock", &Handset::MoveClock},
        {"language", &Handset::SetLanguage},
        {"position", &Handset::SetPosition},
        {"camera", &Handset::SetCamera},
        {"screen", &Handset::SetScreen},
        {"keyboard", &Handset::SetKeyboard},
    };
    auto const found = std::ranges::find(Actions, verb, [](auto const& action) { return action.first; });
    return found == std::end(Actions) ? nullptr : found->second;
}

bool Handset::Knows(std::string_view verb) { return FindAction(verb) != nullptr; }

// An unknown verb would be a call through a null member pointer, so Knows has to be asked first.
Failure Handset::Run(Step step) { return (this->*FindAction(step.Verb()))(step); }

void Handset::Attach(Stage::Scene& scene)
{
    _scene = &scene;
    _keyboardWanted = scene.GetInput().OnKeyboardShown.Add([this](bool) { UpdateKeyboard(); });
}

Failure Handset::SetNetwork(Step& step)
{
    bool const isOff = step.Take("off");
    bool const isSlow = !isOff && step.Take("slow");
    // Only "slow" takes a number. After "on 5" the 5 is left over and the step fails.
    auto const delay = isSlow ? step.TakeNumber().value_or(SlowSeconds) : 0;
    if (!(isOff || isSlow || step.Take("on")) || delay < 0 || delay > 3600 || !step.IsAtEnd())
        return "network needs on, off, or slow with optional seconds";
    // Disconnect leaves the delay alone, but a later "on" sets it to 0. For "slow 1.5" it is 1500
    // milliseconds.
    if (isOff)
        _network->Disconnect();
    else
        _network->Connect(std::chrono::milliseconds(std::lround(delay * 1000)));
    // Local pushes are cut off together with the requests. Another kind of notifications is left
    // as it is.
    if (auto const pushes = dynamic_cast<LocalNotifications*>(&Notifications::Get()))
        pushes->SetReachable(!isOff);
    return {};
}

Failure Handset::MoveClock(Step& step)
{
    bool const isForward = step.Take("forward");
    auto const duration = isForward || step.Take("back") ? TakeDuration(step) : std::nullopt;
    if (!duration || !step.IsAtEnd())
        return "clock needs forward or back, and a number of seconds, minutes, hours or days";
    // The date moves both ways, but the uptime must never run backwards. A day forward and a day
    // back leave Shift at 0 and SkippedSeconds at 86400.
    _clock->Shift = isForward ? _clock->Shift + *duration : _clock->Shift - *duration;
    if (isForward)
        _clock->SkippedSeconds += duration->TotalSeconds();
    return {};
}

Failure Handset::SetLanguage(Step& step)
{
    auto const code = step.TakeText().value_or("");
    if (code.size() != 2 || !step.IsAtEnd())
        return "language needs two letters, like de";
    _system->LanguageCode = code;
    // A phone would restart Lark. Staying on the screen is of more use to a script.
    using Shell::LocalizationService;
    // Without a scene there is nothing running to switch, so the code is only stored.
    if (_scene)
        Services::Need<LocalizationService>().TryChangeLanguage(LocalizationService::GetLanguageCode("automatic"));
    return {};
}

Failure Handset::SetPosition(Step& step)
{
    if (step.Take("off") && step.IsAtEnd()) {
        _location->SwitchOff();
        return {};
    }
    auto const latitude = step.TakeNumber();
    auto const longitude = step.TakeNumber();
    // One accuracy serves for both directions, 5 metres when it is left out.
    auto const accuracy = float(step.TakeNumber().value_or(AccuracyInMetres));
    if (!latitude || !longitude || std::abs(*latitude) > 90 || std::abs(*longitude) > 180 || !step.IsAtEnd())
        return "position needs off, or latitude and longitude with an optional accuracy in metres";
    _location->SetPosition(
        {.Latitude = *latitude, .Longitude = *longitude, .HorizontalAccuracy = accuracy, .VerticalAccuracy = accuracy});
    return {};
}

Failure Handset::SetCamera(Step& step)
{
    auto const path = step.TakeText();
    return path && _camera->Show(*path) ? "" : "camera needs a picture file";
}

Failure Handset::SetScreen(Step& step)
{
    auto const width = step.TakeNumber().value_or(0);
    auto const height = step.TakeNumber().value_or(0);
    auto const top = step.TakeNumber().value_or(0);
    auto const bottom = step.TakeNumber().value_or(0);
    // Missing numbers count as 0, which is too small for a width or height but fine for an inset:
    // "screen 1080 1920 90" covers 90 above and nothing below.
    if (std::min(width, height) < 1 || std::min(top, bottom) < 0 || std::max({width, height, top, bottom}) > 8192
        || !step.IsAtEnd())
        return "screen needs a width and a height in pixels, and may have what the phone covers above and below";
    _screen = {int(width), int(height)};
    if (_scene)
        _scene->SetScreen(_screen);
    _area->SetSafeInsets({.Top = float(top), .Bottom = float(bottom)});
    // The plate is measured again, as its height may differ on the new screen.
    UpdateKeyboard();
    return {};
}

Failure Handset::SetKeyboard(Step& step)
{
    _hasKeyboard = step.Take("on");
    if (!(_hasKeyboard || step.Take("off")) || !step.IsAtEnd())
        return "keyboard needs on or off";
    UpdateKeyboard();
    return {};
}

// The keyboard is a plate in front of everything, so that it shows in pictures and covers what lies beneath it.
void Handset::UpdateKeyboard()
{
    // It takes a script that allows the keyboard, a scene, and an input that asks for it.
    bool const isUp = _hasKeyboard && _scene && _scene->GetInput().IsKeyboardShown();
    if (isUp && !_keyboard)
        _keyboard = Stage::Templates::Instantiate("UI/Developers/Keyboard");
    // Before the first time there is no plate to hide and no height to take back.
    if (!_keyboard)
        return;
    _keyboard->SetActive(isUp);
    _area->SetKeyboardHeight(isUp ? _keyboard->Children().front()->WorldRect().Height : 0);
}

}
