// Fills resources/UI/Developers/SpecimenAccount.xml.

#include "Lark/Account/Screens/Profile/ProfileButton.h"
#include "Lark/Account/Screens/VerifyEmailView.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Notifications/Screens/NotificationElement.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

namespace {

// Gives the account controls made-up content as soon as the page starts. Nothing outside this file
// can name the class, so it is reached through its registration below.
class AccountSpecimen : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<AccountSpecimen>({
            Field<&AccountSpecimen::_plainLink>(),
            Field<&AccountSpecimen::_colouredLink>(),
            Field<&AccountSpecimen::_verifyEmail>(),
            Field<&AccountSpecimen::_subPage>(),
            Field<&AccountSpecimen::_followRow>(),
        });
        return table;
    }

private:
    void OnStart() override
    {
        _plainLink->Setup("Book a tee time", "no colour", "", "https://club.lark.example/book");
        _colouredLink->Setup("Visit the shop", "#1D4F91", "yellow", "https://club.lark.example/shop");
        ShowVerifyEmail();
        // The row reports the name of a page and the route is built from it: "privacy" would lead
        // to "/usersettings/privacy".
        _subPage->SettingsViewReference = [](std::string const& page) { Shell::Router::Next("/usersettings/" + page); };

        // Built by hand, so the row has a follower to show without a real notification. The
        // current server time, cut to whole seconds, is its timestamp.
        auto const notification = std::make_shared<Notifications::InAppNotification>();
        notification->Timestamp = int64_t(ServerTime::Time().UnixSeconds());
        notification->Body = "follows you";
        notification->Sender = std::make_shared<Api::UserObject>();
        notification->Sender->SetFirstName("Priya");
        notification->Sender->SetLastName("Raman");
        _followRow->SetPostData(notification, [](bool) {});
        // Comes after SetPostData, so that the offer is made on a row that already has its sender.
        _followRow->OfferToFollow();
    }

    // Hands itself over as the callback, so that the widget is set up afresh with the user as it
    // is by then.
    void ShowVerifyEmail()
    {
        // The callback may run after the page is gone. It therefore holds a handle and tests it,
        // where a plain "this" could dangle.
        _verifyEmail->Setup(Shell::SignedInUser(), /*isOwnProfile=*/true, [self = Handle<AccountSpecimen>(this)] {
            if (self)
                self->ShowVerifyEmail();
        });
    }

    Handle<Account::ProfileButton> _plainLink;
    Handle<Account::ProfileButton> _colouredLink;
    Handle<Account::VerifyEmailWidget> _verifyEmail;
    Handle<Controls::UIListButton> _subPage;
    Handle<Notifications::NotificationElement> _followRow;
};

// The name is what a template has to use for this component; renaming it here alone would break
// that link.
auto const Registered = Stage::ComponentType::Add<AccountSpecimen>("AccountSpecimen");

}

}
