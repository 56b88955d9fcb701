#pragma once

#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Chat/Model/Conversation.h"
#include "Lark/Storage/Drafts.h"

// What the golfer writes in conversations, until the server has taken it.
namespace Lark::Chat::Outbox {

// Where the drafts are (Storage/Drafts.h): of the next message, and of an edit.
std::string PlaceOf(std::string const& conversationId);
std::string EditPlaceOf(Message const& message);

// False after a failure, which the golfer has been told. New messages are back in their conversation's place then.
Task<bool> SendNew(MessagePtr message);
Task<bool> SendEdit(MessagePtr message);

bool IsSending(std::string const& conversationId);
void PutBack(std::string const& place); // What was on its way when Lark ended.
// The answer may have got lost, when the stream of events has brought the message already.
bool HasArrived(Storage::Draft const& draft, std::vector<MessagePtr> const& messages);

}
