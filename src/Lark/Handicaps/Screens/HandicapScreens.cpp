/*
 * Helpers that the handicap screens share: access to the service, names of federations, linking,
 * error reports and routes. Errors pass through ReportError, which logs them, before a popup may
 * show them. WithOrigin puts the place where linking began into a route, and GetReturnRoute turns
 * such an origin back into the screen to return to.
 */
#include "Lark/Handicaps/Screens/HandicapScreens.h"

#include "Core/Format.h"
#include "Lark/Controls/Overlays/InfoPopup.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Handicaps {

using namespace Stage;
using Texts::ScriptLocalization::Get;

WHSService& Whs() { return Services::Need<WHSService>(); }

std::string FederationName()
{
    switch (Whs().Manager.ProviderType()) {
    case WHSProvider::UHS:
        return Get("Federation_UHS");
    case WHSProvider::SGF:
        return Get("Federation_SGF");
    case WHSProvider::RFEG:
        return Get("Federation_RFEG");
    case WHSProvider::GSI:
        return Get("Federation_GSI");
    case WHSProvider::DGU:
        return Get("Federation_DGU");
    default:
        return {};
    }
}

bool HasActiveProvider() { return Whs().Manager.Current() && Whs().IsLoginEnabled(); }

Task<ErrorPtr> LinkAccount(IProviderAuthToken const& token, bool forceOverride)
{
    // DuplicateAction isn't passed on. The data is fetched instead, and the caller gets the result
    // of that, which is null on success.
    auto const error = co_await Whs().Manager.Login(token, forceOverride);
    co_return error == Error::DuplicateAction() ? co_await Whs().Manager.UpdateAllData() : error;
}

void ShowInfo(std::string_view titleTerm, std::string_view textTerm)
{
    OpenOverlay<Controls::InfoPopup>("Controls/InfoPopup")->Setup(Get(titleTerm), Get(textTerm));
}

void ReportError(ErrorPtr const& error, std::string const& source)
{
    if (!error)
        return;
    // The first source named stays, so an error that already knows its origin keeps it when a
    // caller reports it.
    if (error->Source.empty())
        error->Source = source;
    error->DebugLog(source + ": ");
    Whs().Analytics.LogError(error);
}

void ShowError(ErrorPtr const& error, std::string const& source)
{
    ReportError(error, source);
    Shell::PopupManager::Error(error);
}

void ShowError(Shell::ViewBase const& view, ErrorPtr const& error, std::string const& source)
{
    ReportError(error, source);
    // The error is logged even if the view has closed in the meantime. Only the popup depends on
    // the view.
    if (view.ShouldUpdate())
        Shell::PopupManager::Error(error);
}

std::string WithOrigin(std::string const& route, std::string const& origin)
{
    // "/a" with the origin "b" gives "/a/from/b", and without an origin it stays "/a".
    return origin.empty() ? route : route + "/from/" + origin;
}

std::string GetReturnRoute(std::string const& origin)
{
    auto const roundId = GameSession::GameManager::CurrentRoundId();
    if (origin == WHSService::RoutingIdentifierScoreEntry)
        return Format::Text("/enterscore/{0}", roundId);
    if (origin == WHSService::RoutingIdentifierUserSettings)
        return "/usersettings/personalinformation";
    if (origin == WHSService::RoutingIdentifierScorecard)
        return "/handicap/sendscorecard";
    if (origin == WHSService::RoutingIdentifierRoundSummary)
        return Format::Text("/roundsummaryview/{0}/{1}/enablehandicap", roundId, Shell::SignedInUserId());
    // An empty or unknown origin ends up here.
    return "/landingpage";
}

}
