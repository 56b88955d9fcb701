/*
 * Sends what is typed in a bar as a comment on a post, or as an answer to one of its comments, and
 * keeps unsent text apart for each target. Setup stores the targets and FollowText ties the field
 * to the draft of the innermost one. Submitting turns a leading name into a link, awaits
 * SendComment and goes back to the bare post if that succeeded. The order of emptying the field
 * and closing the draft matters throughout, since an open draft goes along with the field.
 */
#include "Lark/Social/Screens/Posts/WriteCommentElement.h"

#include <string>
#include <utility>

#include "Core/Error.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Model/PostSource.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

namespace Drafts = Storage::Drafts;

namespace {

// As long as the text still begins with the name of who is answered.
std::string WithMention(std::string const& text, PostPtr const& answered)
{
    auto const name = answered && answered->Creator ? answered->Creator->FullName() : "";
    if (name.empty() || !text.starts_with(name))
        return text;
    // With the name "Ann Lee", the text "Ann Lee well done" becomes a link around "Ann Lee",
    // followed by " well done".
    return Format::Text("<link=\"user:{0}\"><color=#39a84e>{1}</color></link>", answered->Creator->Id, name)
        + text.substr(name.size());
}

std::string PlaceOf(Post const& target) { return Drafts::PlaceOf("Comments/" + target.Id); }

// Whether an answer was begun. The name of who is answered comes by itself.
bool HasText(Post const& target)
{
    // Setup puts the name and one space into the field, so a draft of just that counts as not
    // begun.
    auto const text = Drafts::Load(PlaceOf(target)).Text;
    return !Text::IsBlank(text) && (!target.Creator || text != target.Creator->FullName() + " ");
}

// Counts the comment or shows the error, whatever has become of the screen.
Task<ErrorPtr> SendComment(PostPtr target, std::string text, std::string draft)
{
    // A local of the coroutine, so input stays blocked through the await and is freed on either
    // return.
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const comment =
        co_await SocialAPI::PostCreate(PostSource::Post, target->Id, std::move(text), /*action=*/{}, std::move(draft));
    if (comment.HasError()) {
        comment.Error()->DebugLog("WriteFeedPost::Create: ");
        Analytics::LogError(comment.Error());
        PopupManager::Error(comment.Error());
        co_return comment.Error();
    }
    // Reached only on success. For an answer, the target is the comment, so its count of replies
    // goes up.
    ++target->Comments.TotalCount;
    PostUtils::CopyCountsToFeeds(*target);
    co_return nullptr;
}

}

void WriteCommentElement::OnCreate()
{
    _inputField->OnEndEdit.Add(this, [this](std::string const&, EndEditReason reason) {
        if (reason == EndEditReason::KeyboardDone)
            TaskUtils::Forget(OnClick_Submit());
    });
}

void WriteCommentElement::Setup(PostPtr post, PostPtr postTarget, PostPtr const& commentTarget)
{
    _post = std::move(post);
    _postTarget = std::move(postTarget);
    _commentTarget = commentTarget;
    _avatar->SetupForCurrentUser();
    // Needs the targets stored above, and must come before the name is added below, which looks at
    // the text that the field then holds.
    FollowText();
    _targetBar->SetActive(bool(_postTarget));
    if (!_postTarget)
        return;
    auto const& author = (commentTarget ? commentTarget : _postTarget)->Creator;
    auto const name = author ? author->FullName() : "";
    _targetName->SetText(
        Format::Text("<color=#404040>{0} <b>{1}</b></color> - {2}", Get("ReplyingTo"), Outside(name), Get("Cancel")));
    // Only an answer to a reply starts with a name. A text that has it already, such as a resumed
    // one, doesn't get it twice.
    if (commentTarget && !name.empty() && !_inputField->Text().starts_with(name)) {
        _inputField->SetText(name + " " + _inputField->Text());
        _inputField->MoveCaretToEnd();
    }
}

// What was typed already goes with the golfer to another comment.
void WriteCommentElement::FollowText()
{
    // The reply comes first, then the comment, then the post itself.
    auto const& target = _commentTarget ? _commentTarget : _postTarget ? _postTarget : _post;
    auto const place = target ? PlaceOf(*target) : "";
    // Setting up the same target again leaves the field and its draft as they are.
    if (place == _unsent.Place())
        return;
    auto const text = _inputField->Text();
    // Emptied while the old draft is still open, because the text moves on to the new target and
    // shouldn't stay behind at the old one.
    _inputField->SetText("");
    _unsent.Close();
    if (!target)
        return;
    _unsent.Open(*_inputField, place);
    // Typed text wins over whatever the new place had. Blank text leaves that alone.
    if (!Text::IsBlank(text))
        _inputField->SetText(text);
}

void WriteCommentElement::ResumeAnswer()
{
    if (!_post || _postTarget || !_inputField->Text().empty())
        return;
    // The first begun answer in list order wins, with a comment looked at before its own replies.
    for (auto const& comment : _post->Comments.Data) {
        if (HasText(*comment))
            return Setup(_post, comment);
        for (auto const& reply : comment->Comments.Data) {
            if (HasText(*reply))
                return Setup(_post, comment, reply);
        }
    }
}

void WriteCommentElement::Reset()
{
    // The draft is still open here, so it is emptied too. Close does these steps the other way
    // round to keep it.
    _inputField->SetText("");
    _inputField->Deselect();
    Setup(_post);
}

void WriteCommentElement::Close()
{
    // Closed before the field is emptied, so that the draft keeps its text.
    _unsent.Close();
    _inputField->SetText("");
    _inputField->Deselect();
    Setup(nullptr);
}

void WriteCommentElement::OnClick_RemoveTarget() { Reset(); }

Task<> WriteCommentElement::OnClick_Submit()
{
    if (!_post || Text::IsBlank(_inputField->Text()))
        co_return;
    auto const text = WithMention(_inputField->Text(), _commentTarget);
    // An answer to a reply is sent to the comment above it. The reply itself shows only in the
    // mention.
    auto const error = co_await _sending.Only(SendComment(_postTarget ? _postTarget : _post, text, _unsent.Place()));
    if (!error)
        Reset();
}

MemberTable const& WriteCommentElement::Members()
{
    static auto const table = MemberTable::Of<WriteCommentElement>({
        Field<&WriteCommentElement::_inputField>(),
        Field<&WriteCommentElement::_avatar>(),
        Field<&WriteCommentElement::_targetBar>(),
        Field<&WriteCommentElement::_targetName>(),
        Handler<&WriteCommentElement::OnClick_Submit>(),
        Handler<&WriteCommentElement::OnClick_RemoveTarget>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WriteCommentElement>("WriteCommentElement");

}
