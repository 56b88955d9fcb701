// Brings the fields and pickers of resources/UI/SpecimenInput.xml into the states that only code can cause.

#include "Lark/Controls/InputFieldWrapper.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

class InputSpecimen : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<InputSpecimen>({
            Field<&InputSpecimen::_email>("_email"),
            Field<&InputSpecimen::_failed>("_failed"),
        });
        return table;
    }

protected:
    void OnStart() override
    {
        for (auto const& field : {_email, _failed}) {
            field->AddValidationFunction([](std::string const& text) { return text.find('.') != text.npos; },
                "Enter a full e-mail address", ValidationTriggerType::OnEndEdit | ValidationTriggerType::Custom);
        }
        _failed->ValidateInput(ValidationTriggerType::Custom);
    }

private:
    Handle<InputFieldWrapper> _email;
    Handle<InputFieldWrapper> _failed;
};

ComponentType const Registered = ComponentType::Add<InputSpecimen>("InputSpecimen");

}

}
