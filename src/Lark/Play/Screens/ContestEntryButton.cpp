#include "Lark/Play/Screens/ContestEntryButton.h"

#include <utility>

#include "Core/EnumNames.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using Setup::ContestType;

void ContestEntryButton::Setup(ContestType type, std::function<void()> onClick)
{
    _onClickCallback = std::move(onClick);
    GetNode()->SetActive(type != ContestType::None);
    if (type == ContestType::None)
        return;
    _contestName->SetText(Texts::ScriptLocalization::Get(EnumText(type)));
    _closestToPinIcon->SetActive(type == ContestType::ClosestToPin);
    _longestDriveIcon->SetActive(type == ContestType::LongestDrive);
    _straightestDriveIcon->SetActive(type == ContestType::StraightestDrive);
}

void ContestEntryButton::OnClick_EnterContestResults()
{
    if (auto const callback = _onClickCallback)
        callback();
}

MemberTable const& ContestEntryButton::Members()
{
    static auto const table = MemberTable::Of<ContestEntryButton>({
        Field<&ContestEntryButton::_contestName>(),
        Field<&ContestEntryButton::_closestToPinIcon>(),
        Field<&ContestEntryButton::_longestDriveIcon>(),
        Field<&ContestEntryButton::_straightestDriveIcon>(),
        Handler<&ContestEntryButton::OnClick_EnterContestResults>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ContestEntryButton>("ContestEntryButton");

}
