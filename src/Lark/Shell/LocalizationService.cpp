/*
 * Loads the table of texts from a local copy, replaces it when the settings name a higher version,
 * and switches the texts to the chosen language. It also reports the device's language to the
 * server for a signed-in user. StartService() sets this going: it imports the copy, then
 * subscribes to refreshes of the settings and the user. The download and the report run without
 * being awaited, each with a flag that keeps it from overlapping with itself.
 */
#include "Lark/Shell/LocalizationService.h"

#include <algorithm>

#include "Core/Cultures.h"
#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Device/Preferences.h"
#include "Device/SystemInfo.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Texts/Languages.h"

namespace Lark::Shell {

namespace {

constexpr char VersionKey[] = "language_version"; // In the settings and on the device.

}

LocalizationService::LocalizationService(
    Settings::AppSettingsService& settings, std::string languageFilePath, CurrentUser* currentUser)
    : _settings(settings), _languageFilePath(std::move(languageFilePath)), _currentUser(currentUser)
{
}

void LocalizationService::StartService()
{
    // A copy that is damaged or gone is fetched again.
    if (!ImportLocalization(IOUtils::FileReadText(_languageFilePath).value_or("")))
        Device::Preferences::Get().DeleteKey(VersionKey);
    ShowLanguage();
    _settingsRefreshed = _settings.OnRefresh.Add([this] { TaskUtils::Forget(TryRefresh()); });
    TaskUtils::Forget(TryRefresh());
    TaskUtils::Forget(TryPushDeviceLanguageToCore());
    if (_currentUser) // The server writes notifications in that language, also for a golfer who signs in later.
        _userRefreshed =
            _currentUser->OnRefresh.Add([this](auto const&) { TaskUtils::Forget(TryPushDeviceLanguageToCore()); });
}

bool LocalizationService::ShouldUpdateLocalization() const
{
    int const version = _settings.GetInt(VersionKey, -1);
    // Without a version in the settings the default of -1 asks for nothing. If they say 7, a
    // device with 6 or with no stored version (-1) updates, and one with 7 doesn't.
    return version >= 1 && Device::Preferences::Get().GetInt(VersionKey, -1) < version;
}

Task<> LocalizationService::TryRefresh()
{
    if (_isRefreshing || !ShouldUpdateLocalization())
        co_return;
    // Set before the first wait, so that a settings refresh during the download doesn't start a
    // second one.
    _isRefreshing = true;
    // Read before the wait, as the settings may change during the download. The number stored
    // later must belong to the table that was fetched.
    int const version = _settings.GetInt(VersionKey);
    auto const root = ServerTypeExtensions::ToStaticServer(Api::APIRequest::GetServer());
    auto const response = co_await Api::RequestWrapper(
        Format::Text("{0}assets/language/{1}.txt", root, version), Api::HTTPMethod::GET, APILogging::Error)
                              .Send();
    // A table that can't be read is dropped. It is asked for again, in case that somebody mends it.
    if (!response.HasError() && ImportLocalization(response.Value()->Body)) {
        // Shown before it is saved, so that repeated attempts to write don't hold up the new
        // texts.
        ShowLanguage();
        co_await UpdateLocalFile(response.Value()->Body, version);
    }
    _isRefreshing = false;
}

// Takes the table by value: the coroutine needs its own text across the waits. Returns false when
// every attempt has failed; the stored version then stays as it was, and a later refresh downloads
// the table again.
Task<bool> LocalizationService::UpdateLocalFile(std::string table, int version)
{
    constexpr int attempts = 6;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        if (attempt > 0)
            co_await TaskUtils::SafeDelay(50 << attempt);
        if (auto const error = co_await IOUtils::FileWriteAsync(_languageFilePath, table)) {
            error->DebugLog("LocalizationService::UpdateLocalFile: ");
            continue;
        }
        // Only after the file is written. The other way round, a failed write would leave a number
        // for a table that the device doesn't have, and it wouldn't be fetched.
        Device::Preferences::Get().SetInt(VersionKey, version);
        Device::Preferences::Get().Save();
        co_return true;
    }
    co_return false;
}

bool LocalizationService::ImportLocalization(std::string_view table)
{
    // A missing file arrives here as empty text. It counts as a failure but isn't logged.
    if (Text::IsBlank(table))
        return false;
    auto const error = Texts::Languages::Import(table);
    if (error)
        error->DebugLog("LocalizationService::ImportLocalization: ");
    return !error;
}

void LocalizationService::TryChangeLanguage(std::string_view language)
{
    if (Text::IsBlank(language) || language == _lastLanguage)
        return;
    // Kept as it was given, not as a code, so that "automatic" is worked out again after each
    // import.
    _lastLanguage = language;
    ShowLanguage();
}

// Again after each import: the language may have come with it.
void LocalizationService::ShowLanguage()
{
    if (_lastLanguage.empty())
        return;
    auto const code = GetLanguageCode(_lastLanguage);
    // Views are told only if the code is new and SetCurrent() accepts it. Otherwise the choice
    // stays in _lastLanguage, and the next import tries it again.
    if (code != Texts::Languages::Current() && Texts::Languages::SetCurrent(code))
        RouteViewController::OnLanguageChanged();
}

std::string LocalizationService::GetLanguageCode(std::string_view language)
{
    // A named language is only put in lower case, not looked up: "DE" gives "de". Blank or
    // "automatic" gives the device's language if the table has it, else the first in the list,
    // which therefore must not be empty.
    if (!Text::IsBlank(language) && Text::ToLower(language) != "automatic")
        return Text::ToLower(language);
    auto const& languages = Texts::Languages::All();
    auto const device = Device::SystemInfo::Get().Language();
    return std::ranges::find(languages, device) != languages.end() ? device : languages.front();
}

Culture LocalizationService::LanguageCulture() const { return Cultures::OfLanguage(GetLanguageCode(_lastLanguage)); }

Task<> LocalizationService::TryPushDeviceLanguageToCore()
{
    auto const user = _currentUser ? _currentUser->User() : nullptr;
    auto const language = Device::SystemInfo::Get().Language();
    // Nothing is sent without a signed-in user, or when the server already knows this language.
    if (_isPushingLanguage || !user || user->UserId < 1 || language.empty()
        || language == user->LastKnownDeviceLanguage)
        co_return;
    // The refresh below may raise the event that StartService() subscribed to and so call this
    // method again. The flag makes that call return at once.
    _isPushingLanguage = true;
    // Nobody has asked for this, so that nobody waits for it or hears of its failure.
    (void)co_await _currentUser->SetSetting("LastKnownDeviceLanguage", language, /*patchUser=*/false);
    (void)co_await _currentUser->Refresh();
    _isPushingLanguage = false;
}

}
