#include "Lark/Social/Services/ActivityService.h"

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Social {

ActivityService::ActivityService(Api::ISession& session, Shell::FocusManager& focusManager)
    : _session(session),
      _focus(focusManager.OnFocus.Add([this](bool hasFocus) {
          if (hasFocus)
              TaskUtils::Forget(SyncCommunityActivity());
      })),
      _back(Api::Connection::OnBack().Add([this] {
          if (IsOutdated())
              TaskUtils::Forget(SyncCommunityActivity());
      }))
{
}

Task<Result<RoundActivities>> ActivityService::SyncCommunityActivity(bool forceRefresh)
{
    if (!_session.Data().IsValid())
        return Task<Result<RoundActivities>>::FromValue(Error::InvalidSession());
    auto& lists = _state->Lists;
    return lists.Get("activity", [this] { return Fetch(); }, forceRefresh);
}

std::string ActivityService::ExplainTime()
{
    return Texts::ScriptLocalization::Get(
        "OnCourse_AsOf", "{0}", Texts::Globalization::ToLocalizedTime(_state->LatestTime));
}

Task<Result<RoundActivities>> ActivityService::Fetch()
{
    auto const state = _state.Hold();
    auto const answer =
        co_await Api::APIRequest::Get("user/me/community/activity", 2).Do<std::vector<Api::RoundActivity>>();
    state->IsOutdated = answer.HasError();
    if (!answer.HasError()) {
        state->Latest = std::make_shared<std::vector<Api::RoundActivity> const>(answer.Value());
        state->LatestTime = Device::Clock::Get().LocalNow();
    }
    if (state->Latest && state.IsCurrent())
        OnRoundActivityChanged(*state->Latest);
    if (answer.HasError())
        co_return answer.Error();
    co_return state->Latest;
}

}
