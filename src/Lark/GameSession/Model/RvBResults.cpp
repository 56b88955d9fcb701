#include "Lark/GameSession/Model/RvBResults.h"

#include <algorithm>
#include <cmath>

#include "Core/MemberTable.h"

namespace Lark::GameSession {

namespace {

std::string GetScoreStr(double points)
{
    auto const halves = std::llrint(points * 2); // A tie goes to the even number.
    return (halves == 1 ? "" : std::to_string(halves / 2)) + (halves % 2 == 1 ? "½" : "");
}

}

std::string RvBScore::GetScoreString() const { return GetScoreStr(Score); }
std::string RvBScore::GetProjectedScoreString() const { return GetScoreStr(ProjectedScore); }

bool RvBSuperEventResults::IsValid() const
{
    return Results.size() >= 2 && !RoundResults.empty() && std::ranges::all_of(RoundResults, &RvBRoundResult::IsValid);
}

RvBRoundResult RvBSuperEventResults::GetRoundResult(int64_t roundId) const
{
    auto const found = std::ranges::find(RoundResults, roundId, &RvBRoundResult::RoundId);
    return found == RoundResults.end() ? RvBRoundResult() : *found;
}

MemberTable const& RvBScore::Members()
{
    static auto const table = MemberTable::Of<RvBScore>({
        Field<&RvBScore::SuperTeamId>(),
        Field<&RvBScore::Score>(),
        Field<&RvBScore::ProjectedScore>(),
    });
    return table;
}

MemberTable const& RvBStanding::Members()
{
    static auto const table =
        MemberTable::Of<RvBStanding>({Field<&RvBStanding::Results>(), Field<&RvBStanding::IsFinished>()});
    return table;
}

MemberTable const& RvBRoundResult::Members()
{
    static auto const table = MemberTable::Of<RvBRoundResult, RvBStanding>({Field<&RvBRoundResult::RoundId>()});
    return table;
}

MemberTable const& RvBSuperEventResults::Members()
{
    static auto const table = MemberTable::Of<RvBSuperEventResults, RvBStanding>({
        Field<&RvBSuperEventResults::SuperEventId>(),
        Field<&RvBSuperEventResults::RoundResults>(),
    });
    return table;
}

}
