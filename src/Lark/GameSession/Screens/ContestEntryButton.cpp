#include "Lark/GameSession/Screens/ContestEntryButton.h"

#include <utility>

#include "Core/EnumNames.h"
#include "Lark/Setup/Screens/Contests/ContestTexts.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::GameSession {

using Game::ContestType;

void ContestEntryButton::Setup(ContestType type, std::function<void()> onClick)
{
    _onClickCallback = std::move(onClick);
    GetNode()->SetActive(type != ContestType::None);
    if (type == ContestType::None)
        return;
    _contestName->SetText(Setup::ContestTexts::Name(type));
    _contestIcon->SetIcon(Setup::ContestTexts::Icon(type));
}

void ContestEntryButton::ShowName(bool isShown) { _contestName->GetNode()->SetActive(isShown); }

void ContestEntryButton::OnClick_EnterContestResults()
{
    if (auto const callback = _onClickCallback)
        callback();
}

MemberTable const& ContestEntryButton::Members()
{
    static auto const table = MemberTable::Of<ContestEntryButton>({
        Field<&ContestEntryButton::_contestName>(),
        Field<&ContestEntryButton::_contestIcon>(),
        Handler<&ContestEntryButton::OnClick_EnterContestResults>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ContestEntryButton>("ContestEntryButton");

}
