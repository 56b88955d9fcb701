/*
 * Publishes a comment on a game to the round's feed from a bar that shows and hides with the
 * keyboard. Setup fills in the action, opens its draft and selects the field. Submitting publishes
 * the text, and success ends in the same path as cancelling. The bar hides once its panel has
 * moved out, unless _isUnsent holds it.
 */
#include "Lark/Social/Screens/Posts/WriteGameCommentElement.h"

#include <utility>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Controls/Layout/ViewPlacement.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Social/Screens/Posts/PublishPost.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Social {

void WriteGameCommentElement::OnCreate()
{
    _panelAdjuster->SetMoveOutCallback([this] { OnMoveOutComplete(); });
    _inputField->OnEndEdit.Add(this, [this](std::string const&, Stage::EndEditReason reason) {
        if (reason == Stage::EndEditReason::KeyboardDone)
            TaskUtils::Forget(OnClick_Submit());
    });
}

void WriteGameCommentElement::Setup(int64_t targetId, std::string customTargetName)
{
    _action = {
        .Target = targetId, .Type = PostActionTypes::CommentToUserRound, .CustomTarget = std::move(customTargetName)};
    _isUnsent = false;
    _avatar->SetupForCurrentUser();
    // The place of the draft depends on the action, which therefore has to be set first.
    _unsent.Open(*_inputField, DraftOf(PostSource::RoundFeed, _action));
    GetNode()->SetActive(true);
    _inputField->Select();
}

void WriteGameCommentElement::OnMoveOutComplete()
{
    // A text being sent, or one that failed, keeps the bar in view.
    if (!_isUnsent && !_inputField->IsSelected())
        GetNode()->SetActive(false);
}

Task<> WriteGameCommentElement::OnClick_Submit()
{
    if (Text::IsBlank(_inputField->Text()))
        co_return;
    // Set before the await, as the keyboard may go while the text is under way.
    _isUnsent = true;
    auto const error = co_await _sending.Only(
        PublishPost(PostSource::RoundFeed, _inputField->Text(), _action, /*media=*/{}, _unsent.Place()));
    if (!error)
        OnClick_Cancel();
}

void WriteGameCommentElement::OnClick_Cancel()
{
    _isUnsent = false;
    _inputField->SetText("");
    // Deselecting lets the keyboard go, and the panel's callback then hides the bar. With no
    // selection there may be no callback to wait for, so it is called directly.
    if (_inputField->IsSelected())
        _inputField->Deselect();
    else
        OnMoveOutComplete();
}

MemberTable const& WriteGameCommentElement::Members()
{
    static auto const table = MemberTable::Of<WriteGameCommentElement>({
        Field<&WriteGameCommentElement::_inputField>(),
        Field<&WriteGameCommentElement::_avatar>(),
        Field<&WriteGameCommentElement::_panelAdjuster>(),
        Handler<&WriteGameCommentElement::OnClick_Submit>(),
        Handler<&WriteGameCommentElement::OnClick_Cancel>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<WriteGameCommentElement>("WriteGameCommentElement");

}
