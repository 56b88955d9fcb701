/*
 * Shows the linked membership and lets the golfer confirm it, go back or change the user.
 * Confirming updates the history, looks up the home club, drops the login pages from the routing
 * history and leaves for score entry, the profile update or the origin. The other ways out first
 * log out through Unlink and stay on the page if that fails. The origin route read in OnOpen
 * steers nearly all of these choices, and one LatestLoad is shared by confirming and unlinking, so
 * that the back button can tell when either is waiting.
 */
#include <string>

#include "Core/DateTime.h"
#include "Core/DateTimeExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/Courses/Services/ClubAPI.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Screens/Rounds/HandicapRoundToggleNotification.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Linking/FGULoginPopup.h"
#include "Lark/Handicaps/Screens/Linking/SGFLoginPopup.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::LoadingIndicator;
using Shell::Router;
namespace GameManager = GameSession::GameManager;

namespace {

// Stands for no change of club. It fills a segment of the update route, as in
// "/whs/updateuser/-/main", where an empty id would leave a gap.
constexpr char SameClub[] = "-";

bool IsLoginRoute(std::string const& route)
{
    return route.starts_with("/provider/") || route.starts_with("/whs/info");
}

// The id of Lark's club for the federation's home club, if the profile has another.
Task<std::string> MatchHomeClub()
{
    // Whatever prevents a clear match ends in SameClub. A failed lookup is reported but doesn't
    // stop the confirmation.
    auto const session = Whs().Manager.Current();
    if (!session || !session->Membership || Text::IsBlank(session->Membership->HomeClubId))
        co_return SameClub;
    auto const mapping = co_await Courses::ClubAPI::InternalClubForProviderClub(
        session->Membership->HomeClubId, WHSProviderExtensions::ToServerString(session->Type));
    ReportError(mapping.Error(), "WHSConfirmAccountView::GetLarkClubForProviderClub");
    auto const user = Shell::SignedInUser();
    // If the lookup gives "17" and the profile's club is 17, nothing has to change; with 12 in the
    // profile the result is "17".
    if (mapping.HasError() || mapping.Value().ClubId.empty() || !user
        || mapping.Value().ClubId == std::to_string(user->HomeClubId))
        co_return SameClub;
    co_return mapping.Value().ClubId;
}

// Tells whether the federation's data differs from the profile in club, gender or birthday, so
// that an update is worth offering.
bool ShouldUpdateUserData(std::string const& clubId)
{
    auto const user = Shell::SignedInUser();
    if (!user)
        return false;
    if (clubId != SameClub)
        return true;
    // The line below dereferences the session and its membership without a test, and relies on
    // IsReady for both.
    if (!Whs().Manager.IsReady())
        return false;
    auto const& member = *Whs().Manager.Current()->Membership;
    // Values that the federation doesn't know are no difference: an unknown gender or an unset
    // birthday is skipped. Birthdays are compared by day and need a value on both sides.
    return (member.Gender != Gender::unknown && member.Gender != user->Gender)
        || (!member.Birthday.IsDefault() && user->Birthday()
            && DateTimeExtensions::DaysBetween(member.Birthday, *user->Birthday()) != 0);
}

// With club "17", a golfer from the settings or the round summary gets "/whs/updateuser/17/" and
// that origin, and others get "/whs/updateuser/17/main". The scorecard skips the update and is
// returned to directly, as is every origin when nothing differs.
std::string RouteAfterLinking(std::string const& origin, std::string const& clubId)
{
    if (origin == WHSService::RoutingIdentifierScorecard || !ShouldUpdateUserData(clubId))
        return GetReturnRoute(origin);
    bool const returns =
        origin == WHSService::RoutingIdentifierUserSettings || origin == WHSService::RoutingIdentifierRoundSummary;
    return "/whs/updateuser/" + clubId + "/" + (returns ? origin : "main");
}

Task<> TryToggleHCPRound()
{
    LoadingIndicator::Scope const loading(BlockingWait);
    auto const error = co_await Whs().Rounds.ToggleHandicapRound(
        GameManager::Current(), /*enabled=*/true, GameManager::CurrentRoundId());
    ShowError(error, "WHSConfirmAccountView::TryToggleHCPRound");
}

void ReturnToScoreEntry()
{
    Services::Need<GameSession::GameService>().Routing.RouteToEnterScore();
    auto const toggle = [] { TaskUtils::Forget(TryToggleHCPRound()); };
    // If the notification doesn't open, the round is switched on at once; if it does, the toggle
    // is left to it. Without a current round there is nothing to switch.
    if (GameManager::CurrentRound() && !HandicapRoundToggleNotification::TryOpen(toggle))
        toggle();
}

}

