#include "Lark/Social/Services/ActivityService.h"

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::Social {

ActivityService::ActivityService(Api::ISession& session, Shell::FocusManager& focusManager)
    : _session(session), _focus(focusManager.OnFocus.Add([this](bool hasFocus) {
          if (hasFocus)
              TaskUtils::Forget(SyncCommunityActivity());
      }))
{
}

Task<Result<RoundActivities>> ActivityService::SyncCommunityActivity(bool forceRefresh)
{
    if (!_session.Data().IsValid())
        return Task<Result<RoundActivities>>::FromValue(Error::InvalidSession());
    auto& lists = _state->Lists;
    return lists.Get(Endpoint(), [this] { return Fetch(); }, forceRefresh);
}

RoundActivities ActivityService::GetActiveUsers() { return _state->Lists.GetNoFetch(Endpoint()); }

std::string ActivityService::Endpoint() const
{
    return "user/" + std::to_string(_session.Data().UserId) + "/community/activity";
}

Task<Result<RoundActivities>> ActivityService::Fetch()
{
    auto const state = _state.Hold();
    auto const answer = co_await Api::APIRequest::Get(Endpoint(), 2).Do<std::vector<Api::RoundActivity>>();
    if (answer.HasError())
        co_return answer.Error();
    if (state.IsCurrent())
        OnRoundActivityChanged(answer.Value());
    co_return std::make_shared<std::vector<Api::RoundActivity> const>(answer.Value());
}

}
