#pragma once

#include <functional>
#include <vector>

#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"

namespace Lark::Shell {

// The badge on the application's icon: the number of new items for the signed-in user.
class AppBadgeService final : public IAppService {
public:
    // Adds a counter to the sum: new notifications, unread messages and so on.
    void AddCount(std::function<int()> count);
    void Refresh() const; // Call when one of the counts may have changed.
    static void SetApplicationIconBadgeNumber(int count);

private:
    std::vector<std::function<int()>> _counts;
    PerUser<> _user{[] { SetApplicationIconBadgeNumber(0); }};
};

}