// Shows the membership that a login has just linked. Whoever doesn't confirm it is unlinked again. The view keeps no
// history, so the latest entry is the screen before it.
class WHSConfirmAccountView final : public Shell::ViewBase, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Closing the page without a decision would leave the account linked, so the back button is
    // sent through OnClick_Back.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override;

private:
    static constexpr float SuccessAnimationSpeed = 0.45f; // Seconds.
    static constexpr int ExitUponSuccessDelayInMS = 2400;

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnLanguageChanged() override {}
    void ShowMembership();
    void ShowSuccess();

    Task<> OnClick_OK();
    Task<> OnClick_Back();
    Task<> OnClick_DoubleBack();
    Task<> OnClick_ChangeUser();
    Task<bool> Unlink(std::string method);

    Handle<Node> _topBar;
    Handle<Node> _backButton;
    Handle<Media::UserAvatar> _avatar;
    Handle<Label> _name;
    Handle<Label> _clubName;
    Handle<Label> _userId;
    Handle<Label> _hcp;
    Handle<Node> _registrationInfoText;
    Handle<Node> _optionalButtonsContainer;
    Handle<Label> _changeUserText;
    Handle<Node> _confirmationContainer;
    Handle<Node> _confirmSuccessContainer;
    Handle<Graphic> _fader;
    std::string _fromRoute;
    bool _isGolferIdLogin = false;
    TweenSlot _animation;
    // Waits for the requests of both confirming and unlinking.
    LatestLoad _confirmation{this};
};

void WHSConfirmAccountView::OnOpen(Shell::ViewContext const& context, bool)
{
    using enum WHSProvider;
    _fromRoute = context.GetParamOrDefault("callback");
    _isGolferIdLogin = context.GetParamOrDefault("login") == WHSService::FGUGolferID;
    // While the provider's data isn't ready the missing login proves nothing, so the page opens
    // and the check at the end covers it if there is no membership.
    if (ProviderAPI::IsReady() && !Whs().Manager.IsLoggedIn()) { // A link has led here before anything was linked.
        Router::Next(WithOrigin("/whs/info", _fromRoute));
        return;
    }
    Whs().Analytics.LogWHSEvent("WHSConfirmAccountViewOpen", GameManager::CurrentRoundId());

    auto const provider = Whs().Manager.ProviderType();
    // During registration the page explains itself with an extra text, hides the back button and
    // words the change of user differently.
    bool const isRegistration =
        (provider == UHS || provider == Lark) && _fromRoute == WHSService::RoutingIdentifierRegistration;
    _topBar->SetActive(true);
    _backButton->SetActive(!isRegistration && provider != DGU);
    _avatar->GetNode()->SetActive(provider != RFEG && provider != DGU);
    _registrationInfoText->SetActive(isRegistration);
    _optionalButtonsContainer->SetActive(provider != GSI && provider != DGU);
    _changeUserText->SetTerm(
        isRegistration ? "FGUConfirmAccount_ChangeUser_Registration" : "FGUConfirmAccount_ChangeUser");
    ShowMembership();

    // Undoes what ShowSuccess does to the two containers, in case the view is opened again after a
    // confirmation.
    _confirmationContainer->SetAnchoredX(0);
    _confirmationContainer->GetComponent<CanvasGroup>()->IsInteractable = true;
    _confirmSuccessContainer->SetActive(false);
    _fader->SetAlpha(1);
    _animation = Tweens::Fade(_fader.Get(), 0, 0.3f)->SetEase(Ease::Linear);
    // Comes last, so that the failure page covers a page that is already set up with blank labels.
    if (auto const session = Whs().Manager.Current(); !session || !session->Membership)
        Controls::FailedPage::Cover(*this, Error::WHSLinkInvalid());
}

