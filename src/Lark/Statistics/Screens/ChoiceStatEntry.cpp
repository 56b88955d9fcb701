/*
 * Keeps one selected number and shows it on a list of choices. Show only updates the look, so code
 * can set a selection without an event, while a tap goes through OnClick_SetValue, which calls
 * Show and then raises OnChosen.
 */
#include "Lark/Statistics/Screens/ChoiceStatEntry.h"

#include "Stage/Controls/SelectionLook.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Statistics {

using namespace Stage;

void ChoiceStatEntry::Show(int selection)
{
    _selection = selection;
    for (int number = 1; auto const& choice : _choices) {
        for (auto const look : choice->GetComponents<SelectionLook>())
            look->ShowSelected(number == selection);
        ++number;
    }
}

void ChoiceStatEntry::SetBlocked(bool isBlocked)
{
    _group->IsInteractable = !isBlocked;
    _group->SetAlpha(isBlocked ? 0.3f : 1);
}

void ChoiceStatEntry::OnClick_SetValue(int choice)
{
    // With 2 selected, another tap on 2 gives 0 if _canUnselect is set, else 2 again. OnChosen
    // follows either way and passes on the number that Show has just stored.
    Show(_canUnselect && choice == _selection ? 0 : choice);
    OnChosen(_selection);
}

MemberTable const& ChoiceStatEntry::Members()
{
    static auto const table = MemberTable::Of<ChoiceStatEntry>({
        Field<&ChoiceStatEntry::_choices>(),
        Field<&ChoiceStatEntry::_group>(),
        Field<&ChoiceStatEntry::_canUnselect>(),
        Handler<&ChoiceStatEntry::OnClick_SetValue>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChoiceStatEntry>("ChoiceStatEntry");

}
