// Fills resources/UI/Developers/SpecimenSocial.xml.

#include "Core/TaskUtils.h"
#include "Lark/Chat/Screens/ConversationMemberElement.h"
#include "Lark/Chat/Screens/ConversationNotificationComponent.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Posts/WriteGameCommentElement.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionHorizontalScrollerWidget.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

namespace {

class SocialSpecimen : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SocialSpecimen>({
            Field<&SocialSpecimen::_conversation>(),
            Field<&SocialSpecimen::_notice>(),
            Field<&SocialSpecimen::_stars>(),
            Field<&SocialSpecimen::_commentBar>(),
            Handler<&SocialSpecimen::OnClick_Comment>(),
        });
        return table;
    }

private:
    void OnStart() override
    {
        // Starts from an empty conversation and gives it only a title, so the row can be shown
        // without loading a chat.
        auto const group = Chat::Conversation::Empty();
        group->Title = "Sunday foursomes";
        // Choosing the row does not open the conversation. It passes through the callback to the
        // notice, which then reads "You chose Sunday foursomes".
        _conversation->SetData(
            group, [this](auto const& chosen) { _notice->ShowNotification("You chose " + chosen->Title); });
        // An id of 0 skips the suggestions. Setup returns a task and OnStart does not wait for it,
        // so the rest of the page is ready before the stars may be.
        if (Shell::SignedInUserId() != 0)
            TaskUtils::Forget(_stars->Setup({}));
    }

    // The comment bar is set up at the tap, with the id of whoever is signed in at that time.
    void OnClick_Comment() { _commentBar->Setup(Shell::SignedInUserId()); }

    Handle<Chat::ConversationMemberElement> _conversation;
    Handle<Chat::ConversationNotificationComponent> _notice;
    Handle<Social::StarsSuggestionHorizontalScrollerWidget> _stars;
    Handle<Social::WriteGameCommentElement> _commentBar;
};

auto const Registered = Stage::ComponentType::Add<SocialSpecimen>("SocialSpecimen");

}

}
