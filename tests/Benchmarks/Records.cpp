// How fast records are read from JSON, as a ratio to building a tree from the same text.
#include <cstdio>

#include <boost/json.hpp>

#include "Benchmarks/Benchmarks.h"
#include "Core/DateTime.h"
#include "Core/EnumNames.h"
#include "Core/Json.h"
#include "Core/MemberTable.h"

using namespace Lark;

namespace {

enum class Gender { unknown, male, female };

// The value of the argument doesn't matter: its type alone picks this overload. The table is built
// at the first call and then shared.
EnumNames const& NamesOf(Gender)
{
    static EnumNames const names{{"unknown", Gender::unknown}, {"male", Gender::male}, {"female", Gender::female}};
    return names;
}

// A record within a record, so that reading has to go down a level. Its table spells out the JSON
// names, while that of Golfer gives none.
struct Privilege {
    std::string Name;
    std::optional<DateTime> ValidTo;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Privilege>({
            Field<&Privilege::Name>("name"),
            Field<&Privilege::ValidTo>("validTo"),
        });
        return table;
    }
};

// Sixty members, mixed as in the record of a user.
struct Golfer {
    // MakeGolfers leaves many members at these defaults, among them StateId, HomeClubId and Age.
    int64_t UserId = 0, CountryId = 0, StateId = 0, HomeClubId = -1;
    std::string Account, FirstName, LastName, FullName, Email, ContactEmail, AvatarUrl, CoverImgUrl, Country,
        CountryCode;
    std::string State, Status, HomeClub, Description, Subtitle, Url, Units, Language, DeviceLanguage;
    bool HasAvatar = false, HasCoverImg = false, IsFavorite = false, IsFriend = false, IsFollowed = false,
         IsFollower = false;
    bool HasRequested = false, HasRequest = false, IsTemporary = false, TermsExpired = false, IsEmailVerified = false;
    bool HideAds = false, CollectStats = false, CollectPutts = false, CollectMisses = false, CollectPenalties = false;
    bool BasicForOthers = false, AdvancedForOthers = false, Newsletter = false, Offers = false, Marketing = false;
    int Onboarding = 0, Age = -1, Likes = 0, Comments = 0, Rounds = 0, Friends = 0, Courses = 0, Countries = 0;
    std::optional<int> PlayingHandicap;
    float Hcp = 0;
    Gender Sex = Gender::unknown;
    std::optional<DateTime> Birthday;
    DateTime RegisterDate;
    std::vector<Privilege> Privileges;
    std::vector<int64_t> LinkedCourses;

    static MemberTable const& Members()
    {
        // Built once, at the first call. A new member has to be added here as well as above, or
        // the table won't know it. The order is free: Sex stands eighth here but close to the end
        // of the declarations.
        static auto const table = MemberTable::Of<Golfer>({Field<&Golfer::UserId>(), Field<&Golfer::Account>(),
            Field<&Golfer::FirstName>(), Field<&Golfer::LastName>(), Field<&Golfer::FullName>(),
            Field<&Golfer::Email>(), Field<&Golfer::ContactEmail>(), Field<&Golfer::Sex>(), Field<&Golfer::HasAvatar>(),
            Field<&Golfer::AvatarUrl>(), Field<&Golfer::HasCoverImg>(), Field<&Golfer::CoverImgUrl>(),
            Field<&Golfer::Country>(), Field<&Golfer::CountryId>(), Field<&Golfer::CountryCode>(),
            Field<&Golfer::State>(), Field<&Golfer::StateId>(), Field<&Golfer::Status>(), Field<&Golfer::Privileges>(),
            Field<&Golfer::Birthday>(), Field<&Golfer::IsFavorite>(), Field<&Golfer::IsFriend>(),
            Field<&Golfer::IsFollowed>(), Field<&Golfer::IsFollower>(), Field<&Golfer::HasRequested>(),
            Field<&Golfer::HasRequest>(), Field<&Golfer::Hcp>(), Field<&Golfer::HomeClub>(),
            Field<&Golfer::HomeClubId>(), Field<&Golfer::IsTemporary>(), Field<&Golfer::TermsExpired>(),
            Field<&Golfer::PlayingHandicap>(), Field<&Golfer::IsEmailVerified>(), Field<&Golfer::RegisterDate>(),
            Field<&Golfer::Description>(), Field<&Golfer::Subtitle>(), Field<&Golfer::Url>(), Field<&Golfer::Units>(),
            Field<&Golfer::Language>(), Field<&Golfer::DeviceLanguage>(), Field<&Golfer::HideAds>(),
            Field<&Golfer::CollectStats>(), Field<&Golfer::CollectPutts>(), Field<&Golfer::CollectMisses>(),
            Field<&Golfer::CollectPenalties>(), Field<&Golfer::BasicForOthers>(), Field<&Golfer::AdvancedForOthers>(),
            Field<&Golfer::Newsletter>(), Field<&Golfer::Offers>(), Field<&Golfer::Marketing>(),
            Field<&Golfer::Onboarding>(), Field<&Golfer::Age>(), Field<&Golfer::Likes>(), Field<&Golfer::Comments>(),
            Field<&Golfer::Rounds>(), Field<&Golfer::Friends>(), Field<&Golfer::Courses>(), Field<&Golfer::Countries>(),
            Field<&Golfer::LinkedCourses>()});
        return table;
    }
};

