/*
 * Reports a measured shot to the server and logs it for analytics once that has worked.
 * SendMeasuredDistance completes the caller's record from the session, posts it as JSON, and ends
 * quietly if there is nothing to send or the request fails.
 */
#include "Lark/Maps/Services/ShotDistanceAPI.h"

#include "Core/Format.h"
#include "Core/MemberTable.h"
#include "Device/Clock.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::Maps {

using namespace GameSession;

MemberTable const& ShotDistanceData::Members()
{
    static auto const table = MemberTable::Of<ShotDistanceData>({
        Field<&ShotDistanceData::UserId>(),
        Field<&ShotDistanceData::GameId>(),
        Field<&ShotDistanceData::CourseId>(),
        Field<&ShotDistanceData::HoleNumber>(),
        Field<&ShotDistanceData::Distance>(),
        Field<&ShotDistanceData::Club>(),
        Field<&ShotDistanceData::Timestamp>(),
    });
    return table;
}

Task<> SendMeasuredDistance(ShotDistanceData shot)
{
    // Game and round are fetched before the request, so the log entry names those of the shot even
    // if the golfer has moved on by the time the answer comes.
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    shot.UserId = Shell::SignedInUserId();
    shot.GameId = game->Id();
    shot.Timestamp = int64_t(Device::Clock::Get().UtcNow().UnixSeconds());
    // A shot without a user or a distance is dropped before any request.
    if (shot.UserId == 0 || shot.Distance == 0)
        co_return;

    // Noted before the wait, as the position may come or go during the request.
    bool const hasLocation = Services::Need<LocationService>().HasLocation();
    auto const endpoint = Format::Text("user/{0}/game/{1}/measure", shot.UserId, shot.GameId);
    if (auto const error = co_await Api::APIRequest::Post(endpoint, 2).SetBodyJSON(shot).DoError())
        co_return;
    Services::Need<GameService>().Analytics.Log(game, round, "SaveMeasureShot",
        {{"selectedClub", shot.Club}, {"distance", Format::Text("{0}", shot.Distance)},
            {"locationServicesAllowed", hasLocation ? "True" : "False"}});
}

}
