#include "Lark/Social/Screens/Community/MutualFriendsWidget.h"

#include <string>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Haptics.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::ScriptLocalization::Get;

void MutualFriendsWidget::Setup(int64_t targetUserId)
{
    if (targetUserId != _targetUserId)
        Reset();
    _targetUserId = targetUserId;
    TaskUtils::Forget(Load());
}

void MutualFriendsWidget::ShowProfile(Controls::ShownProfile const& profile)
{
    if (profile.User && profile.User->UserId != SignedInUserId() && !profile.User->IsBlocked())
        Setup(profile.User->UserId);
    else
        Reset();
}

void MutualFriendsWidget::Reset()
{
    _load.Cancel();
    _targetUserId = 0;
    GetNode()->SetActive(false);
}

Task<> MutualFriendsWidget::Load()
{
    auto const friends = co_await _load.Only(CommunityAPI::GetCommonFriends(_targetUserId));
    if (friends.HasError()) {
        friends.Error()->DebugLog(
            Format::Text("MutualFriendsWidget: Failed to fetch mutual friends for user {0}: ", _targetUserId));
        Analytics::LogError(friends.Error());
    }
    int const count = friends.HasError() ? 0 : int(friends.Value().size());
    GetNode()->SetActive(count > 0);
    if (count > 0) {
        _mutualFriendsCount->SetText(
            Get(count == 1 ? "MutualFriendTemplate" : "MutualFriendsTemplate", "<b>{0}</b> mutual friends", count));
        _avatars->Show(friends.Value(), count);
    }
}

void MutualFriendsWidget::OnClick_OpenMutualFriends()
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    Router::Next("/mutualfriends/" + std::to_string(_targetUserId));
}

MemberTable const& MutualFriendsWidget::Members()
{
    static auto const table = MemberTable::Of<MutualFriendsWidget>({
        Field<&MutualFriendsWidget::_avatars>(),
        Field<&MutualFriendsWidget::_mutualFriendsCount>(),
        Handler<&MutualFriendsWidget::OnClick_OpenMutualFriends>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<MutualFriendsWidget>("MutualFriendsWidget");

}
