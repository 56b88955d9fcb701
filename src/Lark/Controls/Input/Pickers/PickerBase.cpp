/*
 * Takes a picker overlay from sliding in to its return to the pool, and builds a wheel with
 * headlines on top of that. Enabling it opens the sheet; a click must pass StartClosing before it
 * can answer or close, and the rows are cleared once the sheet has slid out. Subclasses supply
 * Answer and extend ClearRows.
 */
#include "Lark/Controls/Input/Pickers/PickerBase.h"

#include "Lark/Controls/Input/Pickers/PickerWheel.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

// ---- PickerSheet

void PickerSheet::OnEnable()
{
    // Pooled pickers are used again, so the flag from the last closing must go, or the buttons
    // would stay dead.
    _isClosing = false;
    if (_sheet)
        _sheet->Open();
}

void PickerSheet::OnDisable()
{
    if (_sheet) // A screen that embeds one listens for as long as it lives.
        ForgetListeners();
}

bool PickerSheet::StartClosing() { return !std::exchange(_isClosing, true); }

void PickerSheet::Close()
{
    _isClosing = true;
    if (!_sheet || !IsActiveAndEnabled())
        return Release();
    // Removed first, so that closing twice doesn't release the picker twice.
    _sheet->OnClose.RemoveAll();
    _sheet->OnClose.Add(this, &PickerSheet::Release);
    _sheet->Close();
}

void PickerSheet::Release()
{
    ClearRows();
    PoolingSystem::Release(this);
}

// ---- PickerBase

int PickerBase::Index() const { return _wheel->Index(); }

void PickerBase::GotoIndex(int index) { _wheel->GoTo(index); }

bool PickerBase::SetupWheel(
    std::string_view title, std::string_view subtitle, std::vector<std::string> const& rows, int startIndex)
{
    if (rows.empty()) {
        StartClosing();
        Release();
        return false;
    }
    if (_title)
        _title->SetText(title);
    if (_subtitle) {
        _subtitle->SetText(subtitle);
        _subtitle->GetNode()->SetActive(!subtitle.empty());
    }
    _wheel->SetRows(rows);
    // SetRows leaves the wheel on row 0, so the start index comes after it.
    _wheel->GoTo(startIndex);
    return true;
}

void PickerBase::OnClick_SetValue()
{
    if (!StartClosing())
        return;
    // Before Close, which clears the rows and callbacks at once when there is no sheet.
    Answer();
    Close();
}

void PickerBase::OnClick_Cancel()
{
    if (StartClosing())
        Close();
}

void PickerBase::ClearRows() { _wheel->Clear(); }

MemberTable const& PickerSheet::Members()
{
    static auto const table = MemberTable::Of<PickerSheet>({Field<&PickerSheet::_sheet>().Optional()});
    return table;
}

MemberTable const& PickerBase::Members()
{
    static auto const table = MemberTable::Of<PickerBase, PickerSheet>({
        Field<&PickerBase::_title>().Optional(),
        Field<&PickerBase::_subtitle>().Optional(),
        Field<&PickerBase::_wheel>(),
        Handler<&PickerBase::OnClick_SetValue>(),
        Handler<&PickerBase::OnClick_Cancel>(),
    });
    return table;
}

}
