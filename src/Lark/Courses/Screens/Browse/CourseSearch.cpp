#include "Lark/Courses/Screens/Browse/CourseSearch.h"

#include <algorithm>

#include "Core/Collation.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Choosing/ListSelectView.h"
#include "Lark/Base/SearchConstants.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Account::ListSelectView;
using Texts::ScriptLocalization::Get;

namespace {

std::string NameOf(CountryObject const& country)
{
    if (country.CountryName.empty())
        return Get("SelectCourseOverlayViewScript_1");
    return Texts::Globalization::ToLocalizedCountry(country.CountryCode, country.CountryName);
}

}

void CourseSearch::OnCreate()
{
    _clearSearchButton->OnClick.Add(this, &CourseSearch::OnClick_ClearSearch);
    _barChanges = _searchBar->OnStateChanged.Add([this](bool isOpen) {
        _searchIcon->SetColor(Shell::ColorManager::GetColor(isOpen ? "CVGREEN" : "LISTITEM_SELECTED"));
    });
}

void CourseSearch::Open(bool isPrevious)
{
    if (!isPrevious) {
        _searchText->SetTextWithoutNotify("");
        _clearSearchButton->GetNode()->SetActive(false);
        _country = {};
    }
    if (Text().empty())
        _searchBar->Hide();
    ShowCountry();
}

void CourseSearch::Focus()
{
    _searchBar->Show();
    _searchText->Select();
}

void CourseSearch::OnClick_ToggleSearch()
{
    if (!_searchBar->GetNode()->IsSelfActive())
        return Focus();
    _searchText->SetText(""); // A text that can't be seen mustn't narrow the list.
    _searchBar->Hide();
}

void CourseSearch::ClearCountry()
{
    _country = {};
    ShowCountry();
}

void CourseSearch::ShowCountry() { _countryFilterText->SetText(Texts::Outside(NameOf(_country))); }

Task<> CourseSearch::SearchValueChanged(std::string value)
{
    _typing.Cancel();
    if (!value.empty())
        co_await _typing.Only(TaskUtils::SafeDelay(SearchConstants::SearchWaitTime));
    OnChanged();
}

void CourseSearch::OnClick_SelectCountry()
{
    ListSelectView::Options options{.Title = Get("SelectCountryView_1"), .IsOrderedData = true};
    for (auto const& country : Services::Need<CountryAPI>().CountryList()) {
        if (country.CountryName.find('_') == std::string::npos)
            options.Data.push_back({.Name = NameOf(country), .Data = country});
    }
    std::ranges::sort(options.Data, Collation(), &ListSelectView::ListItem::Name);
    options.Data.insert(options.Data.begin(), {.Name = NameOf({}), .Data = CountryObject()});
    options.CallBack = [this](std::any const& country) { _country = std::any_cast<CountryObject>(country); };
    Storage::MemoryCache::Set("larkselectcountry", std::optional(std::move(options)));
    Shell::Router::Next("/listselect/larkselectcountry", /*ignoreIfAlreadyOpen=*/true);
}

MemberTable const& CourseSearch::Members()
{
    static auto const table = MemberTable::Of<CourseSearch>({
        Field<&CourseSearch::_searchBar>(),
        Field<&CourseSearch::_searchIcon>(),
        Field<&CourseSearch::_searchText>(),
        Field<&CourseSearch::_clearSearchButton>(),
        Field<&CourseSearch::_countryFilterText>(),
        Field<&CourseSearch::OnChanged>(),
        Field<&CourseSearch::OnCleared>(),
        Handler<&CourseSearch::OnClick_ToggleSearch>(),
        Handler<&CourseSearch::SearchValueChanged>(),
        Handler<&CourseSearch::OnClick_SelectCountry>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseSearch>("CourseSearch");

}
