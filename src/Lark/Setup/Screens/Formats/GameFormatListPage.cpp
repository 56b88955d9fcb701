#include "Lark/Setup/Screens/Formats/GameFormatListPage.h"

#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Screens/Formats/GameFormatSections.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using Texts::ScriptLocalization::Get;

void GameFormatListPage::Open(bool isPrimary, bool keepsPosition)
{
    _isPrimary = isPrimary;
    _title->SetTerm(isPrimary ? "PrimaryGame" : "SideGame");
    _subTitle->SetText(Get("GameFormatListView_SubTitle", "Select your {0} game format",
        Get(isPrimary ? "GameFormatListView_Primary" : "GameFormatListView_Side")));
    if (!keepsPosition)
        _sections->ScrollToStart();
}

void GameFormatListPage::Show(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::EventType event, BadgeOf const& badgeOf)
{
    auto const selectedId = SelectedFormat(*round);
    _sections->Show(
        FormatChoice::GetOffered(game, round, _isPrimary, event), [&](GameFormatListElement& row, int64_t id) {
            row.PopulateWithGameFormat(game, id, _isPrimary, id == selectedId, badgeOf ? badgeOf(id) : "");
        });
}

int64_t GameFormatListPage::SelectedFormat(Game::EventRound const& round) const
{
    return _isPrimary ? round.PrimaryGame() : round.SecondaryGame();
}

MemberTable const& GameFormatListPage::Members()
{
    static auto const table = MemberTable::Of<GameFormatListPage>({
        Field<&GameFormatListPage::_title>(),
        Field<&GameFormatListPage::_subTitle>(),
        Field<&GameFormatListPage::_sections>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GameFormatListPage>("GameFormatListPage");

}
