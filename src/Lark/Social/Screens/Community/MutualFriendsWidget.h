#pragma once

#include <cstdint>

#include "Core/Task.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Social/Screens/AvatarStack.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// The friends that the signed-in user has in common with another golfer: UI/Social/MutualFriendsWidget. Hidden without any.
class MutualFriendsWidget final : public Stage::Component, public Controls::IProfileWidget {
public:
    static MemberTable const& Members();

    void Setup(int64_t targetUserId);
    void ShowProfile(Controls::ShownProfile const& profile) override;
    void Reset();

private:
    Task<> Load();
    void OnClick_OpenMutualFriends();

    Handle<AvatarStack> _avatars;
    Handle<Stage::Label> _mutualFriendsCount;
    int64_t _targetUserId = 0;
    Stage::LatestLoad _load{this};
};

}
