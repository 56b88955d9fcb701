#include "Lark/Media/Screens/UserAvatar.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/Model/RoundActivity.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/UntilLoaded.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Game/Model/Player.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Media {

using namespace Stage;

std::string UserAvatar::GetInitials(std::string_view name)
{
    // A name in an alphabet without capitals stays as it is. Some characters take two units.
    auto const first = [](std::string_view word) {
        auto const letter = Text::Left(word, 1);
        return Text::ToUpper(letter.empty() ? Text::Left(word, 2) : letter);
    };
    name = Text::Trim(name);
    auto const lastWord = name.rfind(' ');
    return first(name) + (lastWord == name.npos ? "" : first(name.substr(lastWord + 1)));
}

Color UserAvatar::GetColor(int64_t userId)
{
    static constexpr uint32_t Colors[] = {0x087A45, 0x0B3B26, 0x1D4F91, 0xB45309, 0x007A94, 0x56645C};
    auto const color = Colors[uint64_t(std::abs(userId)) % std::size(Colors)];
    return Color::FromBytes(int(color >> 16), int(color >> 8 & 0xFF), int(color & 0xFF));
}

// ---- Persons

void UserAvatar::SetupPerson(int64_t userId, bool isTemporary, std::string const& url, std::string const& name)
{
    if (!isTemporary && userId != 0 && userId == Shell::SignedInUserId() && Shell::SignedInUser())
        SetupForCurrentUser();
    else
        Setup(isTemporary ? "" : url, name, userId);
}

void UserAvatar::Setup(int64_t userId)
{
    if (auto const user = Shell::SignedInUser(); user && user->UserId == userId)
        return SetupForCurrentUser();
    Clear(); // The row may have shown somebody else.
    TaskUtils::Forget(Fetch(userId));
}

Task<> UserAvatar::Fetch(int64_t userId)
{
    auto const users = Services::Get<Api::UserAPI>();
    if (!users)
        co_return;
    auto const user = co_await _load.Only(users->GetByID(userId));
    Setup(user.HasError() ? nullptr : user.Value().get());
}

void UserAvatar::Setup(Api::UserObject const* user)
{
    if (user)
        SetupPerson(user->UserId, user->IsTemporary, user->HasAvatar ? user->AvatarUrl : "", user->FullName());
    else
        Clear();
}

void UserAvatar::Setup(Api::User const* user)
{
    if (!user)
        return Clear();
    auto const& avatar = user->Assets.Avatar;
    SetupPerson(user->Id, user->IsTemporary || user->IsBanned(), avatar && !avatar->IsDefault ? avatar->Url : "",
        user->FullName());
}

void UserAvatar::Setup(Game::Player const* player)
{
    if (player)
        SetupPerson(
            player->UserId, player->IsTemporary, player->HasAvatar ? player->AvatarUrl : "", player->FullName());
    else
        Clear();
}

void UserAvatar::Setup(Results::RoundParticipant const& participant)
{
    SetupPerson(participant.ProfileId, participant.IsTemporary, participant.HasAvatar ? participant.AvatarUrl : "",
        participant.FullName());
}

void UserAvatar::Setup(Api::ActivityUser const& user)
{
    if (user.ProfileId >= 1)
        SetupPerson(user.ProfileId, false, user.HasAvatar ? user.AvatarUrl : "", user.FullName());
    else
        Clear();
}

void UserAvatar::SetupForCurrentUser()
{
    if (auto const user = Shell::SignedInUser())
        Setup(user->HasAvatar ? user->AvatarUrl : "", user->FullName(), user->UserId);
    else
        Clear();
}

void UserAvatar::Clear() { Setup(TexturePtr(), ""); }

void UserAvatar::Setup(TexturePtr const& avatar, std::string const& userName, int64_t userId)
{
    _load.Cancel();
    _lastUrl.clear();
    SetPerson(userName, userId);
    SetAvatar(avatar);
}

void UserAvatar::Setup(std::string const& url, std::string const& userName, int64_t userId)
{
    if (Text::IsBlank(url))
        return Setup(TexturePtr(), userName, userId);
    _load.Cancel();
    _lastUrl = url;
    SetPerson(userName, userId);
    TaskUtils::Forget(TrySetAvatarFromUrl(url));
}

// ---- Looks

void UserAvatar::SetPerson(std::string const& userName, int64_t userId)
{
    if (_name)
        _name->SetText(Texts::Outside(userName));
    bool const hasName = !Text::IsBlank(userName);
    if (_initials)
        _initials->SetText(GetInitials(userName));
    SceneNodeExtensions::SetActiveIfNeeded(_nobody, !hasName);
    if (_plate)
        _plate->SetColor(hasName ? GetColor(userId) : Color::FromBytes(0xDB, 0xE5, 0xDC));
}

void UserAvatar::SetAvatar(TexturePtr const& texture)
{
    _avatar->SetTexture(texture);
    _avatar->GetNode()->SetActive(texture != nullptr);
    // They would show through a photo that is faded.
    if (_initials)
        _initials->GetNode()->SetActive(!texture);
    Stage::GraphicExtensions::SetAlpha(_plate.Get(), texture ? 0 : 1);
    if (texture)
        _avatar->SetUvRect(TextureExtensions::MiddleSquare(texture));
}

TexturePtr UserAvatar::Texture() const { return _avatar->GetTexture(); }

Task<> UserAvatar::TrySetAvatarFromUrl(std::string url)
{
    auto const store = Services::Get<MediaStoreService>();
    if (!store)
        co_return SetAvatar(nullptr);
    auto const cached = co_await _load.Only(store->Images.GetCached(url));
    SetAvatar(cached); // The initials while it is on its way.
    if (cached)
        co_return;
    auto const item = co_await Api::UntilLoaded(_load, [=] { return store->Images.Get(url); });
    if (!item.HasError())
        SetAvatar(item.Value().Texture);
}

// ---- Another look at the caches

Task<> UserAvatar::TrySetAvatar()
{
    auto const store = Services::Get<MediaStoreService>();
    if (!store || Texture() || _lastUrl.empty())
        co_return;
    auto const cached = co_await _load.Also(store->Images.GetCached(_lastUrl));
    if (cached)
        SetAvatar(cached);
}

void UserAvatar::TryRetry() { TaskUtils::Forget(TrySetAvatar()); }

void UserAvatarOverlappable::SetMaskColor(Color const& color)
{
    if (!_backgroundMask)
        return;
    _backgroundMask->SetBorderColor(color);
    _backgroundMask->GetNode()->SetActive(true);
}

MemberTable const& UserAvatar::Members()
{
    static auto const table = MemberTable::Of<UserAvatar>({
        Field<&UserAvatar::_avatar>(),
        Field<&UserAvatar::_name>().Optional(),
        Field<&UserAvatar::_initials>().Optional(),
        Field<&UserAvatar::_plate>().Optional(),
        Field<&UserAvatar::_nobody>(),
    });
    return table;
}

MemberTable const& UserAvatarOverlappable::Members()
{
    static auto const table = MemberTable::Of<UserAvatarOverlappable, UserAvatar>({
        Field<&UserAvatarOverlappable::_backgroundMask>().Optional(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<UserAvatar>("UserAvatar"),
    ComponentType::Add<UserAvatarOverlappable>("UserAvatarOverlappable"),
};

}
