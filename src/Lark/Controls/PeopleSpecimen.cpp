// Fills the rows of resources/UI/SpecimenPeople.xml.

#include "Lark/Api/PrivilegeObject.h"
#include "Lark/Controls/ButtonListUserElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// Sets up five rows with made-up people, so that variants of a user row can be seen together. None
// of the fields is marked optional and OnStart uses them unchecked, so the template has to supply
// all five.
class PeopleSpecimen : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<PeopleSpecimen>({
            Field<&PeopleSpecimen::_friend>("_friend"),
            Field<&PeopleSpecimen::_stranger>("_stranger"),
            Field<&PeopleSpecimen::_star>("_star"),
            Field<&PeopleSpecimen::_asked>("_asked"),
            Field<&PeopleSpecimen::_followed>("_followed"),
        });
        return table;
    }

protected:
    void OnStart() override
    {
        // Only this row sets the viewer's friend flag; the next leaves it at its default.
        _friend->Setup({.Id = 1, .FirstName = "Owen", .LastName = "Hartley", .Viewer = {.IsFriend = true}}, {}, "👏");
        _stranger->Setup({.Id = 2, .FirstName = "Priya", .LastName = "Raman"}, {}, "🔥");
        // Combines a long first and last name with a privilege, so the row has to fit both.
        _star->Setup({.Id = 3,
                         .FirstName = "Alexandra-Josephine",
                         .LastName = "Holm of Ternholm",
                         .Privileges = {std::string(Api::PrivilegeName::SpecialUser)}},
            {}, "❤️");
        // These have no more to offer than what their template shows.
        _asked->Setup({.Id = -1, .FirstName = "Jonas", .LastName = "Falk"}, {});
        // Sent is switched on by hand, because the data passed to Setup says nothing of it. A node
        // of this name has to exist below the row, as the result is used at once.
        _asked->GetNode()->FindDeep("Sent")->SetActive(true);
        _followed->Setup({.Id = -1, .FirstName = "Elin", .LastName = "Sandvik"}, {});
        _followed->GetNode()->FindDeep("Sent")->SetActive(true);
    }

private:
    Handle<ButtonListUserElement> _friend;
    Handle<ButtonListUserElement> _stranger;
    Handle<ButtonListUserElement> _star;
    Handle<ButtonListUserElement> _asked;
    Handle<ButtonListUserElement> _followed;
};

ComponentType const Registered = ComponentType::Add<PeopleSpecimen>("PeopleSpecimen");

}

}
