/*
 * Keeps the derived parts of a user record in step with their sources, sorts users into types by
 * privilege, and lists the named members of the user's records. The full name and the age are
 * stored, not worked out on each read: the setters for the names and the birthday renew them. The
 * member table writes the names straight to their fields, past the setters, so FullName fills in
 * what is still missing. The type isn't stored but found from the privileges each time.
 */
#include "Lark/Api/UserObject.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Device/Clock.h"
#include "Lark/Api/PrivilegesAPI.h"

namespace Lark::Api {

namespace {

// Whole years up to now in UTC, or -1 if the age can't be told. A missing or default birthday and
// any year up to 1899 count as unknown.
int GetAge(std::optional<DateTime> const& birthday)
{
    if (!birthday || birthday->IsDefault() || birthday->Year() <= 1899)
        return -1;
    auto const now = Device::Clock::Get().UtcNow();
    int const years = now.Year() - birthday->Year();
    // The year of birth lies ahead of the clock. A birthday later in the current year passes this
    // check with 0 years, but the last line then makes it -1 too.
    if (years < 0)
        return -1;
    // Takes off a year if this year's birthday is still to come. For 15 June 1990 and a clock at 1
    // March 2024, years is 34; going back 34 years gives 1 March 1990, which is before the
    // birthday, so the age is 33.
    return *birthday > now.AddYears(-years) ? years - 1 : years;
}

// The trim leaves no stray space when a name is missing, and gives an empty text when both are.
std::string Join(std::string const& firstName, std::string const& lastName)
{
    return std::string(Text::Trim(firstName + " " + lastName));
}

}

// Fills the text on first use, for a record whose names came through the member table. A fullName
// that came with the record is returned as it is, even if it differs from the two names. With both
// names empty the text stays empty and is tried again on the next call.
std::string const& UserObject::FullName() const
{
    if (_fullName.empty())
        _fullName = Join(_firstName, _lastName);
    return _fullName;
}

// The full name has to be rebuilt here: FullName only fills an empty text, so it would go on
// returning the old name. This also replaces a fullName that came with the record.
void UserObject::SetFirstName(std::string firstName)
{
    _firstName = std::move(firstName);
    _fullName = Join(_firstName, _lastName);
}

void UserObject::SetLastName(std::string lastName)
{
    _lastName = std::move(lastName);
    _fullName = Join(_firstName, _lastName);
}

// The age is that of the moment when the birthday is set. It isn't renewed here as time passes, so
// a record kept over a birthday shows the former age until it is set again.
void UserObject::SetBirthday(std::optional<DateTime> birthday)
{
    _birthday = birthday;
    _age = GetAge(birthday);
}

// The order of the checks decides for a user with several of these privileges: special business
// comes before business, and business before special. BusinessUser and SpecialUser together give
// Business. With none of the three the user is Ordinary.
UserType GetUserType(std::vector<std::string> const& privilegeNames)
{
    auto const has = [&privilegeNames](std::string_view name) {
        return std::find(privilegeNames.begin(), privilegeNames.end(), name) != privilegeNames.end();
    };
    if (has(PrivilegeName::SpecialBusinessUser))
        return UserType::SpecialBusiness;
    if (has(PrivilegeName::BusinessUser))
        return UserType::Business;
    return has(PrivilegeName::SpecialUser) ? UserType::Special : UserType::Ordinary;
}

// Copies the names out of the privilege records, so that the rule for the order stands in one
// place, the free function above.
UserType UserObject::GetUserType() const
{
    std::vector<std::string> names;
    for (auto const& privilege : Privileges)
        names.push_back(privilege.Name);
    // The Api:: is needed: inside the class the plain name finds this method, which takes no
    // arguments and hides the free function.
    return Api::GetUserType(names);
}

// SpecialBusinessUser is enough by itself, without BusinessUser beside it.
bool UserObject::IsBusinessUser() const
{
    auto const type = GetUserType();
    return type == UserType::Business || type == UserType::SpecialBusiness;
}
bool UserObject::IsAmbassador() const { return PrivilegesAPI::Has(Privileges, PrivilegeName::Ambassador); }
bool UserObject::IsDeveloper() const { return PrivilegesAPI::Has(Privileges, PrivilegeName::Developer); }
bool UserObject::IsUserTournamentSupport() const
{
    return PrivilegesAPI::Has(Privileges, PrivilegeName::UserTournamentSupport);
}
bool UserObject::IsSpecialBusinessUser() const
{
    return PrivilegesAPI::Has(Privileges, PrivilegeName::SpecialBusinessUser);
}

// Birthday goes through its setter, so that the age is worked out when a record is read. Age is
// listed without a setter for that reason. The names, by contrast, have entries for their fields,
// and the entries that would use the setters are ignored. Anything new that is derived from a
// listed field needs either a setter here or a way to catch up later, as FullName has.
MemberTable const& UserObject::Members()
{
    static auto const table = MemberTable::Of<UserObject>({
        Field<&UserObject::UserId>("UserId"),
        // Other answers name the same number otherwise. The last one counts.
        Field<&UserObject::UserId>("id").WriteOnly(),
        Field<&UserObject::UserId>("profileId").WriteOnly(),
        Field<&UserObject::UserId>("playerId").WriteOnly(),
        Field<&UserObject::Account>("Account"),
        Field<&UserObject::_firstName>("firstName"),
        Field<&UserObject::_lastName>("lastName"),
        Field<&UserObject::_fullName>("fullName"),
        Property<&UserObject::FirstName, &UserObject::SetFirstName>("FirstName").Ignored(),
        Property<&UserObject::LastName, &UserObject::SetLastName>("LastName").Ignored(),
        Field<&UserObject::Email>("Email"),
        Field<&UserObject::ContactEmail>("ContactEmail"),
        Field<&UserObject::Gender>("Gender"),
        Field<&UserObject::HasAvatar>("HasAvatar"),
        Field<&UserObject::AvatarUrl>("AvatarUrl"),
        Field<&UserObject::HasCoverImg>("HasCoverImg"),
        Field<&UserObject::CoverImgUrl>("CoverImgUrl"),
        Field<&UserObject::Country>("Country"),
        Field<&UserObject::CountryId>("CountryId"),
        Field<&UserObject::CountryCode>("CountryCode"),
        Field<&UserObject::State>("State"),
        Field<&UserObject::StateId>("StateId"),
        Field<&UserObject::Status>("Status"),
        Field<&UserObject::Privileges>("Privileges"),
        Property<&UserObject::Birthday, &UserObject::SetBirthday>("Birthday"),
        Property<&UserObject::Age>("Age"),
        Field<&UserObject::IsFavorite>("IsFavorite"),
        Field<&UserObject::IsFriend>("IsFriend"),
        Field<&UserObject::IsFollowed>("IsFollowed"),
        Field<&UserObject::IsFollower>("IsFollower"),
        Field<&UserObject::HasRequestedMyFriendship>("HasRequestedMyFriendship"),
        Field<&UserObject::HasFriendRequest>("HasFriendRequest"),
        Field<&UserObject::Hcp>("Hcp"),
        Field<&UserObject::HomeClub>("HomeClub"),
        Field<&UserObject::HomeClubId>("HomeClubId"),
        Field<&UserObject::IsTemporary>("IsTemporary"),
        Field<&UserObject::TermsExpired>("TermsExpired"),
        Field<&UserObject::Round>("Round"),
        Field<&UserObject::PlayingHandicap>("PlayingHandicap"),
        Field<&UserObject::IsEmailVerified>("IsEmailVerified"),
        Field<&UserObject::RegisterDate>("RegisterDate"),
        Field<&UserObject::Description>("Description"),
        Field<&UserObject::Subtitle>("Subtitle"),
        Field<&UserObject::Url>("Url"),
        Field<&UserObject::Units>("Units"),
        Field<&UserObject::Language>("Language"),
        Field<&UserObject::LastKnownDeviceLanguage>("LastKnownDeviceLanguage"),
        Field<&UserObject::HideAds>("HideAds"),
        Field<&UserObject::AddToGameAudiencePolicy>("AddToGameAudiencePolicy").AsText(),
        Field<&UserObject::CollectStats>("CollectStats"),
        Field<&UserObject::CollectPuttLengthStats>("CollectPuttLengthStats"),
        Field<&UserObject::CollectGreenMissStats>("CollectGreenMissStats"),
        Field<&UserObject::CollectPenaltyStats>("CollectPenaltyStats"),
        Field<&UserObject::EnterBasicStatsForOthers>("EnterBasicStatsForOthers"),
        Field<&UserObject::EnterAdvancedStatsForOthers>("EnterAdvancedStatsForOthers"),
        Field<&UserObject::ReceiveNewsletter>("ReceiveNewsletter"),
        Field<&UserObject::ReceivePartnerOffers>("ReceivePartnerOffers"),
        Field<&UserObject::ReceiveMarketingPushNotifications>("ReceiveMarketingPushNotifications"),
        Field<&UserObject::OnboardingVersion>("OnboardingVersion"),
        Field<&UserObject::ShoutOutSettings>("ShoutOutSettings"),
        Field<&UserObject::NotificationSettings>("NotificationSettings"),
        Field<&UserObject::DefaultGameConfig>("DefaultGameConfig"),
    });
    return table;
}

// A nested record of its own: UserObject lists it as a single member, and the entries for its
// parts belong here.
MemberTable const& ShoutOutSettings::Members()
{
    static auto const table = MemberTable::Of<ShoutOutSettings>({
        Field<&ShoutOutSettings::Course>("Course"),
        Field<&ShoutOutSettings::Round>("Round"),
        Field<&ShoutOutSettings::Hole>("Hole"),
        Field<&ShoutOutSettings::Season>("Season"),
        Field<&ShoutOutSettings::Other>("Other"),
    });
    return table;
}

// The user's table holds this record as one member as well, so the two configurations are named
// here and not there.
MemberTable const& DefaultGameConfig::Members()
{
    static auto const table = MemberTable::Of<DefaultGameConfig>({
        Field<&DefaultGameConfig::PrimaryConfig>("PrimaryConfig"),
        Field<&DefaultGameConfig::SecondaryConfig>("SecondaryConfig"),
    });
    return table;
}

// FriendsCount, FollowersCount and FollowingCount are the ones that UserAPI adjusts on the device.
// IsFriend and the two request flags are in the table of UserObject too. The two records have
// separate fields, so setting one leaves the other as it was.
MemberTable const& UserExtraProperties::Members()
{
    static auto const table = MemberTable::Of<UserExtraProperties>({
        Field<&UserExtraProperties::ProfileDescription>("ProfileDescription"),
        Field<&UserExtraProperties::ProfileSubtitle>("ProfileSubtitle"),
        Field<&UserExtraProperties::ProfileURL>("ProfileURL"),
        Field<&UserExtraProperties::Phone>("Phone"),
        Field<&UserExtraProperties::LinkedCourses>("LinkedCourses"),
        Field<&UserExtraProperties::RoundCount>("RoundCount"),
        Field<&UserExtraProperties::FollowingCount>("FollowingCount"),
        Field<&UserExtraProperties::FollowersCount>("FollowersCount"),
        Field<&UserExtraProperties::FriendsCount>("FriendsCount"),
        Field<&UserExtraProperties::PlayedCourseCount>("PlayedCourseCount"),
        Field<&UserExtraProperties::PlayedCountryCount>("PlayedCountryCount"),
        Field<&UserExtraProperties::HasRequestedMyFriendship>("HasRequestedMyFriendship"),
        Field<&UserExtraProperties::HasFriendRequest>("HasFriendRequest"),
        Field<&UserExtraProperties::IsFriend>("IsFriend"),
    });
    return table;
}

// Describes one entry of the pages that UserAPI::GetEventsByID returns.
MemberTable const& UserEvent::Members()
{
    static auto const table = MemberTable::Of<UserEvent>({
        Field<&UserEvent::TournamentId>("TournamentId"),
        Field<&UserEvent::RoundId>("RoundId"),
        Field<&UserEvent::Name>("Name"),
        Field<&UserEvent::Subtitle>("Subtitle"),
        Field<&UserEvent::PrimaryGame>("PrimaryGame"),
        Field<&UserEvent::PlayerCount>("PlayerCount"),
        Field<&UserEvent::MaxPlayerCount>("MaxPlayerCount"),
        Field<&UserEvent::Date>("Date"),
        Field<&UserEvent::EndDate>("EndDate"),
        Field<&UserEvent::LogoURL>("LogoURL"),
        Field<&UserEvent::CoverURL>("CoverURL"),
    });
    return table;
}

}
