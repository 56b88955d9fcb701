/*
 * Converts between the two user records, User with its nested parts and the flat UserObject. Both
 * directions build a new record and leave the source as it was. Club, country and pictures need
 * regrouping, and privileges change their form.
 */
#include "Lark/Api/UserExtensions.h"

#include "Lark/Api/UserObjectExtensions.h"

namespace Lark::Api::UserExtensions {

// An id of -1 stands for no home club, whatever name the record has.
std::string GetHomeClubName(User const& user) { return user.HomeClub.Id == -1 ? "" : user.HomeClub.Name; }

UserObjectPtr ConvertToUserObject(User const& user)
{
    auto converted = std::make_shared<UserObject>();
    converted->UserId = user.Id;
    // The names go through setters because these also rebuild the full name.
    converted->SetFirstName(user.FirstName);
    converted->SetLastName(user.LastName);
    converted->Gender = user.Gender;
    converted->Hcp = user.Hcp;
    converted->IsTemporary = user.IsTemporary;
    converted->HomeClub = user.HomeClub.Name;
    converted->HomeClubId = user.HomeClub.Id;
    // Without a country the three fields keep the values of a new UserObject.
    if (user.Country) {
        converted->Country = user.Country->CountryName;
        converted->CountryId = user.Country->CountryId;
        converted->CountryCode = user.Country->CountryCode;
    }
    converted->Status = user.Status;
    // User has only the names of the privileges, while UserObject has a record for each, so a
    // helper has to fit them in.
    UserObjectExtensions::TryInjectPrivileges(*converted, user.Privileges);
    if (user.Assets.Avatar)
        UserObjectExtensions::TryInjectAsset(*converted, AssetType::Avatar, *user.Assets.Avatar);
    if (user.Assets.Cover)
        UserObjectExtensions::TryInjectAsset(*converted, AssetType::Cover, *user.Assets.Cover);
    return converted;
}

User ConvertToUser(UserObject const& userObject)
{
    User user;
    user.Id = userObject.UserId;
    user.FirstName = userObject.FirstName();
    user.LastName = userObject.LastName();
    user.Gender = userObject.Gender;
    // Only the name of a privilege is carried over; whatever else its record holds is lost.
    for (auto const& privilege : userObject.Privileges)
        user.Privileges.push_back(privilege.Name);
    user.Hcp = userObject.Hcp;
    user.IsTemporary = userObject.IsTemporary;
    user.HomeClub = {userObject.HomeClubId, userObject.HomeClub};
    // Set even if the source has no country, so a user converted there and back has a country with
    // empty values where there was none.
    user.Country = Courses::CountryObject{
        .CountryCode = userObject.CountryCode, .CountryId = userObject.CountryId, .CountryName = userObject.Country};
    // IsDefault is the reverse of HasAvatar: a user without a picture of their own still has a
    // Url, marked as the default one.
    user.Assets.Avatar = Media::MediaFile{.Url = userObject.AvatarUrl, .IsDefault = !userObject.HasAvatar};
    user.Assets.Cover = Media::MediaFile{.Url = userObject.CoverImgUrl, .IsDefault = !userObject.HasCoverImg};
    return user;
}

}