// The same count gives the same golfers, so the text is the same in every run of the program. The
// count mustn't be negative, as it becomes an unsigned size.
std::vector<Golfer> MakeGolfers(int count)
{
    std::vector<Golfer> golfers(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i) {
        auto& golfer = golfers[size_t(i)];
        auto const number = std::to_string(i);
        golfer.UserId = 1'000'000 + i;
        golfer.CountryId = 59 + i % 30;
        golfer.Account = "golfer" + number + "@example.com";
        // Every third golfer, from the first on, has a name outside ASCII, and so do all the last
        // names. The full name below is put together from both, so it has to come after them.
        golfer.FirstName = i % 3 ? "Astrid" : "Åke";
        golfer.LastName = "Lindström-" + number;
        golfer.FullName = golfer.FirstName + " " + golfer.LastName;
        golfer.Email = golfer.ContactEmail = golfer.Account;
        golfer.AvatarUrl = "https://static.example.com/avatars/" + number + "/large.jpg?v=3";
        golfer.CoverImgUrl = "https://static.example.com/covers/default_cover_1.jpg";
        golfer.Country = "Sweden";
        golfer.CountryCode = "SE";
        golfer.HomeClub = "Old Harbour Golf Club";
        // The quotes have to be escaped in JSON, so a reader can't just copy this text as it
        // stands.
        golfer.Description = "Plays early in the morning and rarely finds the \"fairway\".";
        golfer.Units = "metric";
        golfer.Language = golfer.DeviceLanguage = "sv";
        // Odd golfers get true, even ones false.
        golfer.HasAvatar = golfer.IsFriend = golfer.CollectStats = i % 2;
        // From 0 to 53.9 in tenths: golfer 1234 gets 154 / 10 = 15.4.
        golfer.Hcp = float(i % 540) / 10;
        // The remainders 0, 1 and 2 are just the values of the enum.
        golfer.Sex = Gender(i % 3);
        // Days stop at 28, so the date exists in every month. Golfer 59 is born on 4 December
        // 1959.
        golfer.Birthday = DateTime(1950 + i % 50, 1 + i % 12, 1 + i % 28);
        golfer.RegisterDate = DateTime(2019, 3, 4, 5, 6, i % 60);
        golfer.Rounds = i % 400;
        // One golfer in five has a privilege, 400 of the 2000; the list of the others stays empty.
        // It takes its date from RegisterDate, which therefore has to be set before.
        if (i % 5 == 0)
            golfer.Privileges = {{"AMBASSADOR", golfer.RegisterDate}};
        golfer.LinkedCourses = {12, 345, 6789};
    }
    return golfers;
}

}

bool Benchmarks::MeasureRecords()
{
    // Records may take at most four fifths of the time of a tree: 8 ms if the tree takes 10.
    constexpr double Goal = 0.8;
    // Written once, outside the timing, from the same tables that the records are read with. So
    // only reading is compared.
    auto const text = Json::Write(MakeGolfers(2000));
    // Both sides throw their result away within the timed call, so freeing the tree or the records
    // counts as well.
    auto const [tree, records] = Compare(
        15, [&] { static_cast<void>(boost::json::parse(text)); },
        [&] {
            // Value needs a successful read, and the size shows that no golfer was lost. Otherwise
            // a reader that gives up early would win.
            if (Json::Read<std::vector<Golfer>>(text).Value().size() != 2000)
                std::abort();
        });
    std::printf(
        "2000 golfers, %.1f MB of JSON: a tree takes %.1f ms, records %.1f ms, ratio %.2f (goal: at most %.1f)\n",
        double(text.size()) / 1e6, tree * 1e3, records * 1e3, records / tree, Goal);
    return records <= Goal * tree;
}