void WHSConfirmAccountView::ShowMembership()
{
    auto const session = Whs().Manager.Current();
    // An empty record stands in for a missing membership, which clears texts from an earlier
    // opening.
    auto const member = session && session->Membership ? *session->Membership : WHSMembershipData();
    _name->SetText(Texts::Outside(member.Name));
    _clubName->SetText(Texts::Outside(member.HomeClubName));
    _userId->SetText(Texts::Outside(member.MemberId));
    _hcp->SetText(Whs().Manager.Hcp());
    _avatar->SetupForCurrentUser();
}

Task<> WHSConfirmAccountView::OnClick_OK()
{
    std::string clubId;
    {
        // The scope ends before the success animation, which the indicator would otherwise block.
        LoadingIndicator::Scope const loading(BlockingWait);
        auto const error = co_await _confirmation.Only(Whs().Manager.UpdateHistory());
        // The page stays as it was, so the golfer can press OK again.
        if (error)
            co_return ShowError(error, "WHSConfirmAccountView::OnClick_OK");
        // Kept for the route at the end, which is chosen after the profile has been refreshed.
        clubId = co_await _confirmation.Only(MatchHomeClub());
        (void)co_await _confirmation.Only(Services::Need<Shell::CurrentUser>().Refresh());
    }
    // Going back from the next page must not lead into a login that is already done. A login may
    // have left several entries, hence the loop.
    while (IsLoginRoute(Router::History().GetLatestEntry().Uri))
        Router::History().RemoveLatest();
    // A golfer in the middle of a round returns at once, without the animation, its delay or the
    // handicap sync below.
    if (_fromRoute == WHSService::RoutingIdentifierScoreEntry)
        co_return ReturnToScoreEntry();

    ShowSuccess();
    // The slide takes 450 of the 2400 ms, so the success text stands still for about 1950 ms.
    co_await _confirmation.Only(TaskUtils::SafeDelay(ExitUponSuccessDelayInMS));
    auto const error = co_await _confirmation.Only(Whs().Manager.TrySyncHcpWithProvider());
    // A failed sync is shown but doesn't hold the golfer here, since the account is linked by now.
    ShowError(error, "WHSConfirmAccountView::OnClick_OK");
    Router::Next(RouteAfterLinking(_fromRoute, clubId));
}

// Both containers move left by one page width. At a width of 400 the confirmation goes from 0 to
// -400 while the success goes from 400 to 0.
void WHSConfirmAccountView::ShowSuccess()
{
    auto const slide = [](Handle<Node> const& node, float x) {
        return Tweens::AnchoredX(node.Get(), x, SuccessAnimationSpeed)->SetEase(Ease::OutBack)->SetSnapping();
    };
    auto const width = GetNode()->Width();
    _topBar->SetActive(false);
    // Keeps the buttons from being pressed again while they slide out.
    _confirmationContainer->GetComponent<CanvasGroup>()->IsInteractable = false;
    _confirmSuccessContainer->SetAnchoredX(width);
    _confirmSuccessContainer->SetActive(true);
    // The new animation takes the slot of the opening fade, so the fader is cleared by hand in
    // case that fade hadn't finished.
    _fader->SetAlpha(0);
    _animation =
        Tweens::NewSequence()->Append(slide(_confirmationContainer, -width))->Join(slide(_confirmSuccessContainer, 0));
}

