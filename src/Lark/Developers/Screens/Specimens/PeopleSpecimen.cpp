// Fills the rows of resources/UI/Developers/SpecimenPeople.xml.

#include "Lark/Api/Model/PrivilegeObject.h"
#include "Lark/Social/Screens/ButtonListUserElement.h"
#include "Lark/Social/Screens/FriendRequestElements.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Developers {

using namespace Stage;

namespace {

// Holds handles to the rows of the page and gives each one made-up data once, in OnStart. Together
// the rows cover the states a person can be shown in, so a new state needs a handle, a line in
// Members and a Setup call.
class PeopleSpecimen : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<PeopleSpecimen>({
            Field<&PeopleSpecimen::_friend>(),
            Field<&PeopleSpecimen::_stranger>(),
            Field<&PeopleSpecimen::_star>(),
            Field<&PeopleSpecimen::_asked>(),
            Field<&PeopleSpecimen::_followed>(),
            Field<&PeopleSpecimen::_pending>(),
            Field<&PeopleSpecimen::_received>(),
            Field<&PeopleSpecimen::_sent>(),
            Field<&PeopleSpecimen::_resolved>(),
        });
        return table;
    }

protected:
    void OnStart() override
    {
        // The first two rows differ in the viewer's relation: this one sets IsFriend, the next
        // leaves Viewer at its defaults.
        _friend->Setup({.Id = 1, .FirstName = "Owen", .LastName = "Hartley", .Viewer = {.IsFriend = true}}, {}, "👏");
        _stranger->Setup({.Id = 2, .FirstName = "Priya", .LastName = "Raman"}, {}, "🔥");
        // A long double name together with a privilege, to show how the row copes when both
        // compete for space.
        _star->Setup({.Id = 3,
                         .FirstName = "Alexandra-Josephine",
                         .LastName = "Holm of Ternholm",
                         .Privileges = {std::string(Api::PrivilegeName::SpecialUser)}},
            {}, "❤️");
        // These have no more to offer than what their template shows.
        _asked->Setup({.Id = -1, .FirstName = "Jonas", .LastName = "Falk"}, {});
        // Setup alone does not choose this state here; the node named "Sent" is switched on by
        // hand afterwards. The template must therefore contain a node of that name.
        _asked->GetNode()->FindDeep("Sent")->SetActive(true);
        _followed->Setup({.Id = -1, .FirstName = "Elin", .LastName = "Sandvik"}, {});
        _followed->GetNode()->FindDeep("Sent")->SetActive(true);

        _pending->Setup();
        // The two flags tell the directions apart: here the other person has asked, in the next
        // row the request is the viewer's. The second also has an empty club.
        _received->Setup(MakeUser("Karin", "Lind", "Ternholm Links", &Api::UserObject::HasRequestedMyFriendship));
        _sent->Setup(MakeUser("Leo", "Marsh", "", &Api::UserObject::HasFriendRequest));
        _resolved->Setup(MakeUser("Ruben", "Boyle", "Sundby", nullptr));
        // No flag on the user stands for an answered request, so the outcome is written into the
        // row directly. The text is set before the label's node is switched on.
        auto const resolution = _resolved->GetNode()->FindDeep("Resolution");
        resolution->GetComponent<Label>()->SetText(Texts::ScriptLocalization::Get("FriendRequest_Accepted"));
        resolution->SetActive(true);
    }

private:
    // Builds a user with at most one relation flag set. The flag is passed as a pointer to member,
    // so the rows share this code and differ only in the argument.
    static Api::UserObjectPtr MakeUser(
        char const* firstName, char const* lastName, char const* club, bool Api::UserObject::* state)
    {
        auto user = std::make_shared<Api::UserObject>();
        user->SetFirstName(firstName);
        user->SetLastName(lastName);
        user->HomeClub = club;
        user->Hcp = -18.3f;
        // Null leaves both request flags at their defaults, as the resolved row needs.
        if (state)
            (*user).*state = true;
        return user;
    }

    Handle<Social::ButtonListUserElement> _friend;
    Handle<Social::ButtonListUserElement> _stranger;
    Handle<Social::ButtonListUserElement> _star;
    Handle<Social::ButtonListUserElement> _asked;
    Handle<Social::ButtonListUserElement> _followed;
    Handle<Social::PendingFriendsListElement> _pending;
    Handle<Social::FriendRequestListElement> _received;
    Handle<Social::FriendRequestListElement> _sent;
    Handle<Social::FriendRequestListElement> _resolved;
};

ComponentType const Registered = ComponentType::Add<PeopleSpecimen>("PeopleSpecimen");

}

}
