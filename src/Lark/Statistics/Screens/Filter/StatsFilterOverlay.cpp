#include "Lark/Statistics/Screens/Filter/StatsFilterOverlay.h"

#include "Core/StringExtensions.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Statistics/Screens/Filter/StatsDateSelection.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <array>
#include <string>
#include <utility>

namespace Lark::Statistics {

using namespace Stage;
using Texts::ScriptLocalization::Get;

namespace {

constexpr std::array RoundOptions{0, 1, 2, 3, 4, 5, 10, 15, 20, 30, 40, 50, 100, 200};
constexpr std::array HoleOptions{18, 9, 0};
constexpr int ByDate = -1; // In place of a number of rounds.

std::string CourseText(StatsFilter const& filter)
{
    return filter.Course && !filter.Course->CourseName.empty() ? Texts::Outside(filter.Course->CourseName)
                                                               : Get("AllCourses");
}

std::string DateText(DateTime date)
{
    return date.IsDefault() ? "-" : Texts::Globalization::ToLocalizedDate(date, "d");
}

// By the golfer's calendar: in the morning in Australia it is still yesterday by the server's.
DateTime Today() { return TimezoneUtils::GetCurrentTimeInZone(TimezoneUtils::DeviceZone()); }

// A filter ends before its end date, while the golfer chooses the last day that counts.
DateTime LastDay(StatsFilter const& filter)
{
    return filter.EndDate.IsDefault() ? DateTime() : filter.EndDate.AddDays(-1);
}

}

StatsFilterOverlay* StatsFilterOverlay::Open(Players players, std::function<void(Players const&)> onClose)
{
    auto const overlay = Take<StatsFilterOverlay>("UI/Statistics/Filter/Overlay");
    overlay->_players = std::move(players);
    overlay->_onClose = std::move(onClose);
    overlay->_options->Close();
    overlay->_dateSelection->Close();
    overlay->UpdateUI();
    overlay->SlideIn();
    return overlay;
}

void StatsFilterOverlay::OnBackNavigationRequested()
{
    if (_dateSelection->IsOpen())
        _dateSelection->OnClick_PickerCancel();
    else if (_options->IsOpen())
        _options->Close();
    else
        Close();
}

void StatsFilterOverlay::OnClosing()
{
    if (auto const onClose = std::exchange(_onClose, {}))
        onClose(_players);
}

void StatsFilterOverlay::UpdateUI()
{
    for (size_t index = 0; index < HoleOptions.size(); ++index) {
        if (HoleOptions[index] == FilterOf(0).Holes)
            _holesSelection.at(index)->SetIsOnWithoutNotify(true);
    }
    _onePlayerView->SetActive(_players.size() == 1);
    _twoPlayerView->SetActive(_players.size() != 1);
    if (_players.size() == 1)
        UpdateGeneralUI();
    else
        Update2PlayersUI();
}

void StatsFilterOverlay::UpdateGeneralUI()
{
    auto const& filter = FilterOf(0);
    _courseText->SetText(CourseText(filter));
    _roundCount->SetText(RoundCountToReadableString(filter.Rounds));
    _startDate->SetText(DateText(filter.StartDate));
    _endDate->SetText(DateText(LastDay(filter)));
}

void StatsFilterOverlay::Update2PlayersUI()
{
    for (size_t index = 0; index < _players.size(); ++index) {
        auto const& [user, filter] = _players[index];
        bool const isSeason = filter.Rounds == ByDate;
        _names.at(index)->SetText(Texts::Outside(user->FullName()));
        _courseTexts.at(index)->SetText(CourseText(filter));
        _categoryNames.at(index)->SetTerm(isSeason ? "Stats_Filter_Timeline" : "Stats_Filter_RoundCount");
        _categoryValues.at(index)->SetText(
            isSeason ? std::to_string(filter.StartDate.Year()) : RoundCountToReadableString(filter.Rounds));
    }
}

void StatsFilterOverlay::OnClick_SelectHoles(int index)
{
    for (auto& player : _players)
        player.Filter.Holes = HoleOptions.at(size_t(index));
}

void StatsFilterOverlay::OnClick_OpenCourseList(int player)
{
    _options->Open("Course", [this, player] { return FetchCourses(player); });
}

Task<Result<StatsOptionList::Options>> StatsFilterOverlay::FetchCourses(int player)
{
    auto const [user, filter] = _players.at(size_t(player));
    auto const selectedId = filter.Course ? filter.Course->CourseId : 0;
    auto const sections = co_await Courses::UserCoursesAPI::FetchTaggedCourses(user->UserId);
    if (sections.HasError())
        co_return sections.Error();

    auto const choose = [this, player](Courses::TaggedCoursePtr const& course) {
        return [this, player, course] {
            FilterOf(player).Course = course;
            UpdateUI();
        };
    };
    StatsOptionList::Options options{{Get("AllCourses"), selectedId == 0, choose(nullptr)}};
    for (auto const& section : Courses::UserCoursesAPI::GetPlayedOnly(sections.Value())) {
        for (auto const& course : section->Courses)
            options.push_back({Texts::Outside(course->CourseName), course->CourseId == selectedId, choose(course),
                Texts::Outside(course->ClubName)});
    }
    co_return options;
}

void StatsFilterOverlay::OnClick_OpenRoundsList(int player)
{
    StatsOptionList::Options options;
    for (int const rounds : RoundOptions)
        options.push_back({RoundCountToReadableString(rounds), rounds == FilterOf(player).Rounds,
            [this, rounds, player] { OnRoundCountSet(rounds, player); }});
    _options->Open("Stats_Filter_RoundCount", options);
}

void StatsFilterOverlay::OnRoundCountSet(int rounds, int player)
{
    FilterOf(player).Rounds = rounds;
    FilterOf(player).SetSeason(0);
    UpdateUI();
}

void StatsFilterOverlay::OpenSeasonList(int player)
{
    _options->Open("Season", [this, player] { return FetchSeasons(player); });
}

Task<Result<StatsOptionList::Options>> StatsFilterOverlay::FetchSeasons(int player)
{
    int const selected = FilterOf(player).StartDate.Year();
    auto const stats = co_await StatsAPI::FetchUserStatsById(_players.at(size_t(player)).User->UserId);
    if (stats.HasError())
        co_return stats.Error();

    StatsOptionList::Options options;
    for (auto const& text : stats.Value()->GetSeasons()) {
        int const season = StringExtensions::AsInt(text);
        options.push_back({text, season == selected, [this, season, player] { OnSeasonSet(season, player); }});
    }
    co_return options;
}

void StatsFilterOverlay::OnSeasonSet(int season, int player)
{
    FilterOf(player).SetSeason(season);
    if (season > 0)
        FilterOf(player).Rounds = ByDate;
    UpdateUI();
}

void StatsFilterOverlay::OnClick_OpenCategoryList(int player)
{
    _options->Open("Stats_FilterBy",
        StatsOptionList::Options{
            {.Text = Get("Stats_Filter_RoundCount"), .Choose = [this, player] { OnClick_OpenRoundsList(player); }},
            {.Text = Get("Stats_Filter_Timeline"), .Choose = [this, player] { OpenSeasonList(player); }},
        });
}

void StatsFilterOverlay::OnClick_OpenCategoryValue(int player)
{
    if (FilterOf(player).Rounds == ByDate)
        OpenSeasonList(player);
    else
        OnClick_OpenRoundsList(player);
}

void StatsFilterOverlay::OnClick_OpenStartDate()
{
    OpenDatePicker("Stats_Filter_From", FilterOf(0).StartDate, &StatsFilterOverlay::OnStartDateSelected);
}

void StatsFilterOverlay::OnClick_OpenEndDate()
{
    OpenDatePicker("Stats_Filter_To", LastDay(FilterOf(0)), &StatsFilterOverlay::OnEndDateSelected);
}

void StatsFilterOverlay::OpenDatePicker(
    std::string_view titleTerm, DateTime preset, void (StatsFilterOverlay::*onSelected)(DateTime))
{
    auto const choose = [this, onSelected](DateTime date) {
        FilterOf(0).Rounds = ByDate;
        (this->*onSelected)(date);
        UpdateUI();
    };
    auto const restore = [this, former = FilterOf(0)] {
        FilterOf(0) = former;
        UpdateUI();
    };
    _dateSelection->Open(titleTerm, preset.IsDefault() ? Today() : preset, choose, restore);
}

void StatsFilterOverlay::OnStartDateSelected(DateTime firstDay)
{
    FilterOf(0).StartDate = firstDay;
    if (FilterOf(0).EndDate.IsDefault())
        OnEndDateSelected(Today());
}

void StatsFilterOverlay::OnEndDateSelected(DateTime lastDay) { FilterOf(0).EndDate = lastDay.AddDays(1); }

// For one golfer to all rounds. For two to this season, on the same courses and holes.
void StatsFilterOverlay::OnClick_ResetFilters()
{
    if (_players.size() == 1) {
        FilterOf(0) = {};
        return UpdateUI();
    }
    for (int const player : {0, 1})
        OnSeasonSet(ServerTime::ThisYear(), player);
}

MemberTable const& StatsFilterOverlay::Members()
{
    static auto const table = MemberTable::Of<StatsFilterOverlay, SheetOverlay>({
        Field<&StatsFilterOverlay::_holesSelection>(),
        Field<&StatsFilterOverlay::_onePlayerView>(),
        Field<&StatsFilterOverlay::_courseText>(),
        Field<&StatsFilterOverlay::_roundCount>(),
        Field<&StatsFilterOverlay::_startDate>(),
        Field<&StatsFilterOverlay::_endDate>(),
        Field<&StatsFilterOverlay::_twoPlayerView>(),
        Field<&StatsFilterOverlay::_names>(),
        Field<&StatsFilterOverlay::_courseTexts>(),
        Field<&StatsFilterOverlay::_categoryNames>(),
        Field<&StatsFilterOverlay::_categoryValues>(),
        Field<&StatsFilterOverlay::_options>(),
        Field<&StatsFilterOverlay::_dateSelection>(),
        Handler<&StatsFilterOverlay::OnClick_SelectHoles>(),
        Handler<&StatsFilterOverlay::OnClick_OpenCourseList>(),
        Handler<&StatsFilterOverlay::OnClick_OpenRoundsList>(),
        Handler<&StatsFilterOverlay::OnClick_OpenCategoryList>(),
        Handler<&StatsFilterOverlay::OnClick_OpenCategoryValue>(),
        Handler<&StatsFilterOverlay::OnClick_OpenStartDate>(),
        Handler<&StatsFilterOverlay::OnClick_OpenEndDate>(),
        Handler<&StatsFilterOverlay::OnClick_ResetFilters>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsFilterOverlay>("StatsFilterOverlay");

}
