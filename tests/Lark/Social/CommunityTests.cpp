/*
 * Runs the community and suggestion services against scripted answers of a test server, and at the
 * end against the local server of the app. The first fixture signs in golfer 7, registers the
 * services and scripts a community of four relations; the second adds a remote configuration and
 * suggestions on top. CommunityAPI is called without an instance and keeps what it knows between
 * calls, so whoever uses it here resets it before and after. A change is recorded in the community
 * only once that has been loaded, which is why the tests load it first.
 */
#include "Lark/Social/Services/CommunityAPI.h"

#include <doctest/doctest.h>

#include "Core/Hub.h"
#include "Core/IdExtensions.h"
#include "Device/Clock.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Api/AnswerBook.h"
#include "Lark/Api/LocalApp.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Services/SuggestionAPI.h"

using namespace Lark;
using namespace Lark::Social;
using Api::UserObject;
using Api::UserObjectPtr;

namespace {

// Remembers the events as "Name key=value ...".
struct Recorder final : Analytics::IAnalyticsService {
    void Initialize() override {}
    void SetUser(UserObject const&) override {}
    void OnLoggedIn(int64_t) override {}
    void OnLoggedOut() override {}
    void SendPushToken(std::string const&, std::string const&, bool) override {}
    void SetUserProp(std::string const&, std::string const&) override {}
    void RegisterSuperProp(std::string const&, std::string const&) override {}
    // Keeps the latest event alone. The keys are appended in the order of this list, whatever the
    // order in the map, so the expected strings are stable; other properties are left out and
    // can't upset a comparison.
    void LogEvent(std::string const& category, Properties const& properties) override
    {
        Last = category;
        for (char const* key : {"viaQR", "source", "friend_request_sent_to", "followed_user"}) {
            if (auto const found = properties.find(key); found != properties.end())
                Last += " " + found->first + "=" + found->second;
        }
    }

    // Empty until the first event, which lets a test check that nothing was logged at all.
    std::string Last;
};

// Golfer 7 is signed in.
struct CommunityFixture : Testing::AnswerBook, Testing::SessionFixture {
    // AnswerBook stands first among the bases, so it is built before ReadOut() is handed to
    // SessionFixture.
    CommunityFixture() : SessionFixture(ReadOut())
    {
        // What an earlier test left in the static state would otherwise be taken for the community
        // of this session.
        CommunityAPI::ResetAll();
        SignIn();
        Shell::Router::Init({}, nullptr, {.FileName = {}});
        auto& services = Services::Initialize();
        RegisterSession();
        Users = std::make_shared<Api::UserAPI>(*Session, MakeStore(Storage::AppDB::Users));
        services.Register(Users);
        // Before the two colons the name Analytics is looked up as a namespace, although the
        // member of the same name hides it elsewhere. The braces at the end hold the member, the
        // recorder.
        services.Register(std::make_shared<Analytics::AnalyticsService>(
            *Session, std::vector<std::shared_ptr<Analytics::IAnalyticsService>>{Analytics}));
        // Each id stands for one relation: 8 is a friend and a favourite, 9 has asked golfer 7, 10
        // has been asked, 11 is followed. Golfer 12 is left out on purpose and serves as the
        // stranger.
        Answer("GET user/7/community",
            R"([{"UserId":8,"IsFriend":true,"IsFavorite":true},{"UserId":9,"HasRequestedMyFriendship":true},
                {"UserId":10,"HasFriendRequest":true},{"UserId":11,"IsFollowed":true}])");
    }
    ~CommunityFixture()
    {
        // The fixture's own reference goes first, so it doesn't keep the UserAPI alive past the
        // disposal of the services. The session it was built with belongs to a base and outlives
        // this body.
        Users.reset();
        Services::Dispose();
        Shell::Router::ResetAll();
        CommunityAPI::ResetAll();
    }

