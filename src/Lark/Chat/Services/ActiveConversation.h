#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Lark/Base/AnswerGuard.h"
#include "Lark/Chat/Services/ConversationAPI.h"
#include "Lark/Chat/Services/ConversationList.h"

namespace Lark::Chat {

// The conversation that is open on the screen, with its messages, media and members. It is usually in the conversation
// list too, and changes are applied to both.
class ActiveConversation {
public:
    // Subscribers stay subscribed when the pager is replaced.
    template<typename T>
    class Pages {
    public:
        Event<std::vector<T> const&> OnUpdated;

        std::shared_ptr<Api::Pager<T>> const& Get() const { return _pager; }
        void Set(std::shared_ptr<Api::Pager<T>> pager)
        {
            _pager = std::move(pager);
            if (_pager)
                _updated = _pager->OnDataUpdated.Add([this](auto const&) { Update(); });
        }
        // A listener may close the conversation, which drops the pages.
        void Update() const
        {
            auto const kept = _pager;
            OnUpdated(kept->Data());
        }

    private:
        std::shared_ptr<Api::Pager<T>> _pager;
        Subscription _updated;
    };

    ActiveConversation(ConversationAPI const& api, ConversationList& list) : _api(api), _list(list) {}

    Event<ConversationPtr const&> OnUpdated;
    Pages<MessagePtr> Messages; // Newest first.
    Pages<MessagePtr> Media;
    Pages<ConversationMemberPtr> Members;

    ConversationPtr const& Get() const { return _conversation; }
    bool Is(std::string const& id) const { return _conversation->Id == id; }
    void Set(ConversationPtr conversation, bool forceRefresh); // None or a deleted one closes it.
    int TimesClosed() const { return _timesClosed; } // For who waits for a conversation to open it.
    void RemoveMessage(std::string const& id);

    // These are for every conversation, open or only listed.
    void AddOrModify(ConversationPtr const& conversation);
    void AddOrModifyMessage(MessagePtr const& message);
    void AddOrModifyMember(ConversationPtr const& conversation, ConversationMemberPtr const& member);
    void SetViewer(std::string const& id, ConversationViewer const& viewer);
    // Applies the change, and raises the event if it returns true.
    void Change(std::string const& id, std::function<bool(Conversation&)> const& change);

private:
    ConversationAPI const& _api;
    ConversationList& _list;
    AnswerGuard _guard; // Of the messages, for what is edited or deleted while they are on their way.
    ConversationPtr _conversation = Conversation::Empty();
    int _timesClosed = 0;
};

}
