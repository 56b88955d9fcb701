// Brings the fields and pickers of resources/UI/SpecimenInput.xml into the states that only code can cause.

#include "Core/Format.h"
#include "Lark/Controls/DatePicker.h"
#include "Lark/Controls/IncrementalValuePicker.h"
#include "Lark/Controls/InputFieldWrapper.h"
#include "Lark/Controls/PickerInt.h"
#include "Lark/Controls/PickerString.h"
#include "Lark/Controls/TimePicker.h"
#include "Lark/Shell/AppCanvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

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
            Field<&InputSpecimen::_answer>("_answer"),
            Field<&InputSpecimen::_numberKeys>("_numberKeys"),
            Handler<&InputSpecimen::OnClick_Number>("OnClick_Number"),
            Handler<&InputSpecimen::OnClick_Text>("OnClick_Text"),
            Handler<&InputSpecimen::OnClick_Date>("OnClick_Date"),
            Handler<&InputSpecimen::OnClick_Time>("OnClick_Time"),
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
        _numberKeys->Open(18, [this](int number) { Show(std::to_string(number)); });
    }

private:
    void OnClick_Number()
    {
        Open<PickerInt>("PickerInt")
            ->Setup(
                "Start hole", 1, 18, [this](int hole) { Show(std::to_string(hole)); }, "Where does your group begin?",
                0, 10);
    }
    void OnClick_Text()
    {
        Open<PickerString>("PickerString")
            ->SetupForValue(
                "Tee", {"White", "Yellow", "Blue", "Red", "Orange"}, [this](std::string const& tee) { Show(tee); }, {},
                1);
    }
    void OnClick_Date()
    {
        auto const picker = Open<DatePicker>("PickerDate");
        picker->OnValuePicked.Remove(this);
        picker->OnValuePicked.Add(this, [this](DateTime date) { Show(Format::Date(date, "d.M.yyyy")); });
        picker->Open(
            "Date of the round", DateTime(2020, 1, 1), 2030, DateTime(2026, 5, 31), true, {}, ErrorTextType::Rounds);
    }
    void OnClick_Time()
    {
        auto const picker = Open<TimePicker>("PickerTime");
        picker->OnValuePicked.Remove(this);
        picker->OnValuePicked.Add(this, [this](TimeSpan time) { Show(time.ToText()); });
        picker->Open("Tee time", 7, 5, true);
    }
    template<typename T>
    T* Open(std::string const& name)
    {
        return Shell::AppCanvas::Instance()->OpenResourceToView<T>("UI/Elements/" + name);
    }
    void Show(std::string const& answer) { _answer->SetText(answer); }

    Handle<Label> _answer;
    Handle<IncrementalValuePicker> _numberKeys;
    Handle<InputFieldWrapper> _email;
    Handle<InputFieldWrapper> _failed;
};

ComponentType const Registered = ComponentType::Add<InputSpecimen>("InputSpecimen");

}

}