    // Without a privilege the list stays empty, rather than getting an entry with an empty name.
    static UserObjectPtr MakeUser(int64_t id, std::string_view privilege = {})
    {
        auto user = std::make_shared<UserObject>();
        user->UserId = id;
        if (!privilege.empty())
            user->Privileges.push_back({.Name = std::string(privilege)});
        return user;
    }
    // Acts as golfer 7 and returns the error, which is null on success. Hence the tests write
    // !Change(...) for a change that went through.
    ErrorPtr Change(RelationshipAction action, UserObjectPtr const& target, bool silent = false)
    {
        return Run(CommunityAPI::ChangeRelationship(action, 7, target, false, silent, "Test")).Error();
    }

    std::shared_ptr<Recorder> Analytics = std::make_shared<Recorder>();
    std::shared_ptr<Api::UserAPI> Users;
};

}

TEST_CASE_FIXTURE(CommunityFixture, "The signed-in user's community answers questions once it is known")
{
    std::vector<int64_t> told;
    auto const listener =
        CommunityAPI::OnUserCommunityChanged().Add([&](int64_t userId, auto const&) { told.push_back(userId); });
    // Before the community is loaded nobody counts as a friend, so 8 still passes as friendable.
    // The table below expects the opposite for the same id.
    CHECK_FALSE(CommunityAPI::IsFriend(8));
    CHECK(CommunityAPI::IsFriendable(MakeUser(8).get()));
    CHECK(Run(CommunityAPI::UserCommunityByID(0)).Error() == Error::InvalidParameters());

    // Loading tells the listeners once, with the id of the user whose community it is. The refused
    // id 0 above has told them nothing.
    REQUIRE(Run(CommunityAPI::UserCommunityByID(7)).Value());
    CHECK(told == std::vector<int64_t>{7});
    CHECK(CommunityAPI::IsFriend(8));
    CHECK(CommunityAPI::IsFavorite(8));
    CHECK(CommunityAPI::HasRequestedFriendship(9));
    CHECK(CommunityAPI::HasFriendRequest(10));
    CHECK(CommunityAPI::IsFollowed(11));
    CHECK_FALSE(CommunityAPI::IsFriend(12));
    // Only 9 has HasRequestedMyFriendship; the request to 10 goes the other way and isn't counted.
    CHECK(CommunityAPI::SessionUserCommunity()->CountReceivedRequests() == 1);

    // One golfer and the two answers expected for him. No row expects both: a plain golfer can be
    // asked to be a friend, a business user can be followed.
    struct Case {
        int64_t Id;
        std::string_view Privilege;
        bool IsFriendable;
        bool IsFollowable;
    };
    // Golfer 9 has asked already and can still be asked, while 10 can't be asked twice. Golfer 12
    // appears twice, to show that the privilege alone turns friendable into followable.
    for (auto const& [id, privilege, isFriendable, isFollowable] : {
             Case{7, {}, false, false}, // Oneself.
             Case{8, {}, false, false}, // A friend.
             Case{9, {}, true, false},
             Case{10, {}, false, false}, // Asked already.
             Case{12, {}, true, false},
             Case{-3, {}, false, false}, // Made on this device.
             Case{11, Api::PrivilegeName::BusinessUser, false, false}, // Followed already.
             Case{12, Api::PrivilegeName::BusinessUser, false, true},
         }) {
        CAPTURE(id);
        auto const user = MakeUser(id, privilege);
        CHECK(CommunityAPI::IsFriendable(user.get()) == isFriendable);
        CHECK(CommunityAPI::IsFollowable(user.get()) == isFollowable);
    }

    // A second read returns the very same object and sends no request, so the community is served
    // from memory.
    auto const requests = Server.Requests().size();
    CHECK(Run(CommunityAPI::UserCommunityByID(7)).Value() == CommunityAPI::SessionUserCommunity());
    CHECK(Server.Requests().size() == requests);
    Refuse("GET user/7/community");
    // The second argument forces a fetch, which meets the refusal. The error is reported, but the
    // community from before stays and still knows 8 as a friend.
    CHECK(Run(CommunityAPI::UserCommunityByID(7, true)).HasError());
    CHECK(CommunityAPI::IsFriend(8));
    CommunityAPI::Clear();
    CHECK_FALSE(CommunityAPI::IsFriend(8));
    // Clearing the community leaves the session in place, so the session has to be cleared
    // separately before the error for a missing one can appear.
    Session->Clear();
    CHECK(Run(CommunityAPI::UserCommunityByID(7)).Error() == Error::InvalidSession());
}

