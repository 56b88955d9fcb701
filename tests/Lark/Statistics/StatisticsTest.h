#pragma once

#include "Core/Format.h"
#include "Lark/AppTest.h"
#include "Lark/Shell/TriggersAPI.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Stage/Node.h"
#include "Stage/Text/Label.h"

#include <string>

namespace Lark::Statistics {

// The text of a label that shows, once everything has come to rest.
inline std::string Read(Testing::AppTest& app, std::string const& path)
{
    app.Settle();
    auto const node = app.FindNode(path);
    REQUIRE_MESSAGE(node, path, " doesn't show in ", app.Screen());
    return node->GetComponent<Stage::Label>()->Text();
}

// A signed-in golfer with many rounds and a goal, who has seen all hints.
struct StatisticsTest : Testing::AppTest {
    int64_t const Me = SignIn();
    int64_t const Henrik = Server.UserId("henrik.sandell");

    StatisticsTest()
    {
        for (auto const& key : Shell::TriggerKeys::GetDeveloperList())
            Shell::TriggersAPI::RemoveDeveloperTrigger(key);
    }

    std::string Read(std::string const& path) { return Statistics::Read(*this, path); }

    void OpenTab(std::string const& tab)
    {
        Open(Format::Text("/stats/{0}/{1}/-", Me, tab));
        Settle();
    }

    // Gives a golfer one record, whatever the filter.
    void SetOverall(int64_t userId, std::string const& members)
    {
        Server.Replace(Format::Text("GET user/{0}/stats", userId), R"([{"Type":"all",)" + members + "}]");
        StatsAPI::Clear();
    }
};

}
