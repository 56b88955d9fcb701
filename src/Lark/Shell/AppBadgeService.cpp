/*
 * Adds up the counters and shows the sum on the badge. A new counter is called at once, so it must
 * be ready when it's added.
 */
#include "Lark/Shell/AppBadgeService.h"

#include "Device/Notifications.h"

namespace Lark::Shell {

void AppBadgeService::AddCount(std::function<int()> count)
{
    _counts.push_back(std::move(count));
    Refresh();
}

void AppBadgeService::Refresh() const
{
    int sum = 0;
    for (auto const& count : _counts)
        sum += count();
    SetApplicationIconBadgeNumber(sum);
}

void AppBadgeService::SetApplicationIconBadgeNumber(int count) { Device::Notifications::Get().SetBadge(count); }

}