TEST_CASE_FIXTURE(CommunityFixture, "A change of a relationship reaches the community, the counters and who listens")
{
    // Kept in a variable because the check with FindById below compares pointers: the community
    // has to take in this very object.
    auto const stranger = MakeUser(12);
    // Oneself and a null target are turned down before anything is sent, as the empty list of
    // requests shows.
    CHECK(Change(RelationshipAction::Request, MakeUser(7)) == Error::InvalidParameters());
    CHECK(Change(RelationshipAction::Request, nullptr) == Error::InvalidParameters());
    CHECK(Server.Requests().empty());
    // The server agrees here, yet there is no loaded community to change. The call succeeds
    // without an error and without an event.
    Answer("POST user/7/relationship/12/favorite", R"({"IsFavorite":true})");
    CHECK(!Change(RelationshipAction::Favorite, stranger)); // Nothing is known yet that could change.
    CHECK(Analytics->Last.empty());

    REQUIRE(Run(CommunityAPI::UserCommunityByID(7)).Value());
    std::vector<int64_t> told;
    auto const listener =
        CommunityAPI::OnUserCommunityChanged().Add([&](int64_t userId, auto const&) { told.push_back(userId); });
    std::vector<RelationshipAction> published;
    // Declared after the vector that its handler writes to, and so destroyed before it.
    struct : Trackable {
    } const subscriber;
    Hub::Subscribe<RelationshipChangedMessage>(
        subscriber, [&](auto const& message) { published.push_back(message.Action); });

    // No answer has been scripted for this request yet. A refused change must leave the community
    // as it was and reach no listener.
    CHECK(Change(RelationshipAction::Request, stranger)); // The server refuses.
    CHECK_FALSE(CommunityAPI::HasFriendRequest(12));
    CHECK(told.empty());

    Answer("POST user/7/relationship/12/request", R"({"HasFriendRequest":true})");
    CHECK(!Change(RelationshipAction::Request, stranger));
    CHECK(UIdExtensions::FindById(*CommunityAPI::SessionUserCommunity(), 12) == stranger);
    CHECK(CommunityAPI::HasFriendRequest(12));
    CHECK(Analytics->Last == "SendFriendRequest viaQR=False source=Test friend_request_sent_to=12");
    CHECK(told == std::vector<int64_t>{7});

    Answer("POST user/7/relationship/9/accept", R"({"IsFriend":true})");
    // Silent holds back the community listeners, not the rest: the event is still logged and the
    // message still published, as the checks below show.
    CHECK(!Change(RelationshipAction::Accept, MakeUser(9), true));
    CHECK(CommunityAPI::IsFriend(9));
    CHECK_FALSE(CommunityAPI::HasRequestedFriendship(9));
    // Both sides gain a friend, golfer 7 as well as 9. The NoFetch call reads what the change
    // itself has written, without asking the server.
    CHECK(Users->GetExtrasByIDNoFetch(7).Value().FriendsCount == 1);
    CHECK(Users->GetExtrasByIDNoFetch(9).Value().FriendsCount == 1);
    CHECK(Analytics->Last == "AcceptFriendRequest viaQR=False source=Test");
    CHECK(told.size() == 1); // Silent.

    // The answer carries no flags, which is enough to end the relation. The count of followed
    // golfers was 0 already and stays there instead of becoming -1.
    Answer("POST user/7/relationship/11/unfollow", "{}");
    CHECK(!Change(RelationshipAction::Unfollow, MakeUser(11)));
    CHECK_FALSE(CommunityAPI::IsFollowed(11));
    CHECK(Users->GetExtrasByIDNoFetch(7).Value().FollowingCount == 0); // Never below.
    // Holds the three accepted changes in their order. The refused request is missing, and the
    // favourite came before the subscription.
    CHECK(published
        == std::vector{RelationshipAction::Request, RelationshipAction::Accept, RelationshipAction::Unfollow});

    // The change is under way when the community is cleared. Its task still ends without an error,
    // but it publishes nothing, so the count stays at 3, and it doesn't bring a community back.
    auto const late = CommunityAPI::ChangeRelationship(RelationshipAction::Request, 7, stranger, false, false, "");
    CommunityAPI::Clear(); // Another user has come before the answer.
    CHECK(!Run(late).HasError());
    CHECK(published.size() == 3);
    CHECK(!CommunityAPI::SessionUserCommunity());
}

