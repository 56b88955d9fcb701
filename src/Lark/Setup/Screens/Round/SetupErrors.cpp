#include "Lark/Setup/Screens/Round/SetupErrors.h"

#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/FailureText.h"

namespace Lark::Setup {

bool ReportError(ErrorPtr const& error, std::string_view source, std::string_view method)
{
    if (!error)
        return false;
    if (error->Source.empty())
        error->Source = source;
    Shell::PopupManager::Error(error);
    Services::Need<GameSession::GameService>().Analytics.Error(error);
    error->DebugLog(std::string(source) + "::" + std::string(method) + ": ");
    return true;
}

bool ReportUnsent(ErrorPtr const& error, std::string_view source, std::string_view method)
{
    bool const isOffline =
        error && Texts::Explain(error, Texts::FailedThing::Action).Cause == Texts::FailureCause::Offline;
    return !isOffline && ReportError(error, source, method);
}

}
