/*
 * Runs a question in two steps over one view. In the first the golfer can send the card again with
 * force set, or tap delete; in the second another tap on delete withdraws the round, and cancel
 * leads back. One flag holds the step. The view is released after a success, so that after an
 * error the golfer can try again.
 */
#include "Lark/Handicaps/Screens/Rounds/WHSSendConfirm.h"

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Rounds/WHSSubmit.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::LoadingIndicator;
namespace GameManager = GameSession::GameManager;

void WHSSendConfirm::HandleHcpSendFail(std::string const& marker)
{
    auto const overlay = OpenOverlay<WHSSendConfirm>("UI/Views/WHSSendConfirm");
    overlay->_marker = marker;
    // Puts the buttons and text in the first step, whatever step a reused view was left in.
    overlay->SetConfirming(false);
}

void WHSSendConfirm::SetConfirming(bool isConfirming)
{
    _confirm = isConfirming;
    _sendButton->SetActive(!isConfirming);
    _cancelButton->SetActive(isConfirming);
    _text->SetTerm(isConfirming ? "WHSSend_ConfirmDeletionText" : "WHSSend_Text");
}

Task<> WHSSendConfirm::OnClick_Send()
{
    LoadingIndicator::Scope const loading(BlockingWait);
    // Taken before the wait, to be compared with the current game afterwards.
    auto const game = GameManager::Current();
    auto const error = co_await Whs().Rounds.SendRound(
        _marker, Shell::SignedInUserId(), GameManager::CurrentRoundId(), /*force=*/true);
    if (error)
        co_return ShowError(error, "WHSSendConfirm::OnClick_Send");
    if (GameManager::Current() == game) // Else a link has opened another one, which its button would end.
        WHSSubmit::Open({});
    PoolingSystem::Release(this);
}

Task<> WHSSendConfirm::OnClick_Delete()
{
    // The first tap just switches the step, and the round is untouched until the second.
    if (!_confirm)
        co_return SetConfirming(true);
    // On false the error has already been shown, so the view simply stays open.
    if (co_await WHSSubmit::EndWithoutHandicap())
        PoolingSystem::Release(this);
}

MemberTable const& WHSSendConfirm::Members()
{
    static auto const table = MemberTable::Of<WHSSendConfirm>({
        Field<&WHSSendConfirm::_text>(),
        Field<&WHSSendConfirm::_sendButton>(),
        Field<&WHSSendConfirm::_cancelButton>(),
        Handler<&WHSSendConfirm::OnClick_Send>(),
        Handler<&WHSSendConfirm::OnClick_Delete>(),
        Handler<&WHSSendConfirm::OnClick_Cancel>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSSendConfirm>("WHSSendConfirm");

}
