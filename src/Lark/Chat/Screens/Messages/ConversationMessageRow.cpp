#include "Lark/Chat/Screens/Messages/ConversationMessageRow.h"

#include "Lark/Base/TimeService.h"
#include "Lark/Chat/Model/MessageFormatter.h"
#include "Lark/Chat/Screens/Messages/ConversationMediaComponent.h"
#include "Lark/Chat/Services/ConversationMemberUtils.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

using namespace Stage;
using Texts::ScriptLocalization::Get;

namespace {

bool AreGrouped(MessagePtr const& older, MessagePtr const& newer)
{
    return older && newer && !older->IsSystemMessage() && !newer->IsSystemMessage()
        && older->Sender.Id == newer->Sender.Id
        && newer->CreatedAt - older->CreatedAt
        < TimeSpan::FromSeconds(ConversationMessageRow::HideDateIntervalInSeconds);
}

std::string TextOf(MessagePtr const& message, std::string_view conversationType = {})
{
    if (!message->IsSystemMessage() && ConversationMemberUtils::IsBlocked(message->Sender.Id))
        return Get("MessageBlocked");
    return MessageFormatter::Format(message.get(), {.ConversationType = conversationType});
}

void ShowIfAny(Label& label, std::string const& text)
{
    label.SetText(text);
    label.GetNode()->SetActive(!text.empty());
}

}

void ConversationMessageRow::OnCreate()
{
    _longPresses = GetNode()->AddComponent<LongPressGesture>()->OnGesture.Add([this](Gesture const& press) {
        bool const isActionable = OnLongPress && _message && !_message->IsDeleted && !_message->IsSystemMessage();
        if (press.Phase == GesturePhase::Started && isActionable)
            OnLongPress(*this);
    });
}

void ConversationMessageRow::SetData(
    Conversation const& conversation, MessagePtr const& message, Neighbours const& neighbours)
{
    _message = message;
    ShowIfAny(*_body, TextOf(message, conversation.Type));
    if (!_note)
        return;

    bool const endsGroup = !AreGrouped(message, neighbours.Newer);
    SetSelect(false);
    SetNote(endsGroup);
    if (_name) {
        bool const isGroupChat = conversation.Type == ConversationTypes::Group;
        bool const hasName = isGroupChat && !AreGrouped(neighbours.Older, message);
        ShowIfAny(*_name, hasName ? Texts::Outside(message->Sender.FullName()) : "");
        _avatarColumn->SetActive(isGroupChat);
        _avatar->GetNode()->SetActive(isGroupChat && endsGroup);
        if (isGroupChat && endsGroup)
            _avatar->Setup(message->Sender.Id);
    }

    bool const hidesContent = message->IsDeleted || ConversationMemberUtils::IsBlocked(message->Sender.Id);
    _media->SetMessage(hidesContent ? nullptr : message);
    SetQuote(hidesContent ? nullptr : message->IsReplyTo);
}

void ConversationMessageRow::SetNote(bool endsGroup)
{
    auto note = _message->IsEdited && !_message->IsDeleted ? Get("Edited") : "";
    if (endsGroup) {
        auto const time = TimezoneUtils::ToZone(_message->CreatedAt, TimezoneUtils::DeviceZone());
        note += (note.empty() ? "" : " ") + Texts::Globalization::ToLocalizedDate(time, "g");
    }
    ShowIfAny(*_note, note);
}

void ConversationMessageRow::SetQuote(MessagePtr const& quoted)
{
    bool const isShown = quoted && !quoted->IsSystemMessage();
    _quote->SetActive(isShown);
    if (!isShown)
        return;
    _quotedName->SetText(Texts::Outside(quoted->Sender.FullName()));
    ShowIfAny(*_quotedText, TextOf(quoted));
    _quotedMedia->SetMessage(ConversationMemberUtils::IsBlocked(quoted->Sender.Id) ? nullptr : quoted);
}

void ConversationMessageRow::SetSelect(bool isSelected)
{
    if (_selectIndicator)
        _selectIndicator->SetActive(isSelected);
}

MemberTable const& ConversationMessageRow::Members()
{
    using Row = ConversationMessageRow;
    static auto const table = MemberTable::Of<Row>({
        Field<&Row::_body>(),
        Field<&Row::_name>().Optional(),
        Field<&Row::_note>().Optional(),
        Field<&Row::_avatar>().Optional(),
        Field<&Row::_avatarColumn>().Optional(),
        Field<&Row::_media>().Optional(),
        Field<&Row::_selectIndicator>().Optional(),
        Field<&Row::_quote>().Optional(),
        Field<&Row::_quotedName>().Optional(),
        Field<&Row::_quotedText>().Optional(),
        Field<&Row::_quotedMedia>().Optional(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ConversationMessageRow>("ConversationMessageRow");

}
