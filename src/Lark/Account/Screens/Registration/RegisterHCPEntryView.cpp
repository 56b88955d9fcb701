#include "Lark/Account/Screens/Registration/RegisterHCPEntryView.h"

#include <limits>

#include "Lark/Account/Screens/Registration/RegisterSelectBirthdayView.h"
#include "Lark/Account/Screens/Registration/RegisterSelectHomeClubView.h"
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Screens/Own/HandicapInput.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using namespace Stage;
using Controls::HcpInputKeyboard;

namespace {

std::string Highest() { return Handicaps::Handicap::HcpToUserString(std::numeric_limits<float>::lowest(), "N1"); }

}

void RegisterHCPEntryView::Open(MainViewController* parent, bool previous)
{
    SubView::Open(parent, previous);
    auto const& typed = parent->RegistrationProgress.Handicap;
    auto const shown = typed.empty() ? Highest() : typed;
    _hcpInput->SetText(shown);
    _selection->SetActive(true);
    HcpInputKeyboard::Show(
        shown, [this](auto const& text) { OnKeyboardInputChanged(text); },
        [this] {
            if (IsOpen())
                TrySwitchView<RegisterSelectBirthdayView>();
        },
        /*closeOnFocusLost=*/false, /*overwrite=*/true, _hcpInput.Get(), /*callbackOnFocusLost=*/false);
    DisplayProgress();
}

void RegisterHCPEntryView::OnKeyboardInputChanged(std::string const& text)
{
    _hcpInput->SetText(text);
    Parent()->RegistrationProgress.Handicap = text;
    _selection->SetActive(false);
}

void RegisterHCPEntryView::OnClick_ClearInput() { HcpInputKeyboard::ClearInput(); }

std::string RegisterHCPEntryView::GetHcpInput() const
{
    return Handicaps::HandicapInput::Read(_hcpInput->Text()) ? _hcpInput->Text() : Highest();
}

void RegisterHCPEntryView::Close()
{
    if (IsOpen())
        HcpInputKeyboard::Close();
    SubView::Close();
}

void RegisterHCPEntryView::OnPrevious(MainViewController* host)
{
    host->SwitchView<RegisterSelectHomeClubView>(/*previous=*/true);
}

MemberTable const& RegisterHCPEntryView::Members()
{
    static auto const table = MemberTable::Of<RegisterHCPEntryView, SubView>({
        Field<&RegisterHCPEntryView::_hcpInput>(),
        Field<&RegisterHCPEntryView::_selection>(),
        Handler<&RegisterHCPEntryView::OnClick_ClearInput>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RegisterHCPEntryView>("RegisterHCPEntryView");

}
