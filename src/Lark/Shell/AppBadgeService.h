#pragma once

#include <functional>
#include <vector>

#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"

namespace Lark::Shell {

// The number on the application's icon: what is new for the signed-in user.
class AppBadgeService final : public IAppService {
public:
    // One that counts new notifications, another for unread messages, and so on.
    void AddCount(std::function<int()> count);
    void Refresh() const; // One of the counts may be another.
    static void SetApplicationIconBadgeNumber(int count);

private:
    std::vector<std::function<int()>> _counts;
    PerUser<> _user{[] { SetApplicationIconBadgeNumber(0); }};
};

}
