#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Api/Model/NotificationSettings.h"
#include "Lark/Api/Model/PrivilegeObject.h"
#include "Lark/Api/Model/RoundActivity.h"
#include "Lark/Api/Model/UserConfig.h"
#include "Lark/Game/Model/AddToGameAudiencePolicy.h"
#include "Lark/Game/Model/Formats/GameFormatConfig.h"

namespace Lark::Api {

// What friends hear of. The server has news of rounds and holes only.
struct ShoutOutSettings {
    bool Course = false;
    bool Round = false;
    bool Hole = false;
    bool Season = false;
    bool Other = false;

    static MemberTable const& Members();
};

// The game formats that a user's new rounds begin with.
struct DefaultGameConfig {
    std::optional<Game::GameFormatConfig> PrimaryConfig;
    std::optional<Game::GameFormatConfig> SecondaryConfig;

    bool IsValid() const
    {
        return PrimaryConfig && PrimaryConfig->Id != 0 && SecondaryConfig && SecondaryConfig->Id != 0;
    }

    static MemberTable const& Members();
};

// Everything that the core API knows of a user. The services share one object, so a change to it is seen by all.
class UserObject {
public:
    int64_t UserId = 0;
    std::string Account; // The login name: the e-mail address that was confirmed last.
    std::string Email;
    std::string ContactEmail;
    Lark::Gender Gender = Lark::Gender::unknown;
    bool HasAvatar = false; // An uploaded picture rather than the server's own.
    std::string AvatarUrl;
    bool HasCoverImg = false;
    std::string CoverImgUrl;
    std::string Country;
    int64_t CountryId = 0;
    std::string CountryCode;
    std::string State;
    int64_t StateId = 0;
    std::string Status; // UserStatus, or anything else for an active user.
    std::vector<PrivilegeObject> Privileges;
    bool IsFavorite = false;
    bool IsFriend = false;
    bool IsFollowed = false;               // By the signed-in user.
    bool IsFollower = false;               // Of the signed-in user.
    bool HasRequestedMyFriendship = false; // This user has asked the signed-in one.
    bool HasFriendRequest = false;         // The signed-in user has asked this one.
    float Hcp = 0; // -18 is a handicap of 18, 2 one of plus 2.
    std::string HomeClub;
    int64_t HomeClubId = 0; // -1 for none.
    bool IsTemporary = false; // No account of its own: never a friend.
    bool TermsExpired = false;
    std::optional<RoundActivity> Round; // In progress.
    std::optional<int> PlayingHandicap;
    bool IsEmailVerified = false;
    DateTime RegisterDate;
    std::string Description;
    std::string Subtitle;
    std::string Url;
    std::string Units; // "us" for yards and miles, anything else for metres.
    std::string Language;
    std::string LastKnownDeviceLanguage;
    bool HideAds = false;
    Game::AddToGameAudiencePolicy AddToGameAudiencePolicy = Game::AddToGameAudiencePolicy::everyone;
    bool CollectStats = false;
    bool CollectPuttLengthStats = false;
    bool CollectGreenMissStats = false;
    bool CollectPenaltyStats = false;
    bool EnterBasicStatsForOthers = false;
    bool EnterAdvancedStatsForOthers = false;
    bool ReceiveNewsletter = false;
    bool ReceivePartnerOffers = false;
    bool ReceiveMarketingPushNotifications = false;
    int OnboardingVersion = 0;
    Api::ShoutOutSettings ShoutOutSettings;
    Api::NotificationSettings NotificationSettings;
    Api::DefaultGameConfig DefaultGameConfig;

    std::string const& FirstName() const { return _firstName; }
    std::string const& LastName() const { return _lastName; }
    // The server's own text, until one of the names is set here.
    std::string const& FullName() const;
    void SetFirstName(std::string firstName);
    void SetLastName(std::string lastName);

    std::optional<DateTime> const& Birthday() const { return _birthday; }
    void SetBirthday(std::optional<DateTime> birthday);
    int Age() const { return _age; } // On the day when the birthday was set. -1 when unknown.

    bool IsDeleted() const { return Status == UserStatus::Inactive; }
    bool IsBlocked() const { return Status == UserStatus::Blocked; }
    UserType GetUserType() const;
    bool IsBusinessUser() const;
    bool IsAmbassador() const;
    bool IsDeveloper() const;
    bool IsUserTournamentSupport() const;
    bool IsSpecialBusinessUser() const;

    static MemberTable const& Members();

private:
    std::string _firstName;
    std::string _lastName;
    mutable std::string _fullName; // Made at first use.
    std::optional<DateTime> _birthday;
    int _age = -1;
};

using UserObjectPtr = std::shared_ptr<UserObject>;

// The type that a list of privilege names makes of a user.
UserType GetUserType(std::vector<std::string> const& privilegeNames);

// What profiles show besides. Nothing known is all empty.
struct UserExtraProperties {
    std::string ProfileDescription;
    std::string ProfileSubtitle;
    std::string ProfileURL;
    std::string Phone;
    std::vector<int64_t> LinkedCourses;
    int RoundCount = 0;
    int FollowingCount = 0;
    int FollowersCount = 0;
    int FriendsCount = 0;
    int PlayedCourseCount = 0;
    int PlayedCountryCount = 0;
    bool HasRequestedMyFriendship = false;
    bool HasFriendRequest = false;
    bool IsFriend = false;

    static MemberTable const& Members();
};

// A tournament or round in a user's list of events.
struct UserEvent {
    int TournamentId = 0;
    int64_t RoundId = 0;
    std::string Name;
    std::string Subtitle;
    int PrimaryGame = 0;
    int PlayerCount = 0;
    int MaxPlayerCount = 0;
    DateTime Date;
    DateTime EndDate;
    std::string LogoURL;
    std::string CoverURL;

    static MemberTable const& Members();
};

}
