#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Chat/Screens/ConversationIcon.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Controls/Input/UnsentText.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Storage/Drafts.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Chat {

using namespace Stage;

// The last step of making a group: its name and picture.
class ConversationsNewGroupSettings final : public ConversationViewBase {
public:
    static MemberTable const& Members()
    {
        using View = ConversationsNewGroupSettings;
        static auto const table = MemberTable::Of<View, ConversationViewBase>({
            Field<&View::_createButtonElement>(),
            Field<&View::_groupNameElement>(),
            Field<&View::_icon>(),
            Handler<&View::OnClick_CreateConversation>(),
        });
        return table;
    }

private:
    void OnCreate() override
    {
        ConversationViewBase::OnCreate();
        _groupNameElement->OnValueChanged.Add(
            this, [this](std::string const& title) { _createButtonElement->SetInteractable(!Text::IsBlank(title)); });
    }

    void OnOpen(ConversationPtr const& active, bool /*isPrevious*/) override
    {
        bool const isGroup = active->Id.empty() && !active->MemberRefs.empty();
        if (BeginsAnew()) {
            _members = isGroup ? Manager().Members()->Data() : ConversationManager::MemberList();
            _unsent.Open(*_groupNameElement, Storage::Drafts::PlaceOf("Group"));
            _createButtonElement->SetInteractable(!Text::IsBlank(_groupNameElement->Text()));
            _icon->Setup(active);
        }
        if (_members.empty()) // Nobody has been picked.
            RouteToPrevious();
        else if (!isGroup) // Another conversation has been open meanwhile.
            TaskUtils::Forget(Manager().BeginGroup(_members));
    }

    Task<> OnClick_CreateConversation()
    {
        Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        Manager().ActiveConversation()->Title = _groupNameElement->Text();
        auto const created = co_await _creating.Only(Manager().SyncActiveConversation(_unsent.Place()));
        if (created.HasError()) {
            ShowChatError(created.Error(), "ConversationsNewGroupSettings::OnClick_CreateConversation:49");
            co_return;
        }
        auto const error = co_await _creating.Only(_icon->UploadIcon(created.Value()->Id));
        if (Manager().IsActiveConversation(created.Value()->Id)) // Else the golfer has left the chats meanwhile.
            Manager().OpenConversation(created.Value(), /*clearRouteHistory=*/true);
        if (error)
            ShowChatError(error, "ConversationsNewGroupSettings::OnClick_CreateConversation:61");
    }

    Handle<Button> _createButtonElement;
    Handle<InputField> _groupNameElement;
    Handle<ConversationIcon> _icon;

    Controls::UnsentText _unsent;
    ConversationManager::MemberList _members;
    LatestLoad _creating{this, LatestLoad::Until::Released}; // Whoever has gone back finds the new group opened, too.
};

static auto const Registered = ComponentType::Add<ConversationsNewGroupSettings>("ConversationsNewGroupSettings");

}
