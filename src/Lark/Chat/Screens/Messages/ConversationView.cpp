#include "Core/TaskUtils.h"
#include "Lark/Chat/Screens/ConversationIcon.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Screens/Messages/ConversationMessageEditMenu.h"
#include "Lark/Chat/Screens/Messages/ConversationMessageRow.h"
#include "Lark/Chat/Screens/Messages/ConversationWritePost.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Controls/Lists/IContentFiller.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Controls/Control.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::Chat {

using namespace Stage;

// A conversation's messages. The list stands on its head, and so does each row: its beginning, the newest message, is
// at the bottom. So it stays there when the keyboard comes, and older pages are added where nobody looks.
class ConversationView final : public ConversationViewBase, public Controls::IContentFiller {
public:
    static MemberTable const& Members();

    int GetItemCount() override { return _pager ? _pager->FetchedCount() : 0; }
    int GetItemType(int index) override;
    Node* GetListItem(int index, int itemType, Node* obj) override;

private:
    enum RowKind { SystemMessageObject = 1, OwnMessageObject, OtherMessageObject, ConversationStartObject };

    // How far from the newest message the golfer may be, and still follow new ones or do without the button.
    static constexpr float AutoScrollDistance = 120;
    static constexpr float ScrollButtonDistance = 600;

    void OnLoadingStarted(ConversationPtr const& known) override;
    void OnOpen(ConversationPtr const& conversation, bool isPrevious) override;
    void OnConversationUpdated(ConversationPtr const& conversation) override;
    void OnClose() override;
    void OnLateUpdate() override;

    MessagePager* Messages() const { return _pager ? Manager().Messages().get() : nullptr; }
    MessagePtr GetMessage(int index) const { return _pager ? _pager->GetItemByIndex(index) : nullptr; }
    void ShowHeader(ConversationPtr const& conversation);
    void ShowState();
    void RebuildInPlace();
    void OpenEditMenu(ConversationMessageRow& row);

    void LoadMessages();
    void UpdateScrollButton();
    void OnClick_ScrollToBottom();
    void OnClick_OpenSettings() { Manager().Router.ConversationSettings(Manager().ActiveConversation()->Id); }

    Handle<Controls::ListScrollRect> _scrollRect;
    Handle<Controls::PageState> _state;
    Handle<Node> _scrollToBottomButton;
    Handle<Node> _systemMessageObject;
    Handle<Node> _ownMessageObject;
    Handle<Node> _otherMessageObject;
    Handle<Node> _conversationStartObject;
    Handle<Button> _settingsButton;
    Handle<ConversationWritePost> _conversationWritePost;
    Handle<ConversationIcon> _icon;
    Handle<Label> _chatNameObject;

    std::shared_ptr<MessagePager> _pager; // The one that shows. Null unless the active conversation is this view's.
    bool _hasChanged = false;
    Subscription _pageFailed;
    Handle<Controls::BottomMenuOverlay> _editMenu; // While it is open.
};

void ConversationView::OnLoadingStarted(ConversationPtr const& known)
{
    _pager = nullptr;
    _state->ShowLoading();
    _settingsButton->SetInteractable(false);
    _scrollToBottomButton->SetActive(false);
    _conversationWritePost->GetNode()->SetActive(false);
    ShowHeader(known);
}

void ConversationView::OnOpen(ConversationPtr const& conversation, bool isPrevious)
{
    _pager = Manager().Messages();
    _settingsButton->SetInteractable(true);
    _conversationWritePost->GetNode()->SetActive(true);
    WhileOpen += Manager().OnMessagesUpdated.Add([this](auto const&) { _hasChanged = true; });
    WhileOpen += _conversationWritePost->OnSent.Add([this] { OnClick_ScrollToBottom(); });
    OnConversationUpdated(conversation);
    if (isPrevious) {
        _hasChanged = true;
    } else {
        _conversationWritePost->Reset(conversation->Id);
        Layout::Rebuild(GetNode()); // On its first opening the list has no height yet, and would make one row.
        _scrollRect->FullRebuild();
    }
    ShowState();
}

// It may have a new pager.
void ConversationView::OnConversationUpdated(ConversationPtr const& conversation)
{
    ShowHeader(conversation);
    _pageFailed = Messages()->OnError.Add([this](ErrorPtr const&) { ShowState(); });
}

void ConversationView::OnClose()
{
    _pager = nullptr;
    _hasChanged = false;
    _pageFailed.End();
    _conversationWritePost->KeepText();
    if (_editMenu)
        _editMenu->OnClick_Close();
}

void ConversationView::ShowHeader(ConversationPtr const& conversation)
{
    _icon->Setup(conversation);
    _chatNameObject->SetText(conversation ? Texts::Outside(conversation->Title) : "");
}

void ConversationView::ShowState()
{
    auto const& messages = *Messages();
    if (GetItemCount() > 0 || (!messages.HasNext() && !messages.HasError()))
        _state->ShowContent();
    else if (messages.HasError())
        _state->ShowFailed(messages.Error());
}

// All changes of a frame cost one rebuild.
void ConversationView::OnLateUpdate()
{
    if (_scrollRect->IsRowPressed() || !std::exchange(_hasChanged, false) || !Messages())
        return;
    _conversationWritePost->DropArrived(Messages()->Data());
    bool const isAtNewest = _scrollRect->ViewportPosition() <= AutoScrollDistance && !_scrollRect->IsDragging();
    if (isAtNewest || _scrollRect->Pool.InUse().empty()) {
        _pager = Manager().Messages();
        _scrollRect->FullRebuild();
    } else {
        RebuildInPlace();
    }
    ShowState();
}

