/*
 * Keeps the derived parts of a user in step with their sources and binds the user's records to
 * member tables. The setters for names and birthday also renew the full name and the age. Account
 * types and roles aren't stored but worked out from the privileges on each call. Reading a record
 * partly bypasses the setters, which is why the full name can also be filled in on demand.
 */
#include "Lark/Api/Model/UserObject.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Device/Clock.h"

namespace Lark::Api {

namespace {

// Whole years up to now in UTC, or -1 if the age can't be told.
int GetAge(std::optional<DateTime> const& birthday)
{
    // No date, a default date and years up to 1899 are all taken as unknown.
    if (!birthday || birthday->IsDefault() || birthday->Year() <= 1899)
        return -1;
    auto const now = Device::Clock::Get().UtcNow();
    int const years = now.Year() - birthday->Year();
    if (years < 0)
        return -1;
    // The year difference is one too high before this year's birthday. Born on 15 June 1990 and
    // asked on 1 March 2024: 34 years back is 1 March 1990, the birthday is later, so the age is
    // 33. A birthday still to come in the year of birth gives 0 - 1, which again is -1.
    return *birthday > now.AddYears(-years) ? years - 1 : years;
}

std::string Join(std::string const& firstName, std::string const& lastName)
{
    return std::string(Text::Trim(firstName + " " + lastName));
}

}

// Returns a reference to the cached text, so a later change of either name shows through it. Copy
// it to keep the old one.
std::string const& UserObject::FullName() const
{
    // Empty after a record with both names but no full name was read, since those members are
    // filled directly. A full name that was received is left as it is.
    if (_fullName.empty())
        _fullName = Join(_firstName, _lastName);
    return _fullName;
}

void UserObject::SetFirstName(std::string firstName)
{
    _firstName = std::move(firstName);
    // Replaces a received full name too, which would otherwise still show the old first name.
    _fullName = Join(_firstName, _lastName);
}

void UserObject::SetLastName(std::string lastName)
{
    _lastName = std::move(lastName);
    // Same as for the first name: the cache must never outlive the parts it was built from.
    _fullName = Join(_firstName, _lastName);
}

void UserObject::SetBirthday(std::optional<DateTime> birthday)
{
    _birthday = birthday;
    if (_birthday)
        _birthday = _birthday->Date().WithOffset({}); // The same day in every time zone.
    // Worked out at this moment, and from the value as given, not from the normalised one.
    // Clearing the birthday sets the age to -1.
    _age = GetAge(birthday);
}

// The order of the checks decides when several privileges are held: special business comes before
// business, and business before special. A user with both BUSINESS_USER and SPECIAL_USER is
// therefore Business, not SpecialBusiness. Without any of the three, the user is Ordinary.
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

UserType UserObject::GetUserType() const
{
    // Reduced to names so that the full and the short user record are judged by the same function.
    std::vector<std::string> names;
    for (auto const& privilege : Privileges)
        names.push_back(privilege.Name);
    // The qualifier is needed: inside the class, the member of the same name hides the free
    // function.
    return Api::GetUserType(names);
}

bool UserObject::IsBusinessUser() const
{
    auto const type = GetUserType();
    // Special users without a business privilege don't count.
    return type == UserType::Business || type == UserType::SpecialBusiness;
}
static bool Holds(UserObject const& user, std::string_view privilege)
{
    // Searches by the Name of each privilege; its dates and status play no part.
    return std::ranges::find(user.Privileges, privilege, &PrivilegeObject::Name) != user.Privileges.end();
}

bool UserObject::IsAmbassador() const { return Holds(*this, PrivilegeName::Ambassador); }
bool UserObject::IsDeveloper() const { return Holds(*this, PrivilegeName::Developer); }
bool UserObject::IsUserTournamentSupport() const { return Holds(*this, PrivilegeName::UserTournamentSupport); }
// Agrees with GetUserType, which tests for this privilege first.
bool UserObject::IsSpecialBusinessUser() const { return Holds(*this, PrivilegeName::SpecialBusinessUser); }

MemberTable const& UserObject::Members()
{
    // The names are bound to the private members, so that reading them doesn't run the setters and
    // overwrite a received full name; the properties with setters are marked as ignored. Birthday
    // does go through its setter, because the age has to follow it. Age has a getter only.
    static auto const table = MemberTable::Of<UserObject>({
        Field<&UserObject::UserId>(),
        // Other answers name the same number otherwise. The last one counts.
        Field<&UserObject::UserId>("id").WriteOnly(),
        Field<&UserObject::UserId>("profileId").WriteOnly(),
        Field<&UserObject::UserId>("playerId").WriteOnly(),
        Field<&UserObject::Account>(),
        Field<&UserObject::_firstName>("firstName"),
        Field<&UserObject::_lastName>("lastName"),
        Field<&UserObject::_fullName>("fullName"),
        Property<&UserObject::FirstName, &UserObject::SetFirstName>().Ignored(),
        Property<&UserObject::LastName, &UserObject::SetLastName>().Ignored(),
        Field<&UserObject::Email>(),
        Field<&UserObject::ContactEmail>(),
        Field<&UserObject::Gender>(),
        Field<&UserObject::HasAvatar>(),
        Field<&UserObject::AvatarUrl>(),
        Field<&UserObject::HasCoverImg>(),
        Field<&UserObject::CoverImgUrl>(),
        Field<&UserObject::Country>(),
        Field<&UserObject::CountryId>(),
        Field<&UserObject::CountryCode>(),
        Field<&UserObject::State>(),
        Field<&UserObject::StateId>(),
        Field<&UserObject::Status>(),
        Field<&UserObject::Privileges>(),
        Property<&UserObject::Birthday, &UserObject::SetBirthday>(),
        Property<&UserObject::Age>(),
        Field<&UserObject::IsFavorite>(),
        Field<&UserObject::IsFriend>(),
        Field<&UserObject::IsFollowed>(),
        Field<&UserObject::IsFollower>(),
        Field<&UserObject::HasRequestedMyFriendship>(),
        Field<&UserObject::HasFriendRequest>(),
        Field<&UserObject::Hcp>(),
        Field<&UserObject::HomeClub>(),
        Field<&UserObject::HomeClubId>(),
        Field<&UserObject::IsTemporary>(),
        Field<&UserObject::TermsExpired>(),
        Field<&UserObject::Round>(),
        Field<&UserObject::PlayingHandicap>(),
        Field<&UserObject::IsEmailVerified>(),
        Field<&UserObject::RegisterDate>(),
        Field<&UserObject::Description>(),
        Field<&UserObject::Subtitle>(),
        Field<&UserObject::Url>(),
        Field<&UserObject::Units>(),
        Field<&UserObject::Language>(),
        Field<&UserObject::LastKnownDeviceLanguage>(),
        Field<&UserObject::HideAds>(),
        Field<&UserObject::AddToGameAudiencePolicy>().AsText(),
        Field<&UserObject::CollectStats>(),
        Field<&UserObject::CollectPuttLengthStats>(),
        Field<&UserObject::CollectGreenMissStats>(),
        Field<&UserObject::CollectPenaltyStats>(),
        Field<&UserObject::EnterBasicStatsForOthers>(),
        Field<&UserObject::EnterAdvancedStatsForOthers>(),
        Field<&UserObject::ReceiveNewsletter>(),
        Field<&UserObject::ReceivePartnerOffers>(),
        Field<&UserObject::ReceiveMarketingPushNotifications>(),
        Field<&UserObject::OnboardingVersion>(),
        Field<&UserObject::ShoutOutSettings>(),
        Field<&UserObject::NotificationSettings>(),
        Field<&UserObject::DefaultGameConfig>(),
    });
    return table;
}

MemberTable const& ShoutOutSettings::Members()
{
    // One entry for each occasion, apart from the notification settings, which have their own
    // table.
    static auto const table = MemberTable::Of<ShoutOutSettings>({
        Field<&ShoutOutSettings::Course>(),
        Field<&ShoutOutSettings::Round>(),
        Field<&ShoutOutSettings::Hole>(),
        Field<&ShoutOutSettings::Season>(),
        Field<&ShoutOutSettings::Other>(),
    });
    return table;
}

MemberTable const& DefaultGameConfig::Members()
{
    // Holds the two configurations side by side; neither is derived from the other here.
    static auto const table = MemberTable::Of<DefaultGameConfig>({
        Field<&DefaultGameConfig::PrimaryConfig>(),
        Field<&DefaultGameConfig::SecondaryConfig>(),
    });
    return table;
}

MemberTable const& UserExtraProperties::Members()
{
    // The three friendship flags at the end also exist in UserObject. Nothing here keeps the two
    // in step, so they may differ if the records were fetched at different times.
    static auto const table = MemberTable::Of<UserExtraProperties>({
        Field<&UserExtraProperties::ProfileDescription>(),
        Field<&UserExtraProperties::ProfileSubtitle>(),
        Field<&UserExtraProperties::ProfileURL>(),
        Field<&UserExtraProperties::Phone>(),
        Field<&UserExtraProperties::LinkedCourses>(),
        Field<&UserExtraProperties::RoundCount>(),
        Field<&UserExtraProperties::FollowingCount>(),
        Field<&UserExtraProperties::FollowersCount>(),
        Field<&UserExtraProperties::FriendsCount>(),
        Field<&UserExtraProperties::PlayedCourseCount>(),
        Field<&UserExtraProperties::PlayedCountryCount>(),
        Field<&UserExtraProperties::HasRequestedMyFriendship>(),
        Field<&UserExtraProperties::HasFriendRequest>(),
        Field<&UserExtraProperties::IsFriend>(),
    });
    return table;
}

MemberTable const& UserEvent::Members()
{
    // Carries the ids of both tournament and round, next to what describes the event.
    static auto const table = MemberTable::Of<UserEvent>({
        Field<&UserEvent::TournamentId>(),
        Field<&UserEvent::RoundId>(),
        Field<&UserEvent::Name>(),
        Field<&UserEvent::Subtitle>(),
        Field<&UserEvent::PrimaryGame>(),
        Field<&UserEvent::PlayerCount>(),
        Field<&UserEvent::MaxPlayerCount>(),
        Field<&UserEvent::Date>(),
        Field<&UserEvent::EndDate>(),
        Field<&UserEvent::LogoURL>(),
        Field<&UserEvent::CoverURL>(),
    });
    return table;
}

}
