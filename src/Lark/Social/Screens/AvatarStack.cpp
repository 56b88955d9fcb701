#include "Lark/Social/Screens/AvatarStack.h"

#include <algorithm>
#include <string>

#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;

void AvatarStack::Show(std::vector<Api::User> const& users, int total)
{
    auto const shown = std::min({users.size(), _avatars.size(), std::size_t(_maxCount)});
    for (std::size_t i = 0; i < _avatars.size(); ++i) {
        _avatars[i]->GetNode()->SetActive(i < shown);
        if (i < shown)
            _avatars[i]->Setup(&users[i]);
        else
            _avatars[i]->Clear();
    }
    _excessAvatarsRoot->SetActive(total > int(shown));
    _excessAvatars->SetText("+" + std::to_string(total - int(shown)));
}

MemberTable const& AvatarStack::Members()
{
    static auto const table = MemberTable::Of<AvatarStack>({
        Field<&AvatarStack::_avatars>(),
        Field<&AvatarStack::_excessAvatarsRoot>(),
        Field<&AvatarStack::_excessAvatars>(),
        Field<&AvatarStack::_maxCount>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AvatarStack>("AvatarStack");

}
