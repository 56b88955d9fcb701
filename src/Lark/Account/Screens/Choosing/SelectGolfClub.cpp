/*
 * Fills a list with the clubs that an asynchronous search finds for the typed text and the route's
 * country. Opening the view starts Search at once, while FilterList goes through the debouncer
 * first. Each club found becomes a row whose click leads to SelectClub, which raises the static
 * event and then navigates back.
 */
#include "Lark/Account/Screens/Choosing/SelectGolfClub.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Choosing/ClubListElement.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Courses/Services/ClubAPI.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Account {

void SelectGolfClub::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    _country = context.GetParamOrDefault("country");
    // Set without notifying, so that emptying the box raises no change event that could start a
    // second search besides the one below.
    SearchBox->SetTextWithoutNotify("");
    _list->ShowLoading();
    TaskUtils::Forget(Search());
}

void SelectGolfClub::FilterList()
{
    _searchDebouncer.Do([this] { TaskUtils::Forget(Search()); });
}

Task<> SelectGolfClub::Search()
{
    constexpr int MaximumClubs = 200;
    auto const clubs = co_await _search.Only(Courses::ClubAPI::Search(SearchBox->Text(), _country, MaximumClubs));
    if (clubs.HasError()) {
        _list->ShowFailed(clubs.Error());
        co_return;
    }
    auto const user = Shell::SignedInUser();
    // Club ids are compared as text, so a home club of 42 becomes "42". Without a signed-in user
    // the text is empty.
    auto const homeClubId = user ? std::to_string(user->HomeClubId) : "";
    Controls::RowList rows;
    for (auto const& club : clubs.Value()) {
        // The row keeps its own copy of the club pointer, because the loop variable is gone once
        // this coroutine ends.
        rows.AddWith(clubListObject, [this, club, isHome = club->ClubId == homeClubId](ClubListElement& row) {
            row.SetData(club, [this](auto const& chosen) { SelectClub(chosen); }, isHome);
        });
    }
    // Added even when no club was found, so the list is never shown without a row.
    rows.AddWith(_endOfList, [this](Controls::EndofListElement& row) { row.SetData(SearchBox.Get()); });
    _list->Show(std::move(rows));
    _list->ScrollToStart();
}

void SelectGolfClub::SelectClub(Courses::ClubObjectPtr club)
{
    // Raised before navigating, so listeners have the choice before the previous screen returns.
    OnListElementClicked(club);
    Shell::Router::PreviousOrDefault();
}

MemberTable const& SelectGolfClub::Members()
{
    static auto const table = MemberTable::Of<SelectGolfClub, ViewBase>({
        Field<&SelectGolfClub::_list>(),
        Field<&SelectGolfClub::SearchBox>(),
        Field<&SelectGolfClub::clubListObject>(),
        Field<&SelectGolfClub::_endOfList>(),
        Handler<&SelectGolfClub::FilterList>(),
        Handler<&SelectGolfClub::Search>(),
        Handler<&SelectGolfClub::OnClick_Cancel>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<SelectGolfClub>("SelectGolfClub");

}
