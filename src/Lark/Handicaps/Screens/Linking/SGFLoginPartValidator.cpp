/*
 * Checks and limits one part of a golf id, and moves the focus on when the part is full. The
 * expected length comes from the member table, and the character limit, the validity test and the
 * focus change all rest on it.
 */
#include "Lark/Handicaps/Screens/Linking/SGFLoginPartValidator.h"

#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Handicaps {

using namespace Stage;

void SGFLoginPartValidator::OnCreate()
{
    auto const field = _inputField->GetInputField();
    field->SetCharacterLimit(_length);
    field->OnValueChanged.Add(this, &SGFLoginPartValidator::OnValueChanged);
}

bool SGFLoginPartValidator::IsValid() const
{
    // With a length of 6, "123456" passes, while "12345" and "12345a" don't.
    return std::ssize(Value()) == _length && Value().find_first_not_of("0123456789") == std::string::npos;
}

std::string const& SGFLoginPartValidator::Value() const { return _inputField->Text(); }

void SGFLoginPartValidator::Reset() { _inputField->Clear(); }

void SGFLoginPartValidator::OnValueChanged(std::string text)
{
    // This goes by length alone, so a full field passes the focus on even if IsValid would refuse
    // it.
    if (std::ssize(text) >= _length)
        _inputField->GetInputField()->SelectNext();
}

MemberTable const& SGFLoginPartValidator::Members()
{
    static auto const table = MemberTable::Of<SGFLoginPartValidator>({
        Field<&SGFLoginPartValidator::_inputField>(),
        Field<&SGFLoginPartValidator::_length>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<SGFLoginPartValidator>("SGFLoginPartValidator");

}
