#include "Lark/Handicaps/Screens/Own/HandicapInput.h"

#include "Core/MathUtils.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Handicaps/Services/OwnHandicap.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Controls::HcpInputKeyboard;

std::optional<Handicap> HandicapInput::Read(std::string_view typed)
{
    if (typed.find_first_of("0123456789") == std::string_view::npos)
        return std::nullopt;
    return Handicap::FromUserString(typed);
}

void HandicapInput::Setup(std::function<void()> onSubmit)
{
    _onSubmit = std::move(onSubmit);
    auto const user = Shell::SignedInUser();
    _hcpField->SetText(user ? Handicap::HcpToUserString(user->Hcp, "N1") : "-");
    SetOverwrite(false);
    _isTyped = false;
}

void HandicapInput::Select() { SetOverwrite(true); }

void HandicapInput::KeepTyped()
{
    auto& currentUser = Services::Need<Shell::CurrentUser>();
    auto const typed = Read(_hcpField->Text());
    if (_isTyped && typed && currentUser.User())
        TaskUtils::Forget(SaveOwnHandicap(currentUser, typed->Value));
}

void HandicapInput::SetOverwrite(bool overwrites)
{
    _overwrite = overwrites;
    _selection->SetActive(overwrites);
}

void HandicapInput::OnKeyboard_Input(std::string input)
{
    if (_overwrite)
        _hcpField->SetText("");
    SetOverwrite(false);
    _isTyped = true;
    auto const text = _hcpField->Text() + input;
    if (std::ssize(text) <= HcpInputKeyboard::CharacterLimit && HcpInputKeyboard::IsValid(text))
        _hcpField->SetText(text);
}

void HandicapInput::InputPlus() { OnKeyboard_Input(_overwrite || _hcpField->Text().empty() ? "+" : "0"); }

void HandicapInput::OnKeyboard_Backspace()
{
    auto const& text = _hcpField->Text();
    _hcpField->SetText(_overwrite || text.empty() ? "" : text.substr(0, text.size() - 1));
    SetOverwrite(false);
}

void HandicapInput::OnKeyboard_Clear()
{
    _hcpField->SetText("");
    SetOverwrite(false);
}

Task<> HandicapInput::OnClick_Submit()
{
    auto& currentUser = Services::Need<Shell::CurrentUser>();
    if (!currentUser.User())
        co_return;
    auto const typed = Read(_hcpField->Text());
    if (typed && !MathUtils::Approximately(typed->Value, currentUser.User()->Hcp)) {
        auto const error = co_await SaveOwnHandicap(currentUser, typed->Value);
        if (error)
            co_return error->DebugLog("HandicapInput: ");
    }
    auto const onSubmit = _onSubmit;
    Setup(onSubmit);
    onSubmit();
}

MemberTable const& HandicapInput::Members()
{
    static auto const table = MemberTable::Of<HandicapInput>({
        Field<&HandicapInput::_hcpField>(),
        Field<&HandicapInput::_selection>(),
        Handler<&HandicapInput::OnKeyboard_Input>(),
        Handler<&HandicapInput::InputPlus>(),
        Handler<&HandicapInput::OnKeyboard_Backspace>(),
        Handler<&HandicapInput::OnKeyboard_Clear>(),
        Handler<&HandicapInput::OnClick_Submit>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HandicapInput>("HandicapInput");

}