TEST_CASE_FIXTURE(CommunityFixture, "Requests and blocks come from the server")
{
    Answer("GET user/7/community/requests", R"([{"UserId":9}])");
    auto const requests = Run(CommunityAPI::OngoingRequests(
        7, RequestDirection::Incoming, RequestStatus::Waiting, DateTime::FromUnixSeconds(1700000000)));
    CHECK(requests.Value()->size() == 1);
    // The enum values travel by their names and the time as Unix seconds. The scripted route
    // leaves out both the prefix and the query, so the full target is checked here.
    CHECK(Server.Requests().back().Target
        == "/api/2/user/7/community/requests?direction=Incoming&status=Waiting&after=1700000000");

    Answer("GET user/7/community/blocks", R"([{"UserId":7,"TargetUserId":13,"Status":"block"}])");
    CHECK(!Run(CommunityAPI::BlocksByID(7)).HasError());
    // The second fetch fails, but the list from the first one stays in the cache with its single
    // entry.
    Refuse("GET user/7/community/blocks");
    CHECK(Run(CommunityAPI::BlocksByID(7)).HasError());
    REQUIRE(CommunityAPI::GetBlockedUsersCached().size() == 1);
    CHECK(CommunityAPI::GetBlockedUsersCached()[0].TargetUserId == 13);
}

namespace {

struct SuggestionFixture : CommunityFixture {
    // The members are built before this body runs, so the address is set just afterwards, and
    // before a test calls Configure.
    SuggestionFixture() { ServerTypeExtensions::SetLocalStaticServerUrl(Server.Url("/static/")); }

    // Puts a configuration in place and returns once it has arrived. The answer is scripted first,
    // because either path below may fetch it at once. After the first call the online services are
    // ready and a plain fetch is enough.
    void Configure(std::string const& configuration)
    {
        Answer("GET configuration/staging", configuration);
        if (Online.IsReadyToUse()) {
            Run(Config.FetchConfig());
            return;
        }
        bool hasCome = false; // By itself, once there are online services.
        // The handler is attached before Online.Run(), so the change can't slip by before somebody
        // listens.
        auto const changed = Config.OnConfigChanged.Add([&] { hasCome = true; });
        Online.Run();
        MainLoop::RunUntil([&] { return hasCome; });
    }
    // The ids of the suggested stars in their order, or the error's message.
    std::string Stars(SuggestionAPI::StarUserSuggestionType type, bool force = false)
    {
        auto const users = Run(Suggestions.GetStarSuggestions(type, force));
        // An error yields its bare message, with no ids after it. Every id is followed by a blank,
        // so the expected lists end in one too.
        std::string text = users.HasError() ? users.Error()->Message : "";
        for (auto const& user : users.Value())
            text += std::to_string(user.Id) + " ";
        return text;
    }

    // The order of these three matters: Config takes Online and Suggestions takes Config, and
    // members are built from top to bottom and destroyed the other way round.
    Settings::OnlineServices::Core Online{TimeSpan::FromMilliseconds(5), 1, {}};
    Settings::RemoteConfigManager Config{{}, Online, ServerType::Local};
    SuggestionAPI Suggestions{*Session, Config, *Users, *AppData};
};

}

