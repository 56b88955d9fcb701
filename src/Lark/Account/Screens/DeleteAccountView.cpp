/*
 * Deletes the account of the signed-in golfer after a confirmation, then removes what the phone
 * keeps of it. Delete removes the address from the campaign service, sends unsent scores, asks the
 * server to delete the account, and only then clears session, drafts, Apple credentials and
 * navigation history. The session can change during each wait, so the user id taken at the start
 * is compared with the current one before the steps that depend on it.
 */
#include "Lark/Account/Screens/DeleteAccountView.h"

#include "Core/WaitAtMost.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Notifications/Services/OneSignalService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

Task<> DeleteAccountView::OnClick_Delete()
{
    bool const isConfirmed =
        co_await PopupManager::Confirm(Get("DeleteAccountView_TextTitle"), Get("DeleteAccountView_ConfirmText"));
    // The view may have been hidden while the question was open. The answer then no longer counts.
    if (!isConfirmed || !GetNode()->IsActiveInHierarchy())
        co_return;
    co_await Delete();
}

Task<> DeleteAccountView::Delete()
{
    auto& session = Services::Need<Api::Session>();
    auto& users = Services::Need<Api::UserAPI>();
    Analytics::Log("DeleteAccount");
    // Copied, because the session's data may belong to somebody else after a wait.
    auto const userId = session.Data().UserId;
    auto const user = co_await users.GetByID(userId, /*forceRefresh=*/true);
    // Remembers whether the session worked before the deletion. Otherwise an ended session
    // afterwards would prove nothing.
    bool const wasSignedIn = !user.HasError() && user.Value();
    // Problems with the address are only logged and don't stop the deletion.
    if (user.HasError())
        Analytics::LogError(user.Error());
    else if (!user.Value() || user.Value()->Email.empty())
        Analytics::LogError(Error::Make(
            "DeleteAccountView::Delete: No email found for user when deleting account.", ErrorCode::Account));
    else if (auto const campaigns = Services::Get<Notifications::OneSignalService>())
        campaigns->RemoveEmail(user.Value()->Email);
    // Whoever keeps the scores of friends may have some that only this phone knows.
    constexpr int SendingPatience = 10'000; // Milliseconds.
    // Waits ten seconds at most, so that a poor connection can't hold up the deletion for long.
    co_await WaitAtMost(SendingPatience, Services::Need<GameSession::GameService>().Sync.SendAll());
    if (session.Data().UserId != userId)
        co_return; // The golfer has signed out instead, and keeps the account.
    auto const error = co_await users.Delete(userId);
    // The server's answer may have got lost. If the session has ended since the last one, the account is gone.
    bool isSignedIn = error && !Api::Connection::IsUnauthorized(*error);
    // Status 0 leaves the outcome open, so the session itself is asked whether it is still valid.
    if (error && Api::Connection::StatusOf(*error) == 0)
        isSignedIn = co_await session.ValidateSession(/*isEndExpected=*/true);
    // Suppose the delete call fails as unauthorized. If the user could be loaded before, both
    // parts in brackets are false and the cleanup goes on as after a success. If not, the session
    // may have ended earlier for another reason, so the error is shown and everything is kept.
    if (error && (isSignedIn || !wasSignedIn)) {
        PopupManager::Error(error);
        error->DebugLog("DeleteAccountView::Delete: ");
        Analytics::LogError(error);
        co_return;
    }
    // Checked again, since the session may have ended or changed during the calls above. Somebody
    // else's session must stay.
    if (session.Data().UserId == userId)
        session.Clear(); // Leads to the sign-in.
    Storage::Drafts::RemoveAllOf(userId);
    Services::Need<Api::AppleService>().Auth.SetCredentials(std::nullopt);
    // Removes the earlier entries, so that going back can't lead to screens of the deleted
    // account.
    Shell::Router::History().Clear(/*keepLatest=*/true);
    Close();
}

void DeleteAccountView::Close() { Stage::PoolingSystem::Release(this); }

MemberTable const& DeleteAccountView::Members()
{
    static auto const table = MemberTable::Of<DeleteAccountView>({
        Handler<&DeleteAccountView::OnClick_Delete>(),
        Handler<&DeleteAccountView::OnClick_Cancel>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<DeleteAccountView>("DeleteAccountView");

}