void WHSConfirmAccountView::OnBackNavigationRequested()
{
    // A back press is ignored while a confirmation or an unlinking is waiting, so the two don't
    // cross.
    if (!_confirmation.IsWaiting())
        TaskUtils::Forget(OnClick_Back());
}

Task<> WHSConfirmAccountView::OnClick_Back()
{
    bool const isUnlinked = co_await Unlink("OnClick_Back");
    if (!isUnlinked)
        co_return;
    // The provider is read after the logout. UHS, or a manager without a current session, goes to
    // the info page instead of the previous one.
    if (Whs().Manager.Current() && Whs().Manager.ProviderType() != WHSProvider::UHS)
        Router::PreviousOrDefault();
    else
        Router::Next(WithOrigin("/whs/info", _fromRoute));
}

// Removes one login page from the history first, so that the step back in OnClick_Back lands on
// the page before it. It isn't a coroutine itself and hands on the task of OnClick_Back.
Task<> WHSConfirmAccountView::OnClick_DoubleBack()
{
    if (IsLoginRoute(Router::History().GetLatestEntry().Uri))
        Router::History().RemoveLatest();
    return OnClick_Back();
}

// Unlinks and then returns to the login that fits the provider, with the origin passed along so
// that a new login ends up in the same place.
Task<> WHSConfirmAccountView::OnClick_ChangeUser()
{
    bool const isUnlinked = co_await Unlink("OnClick_ChangeUser");
    if (!isUnlinked)
        co_return;
    auto const provider = Whs().Manager.ProviderType();
    if (provider == WHSProvider::SGF) {
        // The info page is requested first, and the sheet is then opened on top.
        Router::Next(WithOrigin("/whs/info", _fromRoute));
        SGFLoginPopup::Open(_fromRoute);
    } else if (provider != WHSProvider::UHS) {
        Whs().OpenProvider(_fromRoute);
    } else if (_isGolferIdLogin) {
        // A golfer who signed in with a golfer id gets that popup again; other UHS logins go
        // through the link page below.
        Router::Next(WithOrigin("/whs/info", _fromRoute));
        FGULoginPopup::Open(_fromRoute);
    } else {
        Router::Next(WithOrigin("/provider/fgu/link", _fromRoute));
    }
}

// Returns true if the logout succeeded. The error is shown here under the caller's name, so
// callers just stop on false.
Task<bool> WHSConfirmAccountView::Unlink(std::string method)
{
    LoadingIndicator::Scope const loading(BlockingWait);
    auto const error = co_await _confirmation.Only(Whs().Manager.Logout());
    ShowError(error, "WHSConfirmAccountView::" + method);
    co_return !error;
}

MemberTable const& WHSConfirmAccountView::Members()
{
    static auto const table = MemberTable::Of<WHSConfirmAccountView, ViewBase>({
        Field<&WHSConfirmAccountView::_topBar>(),
        Field<&WHSConfirmAccountView::_backButton>(),
        Field<&WHSConfirmAccountView::_avatar>(),
        Field<&WHSConfirmAccountView::_name>(),
        Field<&WHSConfirmAccountView::_clubName>(),
        Field<&WHSConfirmAccountView::_userId>(),
        Field<&WHSConfirmAccountView::_hcp>(),
        Field<&WHSConfirmAccountView::_registrationInfoText>(),
        Field<&WHSConfirmAccountView::_optionalButtonsContainer>(),
        Field<&WHSConfirmAccountView::_changeUserText>(),
        Field<&WHSConfirmAccountView::_confirmationContainer>(),
        Field<&WHSConfirmAccountView::_confirmSuccessContainer>(),
        Field<&WHSConfirmAccountView::_fader>(),
        Handler<&WHSConfirmAccountView::OnClick_OK>(),
        Handler<&WHSConfirmAccountView::OnClick_Back>(),
        Handler<&WHSConfirmAccountView::OnClick_DoubleBack>(),
        Handler<&WHSConfirmAccountView::OnClick_ChangeUser>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSConfirmAccountView>("WHSConfirmAccountView");

}
