#include "Lark/Tournaments/Screens/Creation/DraftField.h"

#include <utility>

#include "Core/Text.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Tournaments {

using Controls::ValidationTriggerType;

void DraftField::OnCreate()
{
    if (_required) {
        _required->AddValidationFunction(
            [](std::string const& text) { return !Text::IsBlank(text); }, _missingTerm, ValidationTriggerType::Custom);
    }
}

void DraftField::Begin(std::string const& stored, int64_t newEventId)
{
    if (std::exchange(_newEventId, newEventId) == newEventId && newEventId != 0)
        return Follow(stored);
    if (_required)
        _required->Clear();
    _stored = stored;
    SetText(stored);
}

void DraftField::Follow(std::string const& stored)
{
    if (Text() == _stored)
        SetText(stored);
    _stored = stored;
}

void DraftField::SetText(std::string const& text)
{
    if (_required)
        _required->SetText(text);
    else
        _inputField->SetText(text);
}

std::string const& DraftField::Text() const { return _inputField->Text(); }

bool DraftField::Validate() { return !_required || _required->ValidateInput(ValidationTriggerType::Custom); }

MemberTable const& DraftField::Members()
{
    static auto const table = MemberTable::Of<DraftField>({
        Field<&DraftField::_inputField>(),
        Field<&DraftField::_required>().Optional(),
        Field<&DraftField::_missingTerm>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<DraftField>("DraftField");

}
