/*
 * Shows a message with a single button and hands the press on as the answer. Open gets the popup
 * from the canvas, has Setup fill it and then makes it the current one; an accepted answer
 * releases it to the PoolingSystem. Setup sets every text, both visibilities and the scroll
 * position each time, so nothing of an earlier message remains.
 */
#include "Lark/Shell/Overlays/OkPopup.h"

#include "Core/MemberTable.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/PoolingSystem.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Shell {

using namespace Stage;

void OkPopup::Open(std::string const& title, std::string const& text, std::string const& okButtonText,
    std::function<void(bool)> onClick)
{
    auto const canvas = AppCanvas::Instance();
    auto const popup = canvas
        ? canvas->OpenResourceToView<OkPopup>("UI/Overlays/OkPopup", /*ignoreStatusBarAndSafeArea=*/true)
        : nullptr;
    // The message is dropped here, and onClick isn't called.
    if (!popup)
        return;
    popup->Setup(title, text, okButtonText, std::move(onClick));
    SetCurrentPopup(popup);
}

void OkPopup::Setup(std::string const& title, std::string const& text, std::string const& okButtonText,
    std::function<void(bool)> onClick)
{
    _title->SetText(title);
    // Called for both cases, as a title hidden for one message must appear again for the next.
    SceneNodeExtensions::SetActive(_title, !title.empty());
    _content->SetText(text);
    SceneNodeExtensions::SetActive(_descriptionScrollRect, !text.empty());
    // Undoes any scrolling left from an earlier message.
    _descriptionScrollRect->SetVerticalPosition(1);
    _okButtonText->SetText(okButtonText.empty() ? Texts::ScriptLocalization::Get("OK") : okButtonText);
    SetReceiver(std::move(onClick));
    // The button has no field of its own; it is found from its label, by searching upwards.
    AnswerByReturn(_okButtonText->GetNode()->GetComponentInParent<Button>());
}

void OkPopup::OnClick_Confirm(bool isConfirmed)
{
    // If Answer returns false the popup isn't released by this press.
    if (Answer(isConfirmed))
        PoolingSystem::Release(this);
}

MemberTable const& OkPopup::Members()
{
    static auto const table = MemberTable::Of<OkPopup>({
        Field<&OkPopup::_title>(),
        Field<&OkPopup::_content>(),
        Field<&OkPopup::_okButtonText>(),
        Field<&OkPopup::_descriptionScrollRect>(),
        Handler<&OkPopup::OnClick_Confirm>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<OkPopup>("OkPopup");

}
