/*
 * Opens one popup in two forms, told apart by whether there is a callback: a notice with one
 * button, or a question with two. Both public openers go through Open, which fills the texts,
 * picks the buttons and hands the callback over; the close handler then answers and releases the
 * overlay to the pool.
 */
#include "Lark/Play/Screens/Keyboard/ScoreVerificationOverlay.h"

#include <utility>

#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Stage;

void ScoreVerificationOverlay::OpenAsNotification()
{
    Open("ScoreVerification_Notification_Title", "ScoreVerification_Notification_Description", /*onAnswer=*/{});
}

// An empty callback would bring the notice's single button under the question's texts.
void ScoreVerificationOverlay::OpenAsVerification(std::function<void(bool)> onAnswer)
{
    Open("ScoreVerification_Verify_Title", "ScoreVerification_Verify_Description", std::move(onAnswer));
}

void ScoreVerificationOverlay::Open(
    char const* titleTerm, char const* descriptionTerm, std::function<void(bool)> onAnswer)
{
    auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView<ScoreVerificationOverlay>(
        "UI/Play/ScoreVerificationOverlay", /*ignoreStatusBarAndSafeArea=*/true);
    // Read before the callback is moved away below, since a moved function no longer tells whether
    // it was set.
    bool const isQuestion = bool(onAnswer);
    overlay->_title->SetText(Texts::ScriptLocalization::Get(titleTerm));
    overlay->_description->SetText(Texts::ScriptLocalization::Get(descriptionTerm));
    // All three are set each time, because a pooled overlay can still have the buttons of its last
    // use.
    overlay->_continueButton->SetActive(!isQuestion);
    overlay->_verifyButton->SetActive(isQuestion);
    overlay->_backButton->SetActive(isQuestion);
    overlay->SetReceiver(std::move(onAnswer));
    SetCurrentPopup(overlay);
}

// The overlay is released only if Answer returns true; otherwise it stays.
void ScoreVerificationOverlay::OnClick_Close(bool isVerified)
{
    if (Answer(isVerified))
        PoolingSystem::Release(this);
}

MemberTable const& ScoreVerificationOverlay::Members()
{
    static auto const table = MemberTable::Of<ScoreVerificationOverlay>({
        Field<&ScoreVerificationOverlay::_title>(),
        Field<&ScoreVerificationOverlay::_description>(),
        Field<&ScoreVerificationOverlay::_continueButton>(),
        Field<&ScoreVerificationOverlay::_verifyButton>(),
        Field<&ScoreVerificationOverlay::_backButton>(),
        Handler<&ScoreVerificationOverlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ScoreVerificationOverlay>("ScoreVerificationOverlay");

}
