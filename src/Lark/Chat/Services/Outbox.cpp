#include "Lark/Chat/Services/Outbox.h"

#include <algorithm>
#include <deque>
#include <map>
#include <utility>

#include "Core/TaskUtils.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::Chat::Outbox {

namespace Drafts = Storage::Drafts;

namespace {

// What has been sent waits below the line's own place, as the golfer already writes the next message.
std::string WaitingPlaces(std::string const& place) { return place + "/Sending/"; }

struct Waiting {
    MessagePtr Message;
    std::string Place;
    TaskSource<bool> IsSent;
};
PerUser<std::map<std::string, std::deque<Waiting>>> s_waiting; // By conversation. The first is on its way.

// One after the other, so that they arrive in their order, also when the golfer has left the conversation meanwhile.
Task<> SendWaiting(std::string conversationId, std::string place)
{
    auto const user = s_waiting.Hold();
    auto& queue = (*user)[conversationId];
    while (!queue.empty()) {
        auto const next = queue.front();
        auto const sent = co_await Manager().AddOrModifyMessage(next.Message, next.Place);
        if (!user.IsCurrent())
            co_return; // The rest waits for its author.
        auto const messages = Manager().IsActiveConversation(conversationId) ? Manager().Messages() : nullptr;
        if (!sent.HasError() || (messages && HasArrived(Drafts::Load(next.Place), messages->Data()))) {
            Drafts::Save(next.Place, {});
            queue.pop_front();
            next.IsSent.SetValue(true);
            continue;
        }
        auto const unsent = std::exchange(queue, {});
        PutBack(place);
        ShowChatError(sent.Error(), "ConversationWritePost::HandleOnEndEdit:83");
        for (auto const& waiting : unsent)
            waiting.IsSent.SetValue(false);
    }
}

}

std::string PlaceOf(std::string const& conversationId) { return Drafts::PlaceOf("Messages/" + conversationId); }
std::string EditPlaceOf(Message const& message) { return PlaceOf(message.ConversationId) + "/Edits/" + message.Id; }

Task<bool> SendNew(MessagePtr message)
{
    static int s_count = 100'000; // So that the places are in order, too.
    auto const place = PlaceOf(message->ConversationId);
    Waiting const waiting{message, WaitingPlaces(place) + std::to_string(++s_count), {}};
    Drafts::Move({place}, waiting.Place);
    auto& queue = (*s_waiting)[message->ConversationId];
    queue.push_back(waiting);
    if (queue.size() == 1)
        TaskUtils::Forget(SendWaiting(message->ConversationId, place));
    return waiting.IsSent.GetTask();
}

Task<bool> SendEdit(MessagePtr message)
{
    auto const place = EditPlaceOf(*message);
    Drafts::Save(place, {.Text = message->Body});
    auto const sent = co_await Manager().AddOrModifyMessage(message, place);
    if (sent.HasError())
        ShowChatError(sent.Error(), "ConversationWritePost::HandleOnEndEdit:83");
    co_return !sent.HasError();
}

bool IsSending(std::string const& conversationId) { return !(*s_waiting)[conversationId].empty(); }
void PutBack(std::string const& place) { Drafts::Move(Drafts::FindPlaces(WaitingPlaces(place)), place); }

bool HasArrived(Storage::Draft const& draft, std::vector<MessagePtr> const& messages)
{
    return !draft.Sent.empty() && draft.ChangedAt && std::ranges::any_of(messages, [&](MessagePtr const& message) {
        return message->Sender.Id == Shell::SignedInUserId() && message->Body == draft.Sent
            && message->CreatedAt.AddSeconds(1) >= *draft.ChangedAt; // The server tells whole seconds.
    });
}

}
