#include "Lark/Setup/Services/CompetitionService.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Storage/Drafts.h"

namespace Lark::Setup {

using Api::APIRequest;

namespace {

Task<Result<CompetitionRound>> SendRound(std::string path, CompetitionRoundCreateRequest request)
{
    auto const round = co_await Storage::Drafts::Send(
        Storage::Drafts::PlaceOf(path), Json::Write(request), [=](std::string const& key) {
            return APIRequest::Post(path, 2).SetKey(key).SetBodyJSON(request).Do<CompetitionRound>();
        });
    if (round.HasError())
        co_return round;
    Happenings::Report(Happening::Round);
    if (Text::IsBlank(round.Value().GameId))
        co_return Error::GameConfigurationFailed();
    co_return round;
}

}

Task<Result<CompetitionAPI::Competitions>> CompetitionAPI::GetByCourseId(int64_t courseId, bool forceRefresh)
{
    if (auto const error = Check(courseId))
        return Task<Result<Competitions>>::FromValue(error);
    auto const path = fmt::format("user/me/course/{}/competitions", courseId);
    auto const fetch = [&] { return APIRequest::Get(path, 2).Do<Competitions>(); };
    auto const key = std::to_string(courseId);
    return _state->Cache.Get(key, fetch, forceRefresh);
}

Task<Result<CompetitionInfo>> CompetitionAPI::Get(int64_t compId)
{
    if (auto const error = Check(compId))
        return Task<Result<CompetitionInfo>>::FromValue(error);
    return APIRequest::Get(fmt::format("competition/{}", compId), 2).Do<CompetitionInfo>();
}

std::optional<CompetitionInfo> CompetitionAPI::GetNoFetch(int64_t courseId, int64_t compId)
{
    auto const competitions = _state->Cache.GetNoFetch(std::to_string(courseId));
    auto const found = std::ranges::find(competitions, compId, &CompetitionInfo::Id);
    return found == competitions.end() ? std::nullopt : std::optional(*found);
}

Task<Result<CompetitionRound>> CompetitionAPI::CreateRound(CompetitionRoundCreateRequest request)
{
    if (auto const error = Check(std::min(request.competitionId, request.courseId)))
        return Task<Result<CompetitionRound>>::FromValue(error);
    auto const path = fmt::format("user/{}/competition/{}/rounds", _session.Data().UserId, request.competitionId);
    return _state->Unopened.Get(std::to_string(request.competitionId), [&] { return SendRound(path, request); });
}

void CompetitionAPI::NoteOpened(int64_t compId) { _state->Unopened.Remove(std::to_string(compId)); }

ErrorPtr CompetitionAPI::Check(int64_t id) const
{
    if (!_session.Data().IsValid())
        return Error::InvalidSession();
    return id < 1 ? Error::InvalidParameters() : nullptr;
}

}