// New messages shift the indices, so the lowest row in view is found again by its message.
void ConversationView::RebuildInPlace()
{
    auto const& rows = _scrollRect->Pool.InUse();
    auto const lowest = std::ranges::min_element(rows, {}, [](auto const& row) { return row->Index; });
    auto const shown = (*lowest)->Obj->GetComponent<ConversationMessageRow>()->GetMessage();
    auto const offset =
        _scrollRect->ViewportPosition() - _scrollRect->GetItemPosition((*lowest)->Index) + _scrollRect->Padding.Top;

    auto const& latest = Manager().Messages();
    auto const& messages = latest->Data();
    auto const found =
        std::ranges::find_if(messages, [&](MessagePtr const& message) { return IsSameMessage(message, shown); });
    auto const highest = std::ranges::max_element(rows, {}, [](auto const& row) { return row->Index; });
    auto const oldest = (*highest)->Obj->GetComponent<ConversationMessageRow>()->GetMessage();
    bool const isOlder = oldest && (messages.empty() || messages.back()->Seq > oldest->Seq);
    if (isOlder && (latest->HasNext() || latest->HasError()))
        return LoadMessages(); // After a new load the former pages stay until the new ones reach as far.
    _pager = latest;
    _scrollRect->Rebuild(found == messages.end() ? (*lowest)->Index : int(found - messages.begin()), offset);
}

int ConversationView::GetItemType(int index)
{
    auto const message = GetMessage(index);
    if (message->Type == MessageTypes::SystemStart)
        return ConversationStartObject;
    if (message->IsSystemMessage() || message->Sender.Id == 0)
        return SystemMessageObject;
    return message->Sender.Id == Shell::SignedInUserId() ? OwnMessageObject : OtherMessageObject;
}

Node* ConversationView::GetListItem(int index, int itemType, Node* obj)
{
    if (!obj) {
        auto const& rowTemplate = itemType == OwnMessageObject ? _ownMessageObject
            : itemType == OtherMessageObject                   ? _otherMessageObject
            : itemType == ConversationStartObject              ? _conversationStartObject
                                                               : _systemMessageObject;
        obj = PoolingSystem::Get(rowTemplate.Get());
    }
    auto const row = obj->GetComponent<ConversationMessageRow>();
    row->OnLongPress = [this](ConversationMessageRow& pressed) { OpenEditMenu(pressed); };
    row->SetData(*Manager().ActiveConversation(), GetMessage(index),
        {.Older = GetMessage(index + 1), .Newer = GetMessage(index - 1)});
    if (_pager->ShouldFetchMore(index))
        LoadMessages();
    return obj;
}

void ConversationView::OpenEditMenu(ConversationMessageRow& row)
{
    row.SetSelect(true);
    _editMenu = ConversationMessageEditMenu::Open(row.GetMessage(), _conversationWritePost,
        [view = Handle<ConversationView>(this), row = Handle<ConversationMessageRow>(&row)] {
            if (view)
                view->_editMenu = nullptr; // The pool gives it to somebody else.
            if (row)
                row->SetSelect(false);
        });
}

void ConversationView::LoadMessages()
{
    if (Messages())
        TaskUtils::Forget(Messages()->TryAgain());
}

void ConversationView::UpdateScrollButton()
{
    _scrollToBottomButton->SetActive(_scrollRect->ViewportPosition() > ScrollButtonDistance);
    // Whoever comes down to the newest messages sees them, even if the pages up to the former place have failed.
    if (_scrollRect->ViewportPosition() <= AutoScrollDistance && Messages() && Messages()->FetchedCount() > 0)
        _hasChanged |= Messages() != _pager.get();
    // A page that has failed is asked for again when the golfer pulls at the end.
    if (_scrollRect->IsDragging() && _scrollRect->SpaceBelow() < 0 && Messages() && Messages()->HasError())
        LoadMessages();
}

void ConversationView::OnClick_ScrollToBottom()
{
    constexpr float Milliseconds = 250;
    _scrollRect->ScrollToListItem(0, -_scrollRect->Padding.Top, Milliseconds);
}

MemberTable const& ConversationView::Members()
{
    static auto const table = MemberTable::Of<ConversationView, ConversationViewBase>({
        Field<&ConversationView::_scrollRect>(),
        Field<&ConversationView::_state>(),
        Field<&ConversationView::_scrollToBottomButton>(),
        Field<&ConversationView::_systemMessageObject>(),
        Field<&ConversationView::_ownMessageObject>(),
        Field<&ConversationView::_otherMessageObject>(),
        Field<&ConversationView::_conversationStartObject>(),
        Field<&ConversationView::_settingsButton>(),
        Field<&ConversationView::_conversationWritePost>(),
        Field<&ConversationView::_icon>(),
        Field<&ConversationView::_chatNameObject>(),
        Handler<&ConversationView::LoadMessages>(),
        Handler<&ConversationView::UpdateScrollButton>(),
        Handler<&ConversationView::OnClick_ScrollToBottom>(),
        Handler<&ConversationView::OnClick_OpenSettings>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ConversationView>("ConversationView");

}