TEST_CASE_FIXTURE(SuggestionFixture, "Stars are suggested in their order until they are friends, followed or hidden")
{
    using enum SuggestionAPI::StarUserSuggestionType;
    Answer("GET meta/v1/ping", R"({"message":"pong"})");
    // The server lists the stars upwards while the configuration below lists them downwards, so
    // the expected order can come only from the configuration.
    Answer("GET users", R"([{"UserId":3},{"UserId":7},{"UserId":8},{"UserId":9},{"UserId":11},{"UserId":14},
        {"UserId":13,"Status":"blocked"}])");
    REQUIRE(Run(CommunityAPI::UserCommunityByID(7)).Value());

    CHECK(Stars(UserSuggestions) == ""); // Switched off.
    // The list of ids is JSON inside a JSON string. The outer text is valid here and the inner one
    // is broken, which gives a parsing error; a missing list gives invalid parameters instead.
    Configure(R"({"star_user_suggestions_enabled_13.0":"true","star_suggestion_userIDs":"{oops"})");
    CHECK(Stars(ViewAll) == Error::JsonParsingError()->Message);
    Configure(R"({"star_user_suggestions_enabled_13.0":"true"})");
    CHECK(Stars(ViewAll) == Error::InvalidParameters()->Message);
    Configure(
        R"({"star_user_suggestions_enabled_13.0":"true","star_suggestion_userIDs":"{\"IDs\":[14,13,11,9,8,7,3]}"})");
    CHECK(Stars(None) == Error::InvalidParameters()->Message);

    // Of 14, 13, 11, 9, 8, 7, 3 the blocked 13, the friend 8 and the golfer himself, 7, drop out.
    // UserSuggestions also leaves out 11, who is followed already.
    CHECK(Stars(ViewAll) == "14 11 9 3 ");
    CHECK_FALSE(Suggestions.IsAllSuggestionFollowed());
    CHECK(Stars(UserSuggestions) == "14 9 3 ");
    CHECK(Suggestions.StarsUpdated());
    CHECK(Suggestions.ShowStarsSuggestion());
    // Hiding the same star twice stores the id once. The hidden star is missing from
    // UserSuggestions even after a forced load, but ViewAll goes on listing it.
    Suggestions.AddHideStarSuggestionID(9);
    Suggestions.AddHideStarSuggestionID(9);
    CHECK(AppData->Get<std::string>(SuggestionAPI::StarUserSuggestionsBlockListKey) == "9");
    CHECK(Stars(UserSuggestions) == "14 3 ");
    CHECK(Stars(UserSuggestions, true) == "14 3 ");
    CHECK(Stars(ViewAll) == "14 11 9 3 ");
    // With 9 hidden already, these two were the last ones left, so there is nothing to show until
    // the hidden ids are cleared.
    Suggestions.AddHideStarSuggestionID(14);
    Suggestions.AddHideStarSuggestionID(3);
    CHECK_FALSE(Suggestions.ShowStarsSuggestion());
    Suggestions.ClearHiddenStarSuggestionIDs();
    CHECK(Stars(UserSuggestions) == "14 9 3 ");
    // This configuration has no list of ids either, but the switch comes first: the result is
    // empty rather than the error for a missing list.
    Configure(R"({"star_user_suggestions_enabled_13.0":"false"})");
    CHECK(Stars(UserSuggestions) == "");
    CHECK_FALSE(Suggestions.ShowStarsSuggestion());

    // The stored text is read leniently. The blank entry, the x and the negative -2 are skipped,
    // and 5 and 8 remain.
    AppData->Set(SuggestionAPI::StarUserSuggestionsBlockListKey, std::string("5,,x,-2,8"));
    CHECK(Suggestions.HiddenStarSuggestionIDs() == std::vector<int64_t>{5, 8});
}

