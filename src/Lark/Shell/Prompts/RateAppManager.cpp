/*
 * Decides whether the rating question may come up, and opens it. SetConditions stores per user
 * whether the round just ended qualifies. GetShowRateAppError checks that flag, the enabled
 * versions, the round counts and a timer in the device's preferences, in this order, and returns
 * the first reason against. TryOpen uses up the flag, waits for that answer, sets the timer anew
 * and opens the prompt.
 */
#include "Lark/Shell/Prompts/RateAppManager.h"

#include <algorithm>
#include <cmath>

#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/Prompts/RateAppNotification.h"

namespace Lark::Shell::RateAppManager {

namespace {

constexpr char RateAppTimerKey[] = "RateAppTimer"; // Unix seconds of the earliest next question, as text.

struct Conditions {
    bool AreMet = false;
};

PerUser<Conditions> s_conditions;

ErrorPtr Reason(std::string text) { return Error::Make(std::move(text), -1); }

// Whatever parts the versions of the list. 5.3.0 isn't 15.3.0.
bool Lists(std::string_view versions, std::string_view version)
{
    constexpr std::string_view versionCharacters = "0123456789.";
    while (!versions.empty()) {
        // With only version characters left the search gives npos, which min turns into the
        // length. In "5.2.0, 5.3.0" the first part ends at 5.
        auto const end = std::min(versions.find_first_not_of(versionCharacters), versions.size());
        if (versions.substr(0, end) == version)
            return true;
        // Drops the part and one separator. A second separator, like the space after a comma,
        // yields an empty part, which equals no real version.
        versions.remove_prefix(std::min(end + 1, versions.size()));
    }
    return false;
}

int64_t ToSeconds(DateTime time) { return int64_t(std::floor(time.UnixSeconds())); }

}

void SetConditions(bool is18Holes, int64_t competitionId) { s_conditions->AreMet = is18Holes && competitionId < 1; }

Task<ErrorPtr> GetShowRateAppError()
{
    auto const session = Services::Get<Api::ISession>();
    auto const settings = Services::Get<Settings::AppSettingsService>();
    auto const config = Services::Get<AppConfig>();
    if (!s_conditions->AreMet || !session || !settings || !config)
        co_return Reason("RateApp:: Conditions not met.");
    if (!Lists(settings->GetString("RateApp_EnabledVersions"), config->Version))
        co_return Reason("RateApp:: Disabled for this version.");

    int const needed = settings->GetInt("RateApp_RoundsBefore", 2);
    auto const service = Services::Get<IRoundCounts>();
    // Without the service both counts stay 0, and the next check ends it.
    auto const rounds = service ? co_await service->GetRoundCounts(session->Data().UserId) : RoundCounts();
    if (rounds.Total < 1)
        co_return Reason("RateApp:: No rounds");
    if (rounds.ThisYear < needed)
        co_return Reason("RateApp:: User has less than 2 rounds this year, no notification will be shown.");

    auto const now = ToSeconds(Device::Clock::Get().UtcNow());
    auto const next = StringExtensions::AsLong(Device::Preferences::Get().GetString(RateAppTimerKey, "0"));
    // The stored second itself already counts as late enough.
    if (now < next)
        co_return Reason(Format::Text("RateApp:: Already asked, now < nextShow - {0} < {1}", now, next));
    co_return nullptr;
}

Task<bool> TryOpen()
{
    // The flag is read before the first wait in there. Clearing it on the next line relies on the
    // task running up to that point at once.
    auto const asking = GetShowRateAppError();
    s_conditions->AreMet = false; // Before the wait, as two reloads of the home page may follow each other closely.
    // Taken before the wait, to see afterwards whether the golfer is still on the same page.
    auto const page = Router::History().GetLatestEntry().Uri;
    auto const error = co_await asking;
    if (!error && (Router::History().GetLatestEntry().Uri != page || PopupManager::IsOpen())) {
        s_conditions->AreMet = true; // For the next visit: the golfer has gone on, or is asked something else.
        co_return true;
    }
    auto const settings = Services::Get<Settings::AppSettingsService>();
    if (error || !settings)
        co_return false;
    auto const next = ToSeconds(ServerTime::Time().AddDays(settings->GetInt("RateApp_Period", 90)));
    // Stored before the prompt opens, so an application that ends while it shows won't ask again
    // early. The default of 90 days puts the next question 7776000 seconds ahead.
    Device::Preferences::Get().SetString(RateAppTimerKey, std::to_string(next));
    Device::Preferences::Get().Save();
    RateAppNotification::Open();
    co_return true;
}

}
