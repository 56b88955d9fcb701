/*
 * Loads a user's monthly statistics and gives each of three pages the latest figure beside the one
 * before. The remembered user id decides whether a call starts afresh, refreshes or leaves a
 * running load alone, and a failed or empty load ends in Reset.
 */
#include "Lark/Play/Screens/MyGame/MyGameWidget.h"

#include "Core/StringExtensions.h"
#include "Lark/Play/Screens/MyGame/MyGameWidgetPage.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Stage/Templates/ComponentType.h"

#include <fmt/format.h>

namespace Lark::Play {

using Statistics::StatsObject;

Task<> MyGameWidget::Setup(int64_t userId)
{
    // For the same user the old figures stay on show during a refresh. Another user's are cleared
    // at once, and the id is stored after that, as Reset sets it to 0.
    if (userId != _lastUserId)
        Reset();
    else if (_load.IsWaiting())
        co_return;
    _lastUserId = userId;
    auto const stats =
        co_await _load.Only(Statistics::StatsAPI::FetchUserMonthlyStatsById(userId, /*forceRefresh=*/true));
    if (stats.HasError() || !stats.Value() || stats.Value()->Records.empty())
        co_return Reset();

    auto const& months = stats.Value()->Records;
    auto const& current = months[0];
    StatsObject withoutGolf;
    withoutGolf.Group = fmt::format("{:02}", StringExtensions::AsInt(current.GetMonth()) - 1);
    auto const& previous = months.size() > 1 ? months[1] : withoutGolf;
    // The figure is a pointer to a member, so one lambda serves all three pages. A figure without
    // a value counts as 0.
    auto const show = [&](MyGameWidgetPage& page, auto figure) {
        page.Show(
            {current.GetMonth(), (current.*figure).value_or(0)}, {previous.GetMonth(), (previous.*figure).value_or(0)});
    };
    show(*_timePlayed, &StatsObject::TimePlayed);
    show(*_shotsTaken, &StatsObject::Strokes);
    show(*_holesPlayed, &StatsObject::HolesPlayed);
}

void MyGameWidget::Reset()
{
    _lastUserId = 0;
    _load.Cancel();
    for (auto const& page : {_timePlayed, _shotsTaken, _holesPlayed})
        page->Reset();
}

MemberTable const& MyGameWidget::Members()
{
    static auto const table = MemberTable::Of<MyGameWidget>({
        Field<&MyGameWidget::_timePlayed>(),
        Field<&MyGameWidget::_shotsTaken>(),
        Field<&MyGameWidget::_holesPlayed>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MyGameWidget>("MyGameWidget");

}