TEST_CASE_FIXTURE(SuggestionFixture, "Suggested friends are kept until the user goes")
{
    CHECK(Run(Suggestions.GetUserSuggestions(0)).Error() == Error::InvalidParameters());
    // No answer is scripted yet, so this fails. After the successful load below, the same call
    // succeeds even though the server refuses, until Clear() drops the kept list.
    CHECK(Run(Suggestions.GetUserSuggestions(7)).HasError());
    Answer("GET user/7/community/suggestions", R"([{"Id":20}])");
    Answer("GET user/7/homeclub/suggestions", R"([{"Id":21},{"Id":22}])");
    CHECK(Run(Suggestions.GetUserSuggestions(7)).Value().size() == 1);
    CHECK(Run(Suggestions.GetClubSuggestions(7)).Value().size() == 2);
    Refuse("GET user/7/community/suggestions");
    CHECK(Run(Suggestions.GetUserSuggestions(7)).Value().size() == 1);
    Suggestions.Clear();
    CHECK(Run(Suggestions.GetUserSuggestions(7)).HasError());
}

TEST_CASE("Two golfers become friends at the local server")
{
    CommunityAPI::ResetAll();
    Testing::LocalApp app;
    auto& services = Services::Initialize();
    app.RegisterSession();
    // The app owns its UserAPI, so the registry gets a pointer with a deleter that does nothing.
    // The services must therefore be disposed of while the app still exists.
    services.Register(std::shared_ptr<Api::UserAPI>(&app.Users, [](auto) {}));
    REQUIRE(!app.SignInAsKnown());
    auto const own = app.Session->Data().UserId;
    auto const community = app.Run(CommunityAPI::UserCommunityByID(own)).Value();
    REQUIRE(community);
    CHECK(community->CountReceivedRequests() == 2);

    Settings::OnlineServices::Core online(TimeSpan::FromMilliseconds(5), 1, {});
    Settings::RemoteConfigManager config({}, online, ServerType::Local);
    SuggestionAPI suggestions(*app.Session, config, app.Users, *app.AppData);
    auto const suggested = app.Run(suggestions.GetUserSuggestions(own)).Value();
    REQUIRE(!suggested.empty());
    // Only success is required, since the list of club suggestions may be empty.
    CHECK(!app.Run(suggestions.GetClubSuggestions(own)).HasError());
    auto const target = suggested[0].Id;
    CHECK(!app.Run(CommunityAPI::GetCommonFriends(target)).Value().empty());

    // Passes an id where the tests above pass a user object, and returns the relationship as the
    // server answers it.
    auto const change = [&](RelationshipAction action, int64_t userId) {
        return app.Run(CommunityAPI::ChangeRelationship(action, own, userId, false, false, "Test")).Value();
    };
    auto const requests = [&](RequestDirection direction, RequestStatus status) {
        return app.Run(CommunityAPI::OngoingRequests(own, direction, status, DateTime())).Value();
    };
    // Each step is checked in more than one place: in the answer, in the community the app keeps,
    // or in the list of requests the server gives afterwards.
    CHECK(change(RelationshipAction::Request, target).HasFriendRequest);
    CHECK(CommunityAPI::HasFriendRequest(target));
    CHECK(UIdExtensions::HasUser(*requests(RequestDirection::Outgoing, RequestStatus::Waiting), target));
    CHECK_FALSE(change(RelationshipAction::Cancel, target).HasFriendRequest);
    CHECK_FALSE(UIdExtensions::HasUser(*requests(RequestDirection::All, RequestStatus::Waiting), target));

    // The server's list has to agree with the two requests counted in the community above. The
    // first of them is accepted, then found among the accepted ones, and finally removed as a
    // friend.
    auto const asking = requests(RequestDirection::Incoming, RequestStatus::Waiting);
    REQUIRE(asking->size() == 2);
    auto const friendId = asking->front()->UserId;
    CHECK(change(RelationshipAction::Accept, friendId).IsFriend);
    CHECK(CommunityAPI::IsFriend(friendId));
    CHECK(UIdExtensions::HasUser(*requests(RequestDirection::All, RequestStatus::Accepted), friendId));
    CHECK_FALSE(change(RelationshipAction::Remove, friendId).IsFriend);
    Services::Dispose();
    CommunityAPI::ResetAll();
}
