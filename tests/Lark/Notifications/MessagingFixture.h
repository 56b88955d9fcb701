/*
 * Lets notification code run against a scripted server and a simulated clock and phone. Each
 * request ends in Answer, which picks the data by how the target ends and the status by
 * RefusesChanges. Tests change the public switches between calls, let the work finish with Settle,
 * and compare Asked with the requests they expect.
 */
#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "Device/Clock.h"
#include "Device/Lifecycle.h"
#include "Device/Notifications.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Api/SessionFixture.h"
#include "Lark/Notifications/Services/MessagingManager.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"

namespace Lark::Testing {

// A device that gets pushes, and a server with two notifications.
struct MessagingFixture : SessionFixture {
    MessagingFixture()
        : SessionFixture([this](ScriptedServer::Connection& connection, ReceivedRequest const& request) {
              Answer(connection, request);
          })
    {
    }

    void Answer(ScriptedServer::Connection& connection, ReceivedRequest const& request) const
    {
        // Reads still succeed while changes are refused; a login is a POST, so it is refused too.
        bool const isRefused = request.Method != "GET" && RefusesChanges;
        std::string data = "null";
        // The null between the two has to be skipped by whoever reads the list.
        if (request.Target.ends_with("/notifications?language=en"))
            data = R"([{"InAppNotificationId":"a","Timestamp":5,"IsNew":true,"Body":"liked your round"},null,
                {"InAppNotificationId":"b","Timestamp":4,"IsNew":false,"Body":"follows you"}])";
        else if (request.Target.ends_with("/counts"))
            data = "{\"Unread\":" + std::to_string(Unread) + "}";
        else if (request.Target.ends_with("/login"))
            data = std::string(R"({"UserId":8,"AccessToken":"T8","IsNewUser":)") + (IsNewUser ? "true}" : "false}");
        connection.Answer(isRefused ? 500 : 200, "{\"Success\":true,\"Data\":" + data + "}");
    }

    // What the server was asked for since the last time, as "PUT user/7/devices".
    std::vector<std::string> Asked()
    {
        // Every call uses up what it returns: _seen counts the requests already handed out, so a
        // bare call discards the earlier ones.
        auto const requests = Server.Requests();
        std::vector<std::string> asked;
        for (; _seen < requests.size(); ++_seen)
            asked.push_back(
                requests[_seen].Method + " " + requests[_seen].Target.substr(std::string("/api/2/").size()));
        return asked;
    }
    // Lets everything end that is under way.
    static void Settle()
    {
        // Five frames in a row without outside work end the loop; any such work starts the count
        // again.
        for (int quiet = 0; quiet < 5; quiet = MainLoop::HasOutsideWork() ? 0 : quiet + 1) {
            MainLoop::StepFrame();
            if (MainLoop::HasOutsideWork())
                MainLoop::SleepUntilPost(0.01);
        }
    }

    std::atomic<int> Unread = 3;
    std::atomic<bool> RefusesChanges = false;
    std::atomic<bool> IsNewUser = false;
    Device::StandIn<Device::SimulatedClock> Clock;
    Device::StandIn<Device::SimulatedNotifications> Phone;

private:
    std::size_t _seen = 0;
};

}
