#include "Lark/Controls/Labels/ExpandableTextField.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/TextLayout.h"

namespace Lark::Account {

// The long description of a business.
class UserDetailsWidget final : public Stage::Component, public Controls::IProfileWidget {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UserDetailsWidget>({Field<&UserDetailsWidget::_text>()});
        return table;
    }

    void ShowProfile(Controls::ShownProfile const& profile) override
    {
        auto const& description = profile.Extras.ProfileDescription;
        GetNode()->SetActive(profile.User && profile.User->IsBusinessUser() && !description.empty());
        _text->Init(Stage::RichText::Escape(description));
    }

private:
    Handle<Controls::ExpandableTextFieldComponent> _text;
};

static auto const Registered = Stage::ComponentType::Add<UserDetailsWidget>("UserDetailsWidget");

}
