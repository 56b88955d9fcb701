#include "Lark/Play/Screens/Keyboard/ConfirmScoreOverlay.h"

#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Overlays/PopupWindow.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Stage;
using namespace Texts;

namespace {

struct Question {
    char const* Badge;
    char const* TitleTerm;
    char const* TextTerm;
    char const* ConfirmTerm;
    char const* CancelTerm;
};

// By ScoreType.
constexpr Question Questions[] = {
    {"1", "EnterScore_ConfirmHIO_Title", "EnterScore_ConfirmHIO_Text", "EnterScore_ConfirmHIO_Confirm",
        "EnterScore_ConfirmHIO_Cancel"},
    {"-3", "EnterScore_ConfirmAlbatross_Title", "EnterScore_ConfirmAlbatross_Text",
        "EnterScore_ConfirmAlbatross_Confirm", "EnterScore_ConfirmAlbatross_Cancel"},
    {"-2", "EnterScore_ConfirmEagle_Title", "EnterScore_ConfirmEagle_Text", "EnterScore_ConfirmEagle_Confirm",
        "EnterScore_ConfirmEagle_Cancel"},
};

}

std::optional<ScoreType> GetExceptionalScore(int strokes, int par)
{
    if (strokes < 1)
        return std::nullopt;
    if (strokes == 1)
        return ScoreType::HoleInOne;
    if (strokes == par - 2)
        return ScoreType::Eagle;
    if (strokes == par - 3)
        return ScoreType::Albatross;
    return std::nullopt;
}

Task<bool> ConfirmScoreOverlay::Open(ScoreType scoreType)
{
    auto const overlay = Shell::AppCanvas::Instance()->OpenResourceToView<ConfirmScoreOverlay>(
        "UI/Play/ConfirmScoreOverlay", /*ignoreStatusBarAndSafeArea=*/true);
    auto const& question = Questions[int(scoreType)];
    overlay->_badge->SetText(question.Badge);
    overlay->_title->SetText(ScriptLocalization::Get(question.TitleTerm));
    overlay->_content->SetText(ScriptLocalization::Get(question.TextTerm));
    overlay->_confirmText->SetText(ScriptLocalization::Get(question.ConfirmTerm));
    overlay->_cancelText->SetText(ScriptLocalization::Get(question.CancelTerm));
    // So the back key closes the question, and not the keyboard below it.
    Shell::PopupWindow::SetCurrentPopup(overlay->GetNode()->GetOrAddComponent<Shell::PopupWindow>());
    return overlay->Ask();
}

void ConfirmScoreOverlay::Withdraw()
{
    auto const popup = Shell::PopupWindow::CurrentPopup();
    if (popup && popup->GetNode()->GetComponent<ConfirmScoreOverlay>())
        Shell::PopupWindow::SetCurrentPopup(nullptr);
}

MemberTable const& ConfirmScoreOverlay::Members()
{
    static auto const table = MemberTable::Of<ConfirmScoreOverlay>({
        Field<&ConfirmScoreOverlay::_badge>(),
        Field<&ConfirmScoreOverlay::_title>(),
        Field<&ConfirmScoreOverlay::_content>(),
        Field<&ConfirmScoreOverlay::_confirmText>(),
        Field<&ConfirmScoreOverlay::_cancelText>(),
        Handler<&ConfirmScoreOverlay::OnClick_Confirm>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ConfirmScoreOverlay>("ConfirmScoreOverlay");

}
