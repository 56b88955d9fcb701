/*
 * Builds one pooled row for each state of a country and hides those that don't match the search
 * text. OnOpen looks up the country and fills the list, FilterList only switches rows on and off,
 * and OnClose gives them back to the pool. A click and a cancel both pass through SelectState,
 * which raises the static event and then leaves by the return route or, without one, by going
 * back.
 */
#include "Lark/Account/Screens/Choosing/SelectStateViewController.h"

#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Account {

using namespace Stage;
using Shell::Router;

void SelectStateViewController::OnOpen(Shell::ViewContext const& context, bool)
{
    _returnRoute = Storage::MemoryCache::Consume<std::string>("returnRoute");
    auto const id = StringExtensions::AsLong(context.GetParamOrDefault("countryid"));
    auto const country = Services::Need<Courses::CountryAPI>().CountryById(id);
    // An unknown country or one without states offers nothing to choose, so the view leaves at
    // once. The event isn't raised on this path.
    if (country && !country->States.empty())
        InitializeList(*country);
    else
        RouteToPrevious();
}

void SelectStateViewController::InitializeList(Courses::CountryObject const& country)
{
    // Rows left from an earlier opening must go first, or the list would show them together with
    // the new ones.
    PoolingSystem::Release(_instantiated, /*clearList=*/true);
    for (auto const& state : country.States) {
        auto const row = PoolingExtensions::AddChildren(contentTransform.Get(), stateListObject.Get());
        // The node's name doubles as the text that FilterList searches.
        row->SetName(Text::ToLower(state.StateName));
        row->GetComponent<Controls::UIStateListObject>()->Init(
            [this](auto const& chosen) { SelectState(chosen); }, state);
        _instantiated.emplace_back(row);
    }
}

void SelectStateViewController::FilterList()
{
    bool isEmpty = true;
    for (auto const& row : _instantiated) {
        // The search text is trimmed, so " bay " still finds "bayern".
        bool const isFound = Text::ContainsIgnoringCase(row->Name(), Text::Trim(searchInput->Text()));
        row->SetActive(isFound);
        // One matching row turns this false for good. It stays true if no row matches or there are
        // no rows.
        isEmpty = isEmpty && !isFound;
    }
    _noSearchResults->SetActive(isEmpty);
}

void SelectStateViewController::SelectState(std::optional<Courses::State> const& state)
{
    // Listeners hear the choice before the route changes. An empty optional means that the user
    // cancelled.
    OnListElementClicked(state);
    RouteToPrevious();
}

void SelectStateViewController::RouteToPrevious()
{
    if (_returnRoute.empty())
        Router::Previous();
    else
        Router::Next(_returnRoute);
}

void SelectStateViewController::CancelSelection() { SelectState(std::nullopt); }

void SelectStateViewController::OnClose(bool)
{
    searchInput->SetText("");
    // The list is cleared too, so no handles remain to rows that the pool may hand out again.
    PoolingSystem::Release(_instantiated, /*clearList=*/true);
}

MemberTable const& SelectStateViewController::Members()
{
    static auto const table = MemberTable::Of<SelectStateViewController, ViewBase>({
        Field<&SelectStateViewController::stateListObject>(),
        Field<&SelectStateViewController::contentTransform>(),
        Field<&SelectStateViewController::searchInput>(),
        Field<&SelectStateViewController::_noSearchResults>(),
        Handler<&SelectStateViewController::CancelSelection>(),
        Handler<&SelectStateViewController::FilterList>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SelectStateViewController>("SelectStateViewController");

}
