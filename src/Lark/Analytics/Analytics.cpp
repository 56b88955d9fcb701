/*
 * Forwards events and errors to the registered analytics service. The service is looked up at each
 * call, so it may be registered after the first one.
 */
#include "Lark/Analytics/Analytics.h"

namespace Lark::Analytics {

void Log(std::string_view category, AnalyticsService::Properties const& properties)
{
    if (auto const service = Services::Get<AnalyticsService>())
        service->Log(category, properties);
}

void LogError(ErrorPtr const& error, AnalyticsService::Properties const& properties)
{
    auto const service = Services::Get<AnalyticsService>();
    if (service && error)
        service->LogError(error, properties);
}

}
