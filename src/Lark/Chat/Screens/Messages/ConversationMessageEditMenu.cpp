#include "Lark/Chat/Screens/Messages/ConversationMessageEditMenu.h"

#include "Core/TaskUtils.h"
#include "Device/Clipboard.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Screens/Messages/ConversationWritePost.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Chat::ConversationMessageEditMenu {

namespace {

Task<> DeleteMessage(MessagePtr message)
{
    Shell::PopupManager::Error(co_await Manager().DeleteMessage(std::move(message), /*hardDelete=*/false));
}

void ShareMessage(Message const& message)
{
    TaskUtils::Forget(Media::SharingService::ShareMessage(
        message, "conversation", Texts::ScriptLocalization::Get("ShareChatMessage_Subject")));
}

}

Controls::BottomMenuOverlay* Open(
    MessagePtr const& message, Handle<ConversationWritePost> const& writeBar, std::function<void()> onMenuClosed)
{
    using enum Controls::ButtonListType;
    std::vector<Controls::ButtonListButtonConfig> rows;
    auto const add = [&](Controls::ButtonListType type, std::function<void()> action) {
        rows.push_back(Controls::ButtonListHelper::Get(type, [action](bool) { action(); }).value());
    };
    bool const isOwn = message->Sender.Id == Shell::SignedInUserId();

    add(ChatReply, [=] { writeBar->SetAction(MessageAction::ReplyPost, message); });
    if (message->Type == MessageTypes::Text)
        add(ChatCopy, [=] { Device::Clipboard::Get().SetText(message->Body); });
    else
        add(ChatShare, [=] { ShareMessage(*message); });
    if (isOwn && !message->Body.empty())
        add(ChatEdit, [=] { writeBar->SetAction(MessageAction::EditPost, message); });
    if (isOwn)
        add(ChatDelete, [=] { TaskUtils::Forget(DeleteMessage(message)); });
    return Controls::BottomMenuOverlay::OpenChatEditMenu(std::move(onMenuClosed), rows);
}

}
