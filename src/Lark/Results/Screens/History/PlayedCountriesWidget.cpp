/*
 * Shows how many courses a golfer has played and the flags of the countries they played in.
 * ShowProfile and Load choose the golfer; Fill then fetches the game stats and the tagged courses,
 * joins their country codes and hands them to ShowCountries. The stats are shared state: Fill
 * writes them, ShowCountries reads the course count from them, and Reset empties them before
 * another golfer is loaded.
 */
#include "Lark/Results/Screens/History/PlayedCountriesWidget.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <ranges>

namespace Lark::Results {

using namespace Stage;

void PlayedCountriesWidget::ShowProfile(Controls::ShownProfile const& profile)
{
    auto const& user = profile.User;
    bool const isShown = user && profile.IsPublic && !user->IsBusinessUser();
    GetNode()->SetActive(isShown);
    if (isShown)
        Load(user->UserId, /*forceRefresh=*/false);
}

void PlayedCountriesWidget::Load(int64_t userId, bool /*forceRefresh*/)
{
    // The same golfer's flags stay on show while they load again, but another golfer must not be
    // seen with them.
    if (userId != _userId)
        Reset();
    _userId = userId;
    TaskUtils::Forget(Fill());
}

void PlayedCountriesWidget::Reset()
{
    _load.Cancel();
    _userId = 0;
    // Emptied before ShowCountries, which takes the course count from it.
    _userStats = GameStats::Empty();
    ShowCountries({});
    _noDataObject->SetActive(false);
}

Task<> PlayedCountriesWidget::Fill()
{
    auto const stats = co_await _load.Only(Services::Need<UserRoundsService>().StatsAPI.UserGameStats(_userId));
    // A failed load keeps the stats from before, so what was known about this golfer stays.
    if (!stats.HasError())
        _userStats = stats.Value();
    auto const courses = co_await _load.Also(Courses::UserCoursesAPI::FetchTaggedCourses(_userId));

    // The countries with the most rounds come first, because only the first _flagsShown codes get
    // a flag. Countries known only from the courses follow: 3 rounds in SE, 9 in NO and a played
    // course in DK give NO, SE, DK.
    std::ranges::stable_sort(_userStats.CountryStats, std::greater(), &CountryStats::TotalRoundsPlayed);
    std::vector<std::string> codes;
    auto const add = [&](std::string const& code) {
        if (!code.empty() && std::ranges::count(codes, code) == 0)
            codes.push_back(code);
    };
    for (auto const& country : _userStats.CountryStats)
        add(country.CountryCode);
    if (!courses.HasError()) {
        for (auto const& section : Courses::UserCoursesAPI::GetPlayedOnly(courses.Value()))
            add(section->CountryCode);
    }
    ShowCountries(codes);
    // An empty list counts as "no data" only when the stats did arrive, and only the signed-in
    // golfer is told so.
    _noDataObject->SetActive(codes.empty() && !stats.HasError() && _userId == Shell::SignedInUserId());
    if (stats.HasError()) {
        // Until now the flags rest on older stats and the courses, so both are fetched anew once
        // the connection is back.
        co_await _load.Also(Api::Connection::UntilBack());
        TaskUtils::Forget(Fill());
    }
}

void PlayedCountriesWidget::ShowCountries(std::vector<std::string> const& codes)
{
    PoolingSystem::ReleaseChildren(_flagsContainer.Get());
    for (auto const& code : codes | std::views::take(_flagsShown))
        PoolingExtensions::AddChildren(_flagsContainer.Get(), _flagElement.Get())
            ->GetComponent<Controls::CountryFlagImage>()
            ->Setup(code);

    // Six codes with four flags shown give "+2"; four codes or fewer give an empty text.
    int const more = int(codes.size()) - _flagsShown;
    _playedCountriesCountObject->SetText(more > 0 ? Format::Text("+{0}", more) : "");
    _playedCoursesCountObject->GetNode()->SetActive(_userStats.Seasonal.has_value()); // Not known without a connection.
    _playedCoursesCountObject->SetText(std::to_string(_userStats.CoursesPlayed));
}

void PlayedCountriesWidget::OnClick_PlayedCoursesAndCountries()
{
    bool const opensList = _alwaysOpensList || _userId != Shell::SignedInUserId();
    Shell::Router::Next(opensList ? Format::Text("/courselist/played/{0}", _userId) : "/courses");
}

MemberTable const& PlayedCountriesWidget::Members()
{
    static auto const table = MemberTable::Of<PlayedCountriesWidget>({
        Field<&PlayedCountriesWidget::_playedCoursesCountObject>(),
        Field<&PlayedCountriesWidget::_playedCountriesCountObject>(),
        Field<&PlayedCountriesWidget::_noDataObject>(),
        Field<&PlayedCountriesWidget::_flagsContainer>(),
        Field<&PlayedCountriesWidget::_flagElement>(),
        Field<&PlayedCountriesWidget::_flagsShown>(),
        Field<&PlayedCountriesWidget::_alwaysOpensList>(),
        Handler<&PlayedCountriesWidget::OnClick_PlayedCoursesAndCountries>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayedCountriesWidget>("PlayedCountriesWidget");

}
