/*
 * Turns the two user records of the API into game players, and a player back into a User. Each
 * conversion fills a new object field by field. For a User the pictures go through PictureOf and
 * FileOf, which translate between a media file's "is default" flag and a player's "has its own"
 * flag.
 */
#include "Lark/Api/Model/UserPlayers.h"

#include "Lark/Handicaps/Model/Handicap.h"

namespace Lark::Api {

namespace {

// 12.7 stays 12.7, and doesn't become 12.699999809.
double ToDouble(float hcp) { return Handicaps::Handicap(hcp, /*isPlayingHcp=*/true).ToDecimal(); }

struct Picture {
    std::string Url;
    bool IsOwn;
};

// A missing file gives an empty address and false, so a player has a picture of its own only when
// there is a file that isn't the default.
Picture PictureOf(std::optional<Media::MediaFile> const& file)
{
    return file ? Picture{file->Url, !file->IsDefault} : Picture{{}, false};
}

// The way back from PictureOf. An empty address makes a file all the same, with IsDefault true
// when the picture isn't the player's own.
Media::MediaFile FileOf(std::string const& url, bool isOwn)
{
    Media::MediaFile file;
    file.Url = url;
    file.IsDefault = !isOwn;
    return file;
}

}

Game::PlayerPtr MakePlayer(UserObject const& user)
{
    auto const player = std::make_shared<Game::Player>();
    player->UserId = user.UserId;
    player->FirstName = user.FirstName();
    player->LastName = user.LastName();
    player->Gender = user.Gender;
    player->IsTemporary = user.IsTemporary;
    player->Hcp = ToDouble(user.Hcp);
    player->HomeClubId = user.HomeClubId;
    player->CountryId = user.CountryId;
    player->SetStatsCollectionFlags(
        user.CollectStats, user.CollectPenaltyStats, user.CollectGreenMissStats, user.CollectPuttLengthStats);
    player->AvatarUrl = user.AvatarUrl;
    player->HasAvatar = user.HasAvatar;
    player->CoverImgUrl = user.CoverImgUrl;
    player->HasCoverImg = user.HasCoverImg;
    player->AddToGameAudiencePolicy = user.AddToGameAudiencePolicy;
    return player;
}

Game::PlayerPtr MakePlayer(User const& user)
{
    auto const player = std::make_shared<Game::Player>();
    player->UserId = user.Id;
    player->FirstName = user.FirstName;
    player->LastName = user.LastName;
    player->Gender = user.Gender;
    player->IsTemporary = user.IsTemporary;
    player->Hcp = ToDouble(user.Hcp);
    player->HomeClubId = user.HomeClub.Id;
    // The country is optional in a User, and 0 stands for none, as it does in a new UserObject.
    player->CountryId = user.Country ? user.Country->CountryId : 0;
    auto const avatar = PictureOf(user.Assets.Avatar);
    player->AvatarUrl = avatar.Url;
    player->HasAvatar = avatar.IsOwn;
    auto const cover = PictureOf(user.Assets.Cover);
    player->CoverImgUrl = cover.Url;
    player->HasCoverImg = cover.IsOwn;
    player->AddToGameAudiencePolicy = user.AddToGameAudiencePolicy;
    return player;
}

User ConvertToUser(Game::Player const& player)
{
    User user;
    user.Id = player.UserId;
    user.FirstName = player.FirstName;
    user.LastName = player.LastName;
    user.Gender = player.Gender;
    user.Hcp = float(player.Hcp);
    user.IsTemporary = player.IsTemporary;
    user.HomeClub.Id = player.HomeClubId;
    // The country is made even when the player's id is 0, so a user without one comes back with a
    // country of id 0 rather than with no country.
    user.Country.emplace().CountryId = player.CountryId;
    user.Assets.Avatar = FileOf(player.AvatarUrl, player.HasAvatar);
    user.Assets.Cover = FileOf(player.CoverImgUrl, player.HasCoverImg);
    return user;
}

}
