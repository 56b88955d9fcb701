/*
 * Makes any route of the table openable: it finds real ids for the parameters in the route's path
 * and puts the app into the state its screen works on. The constructor queries the test server
 * once and fills a map from parameter to value, which UriOf reads to turn a path into a URI.
 * Prepare loads or creates the game, event or chat behind the route. It writes to the same map, so
 * a URI made after Prepare carries the group of the round just loaded, and one made before it
 * carries whatever was there.
 */
#include "Lark/Whole/Tour.h"

#include <regex>

#include "Backend/Database.h"
#include "Device/IdGenerator.h"
#include "Lark/Account/Screens/Choosing/ListSelectView.h"
#include "Lark/Api/Session.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/RvBService.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Services/NewGame.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::Testing {

namespace GameManager = GameSession::GameManager;

Tour::Tour(std::string_view golfer) : EventTest(golfer)
{
    auto const nora = Server.UserId("nora.lindqvist");
    // Binds the values to the question marks in their order. An empty result ends the test here
    // with the SQL as its message, instead of surfacing later as a URI with a blank segment.
    auto const select = [&](char const* sql, auto const&... values) {
        auto const id = Server.Db().SelectText(sql, values...);
        REQUIRE_MESSAGE(!id.empty(), std::string(sql));
        return id;
    };
    auto const lastRoundOf = [&](int64_t gameId) {
        return select("SELECT max(RoundId) AS Id FROM GameRounds WHERE GameId = ?", gameId);
    };
    auto const tournament = IdOf("Order of Merit");
    auto const eventGame = IdOf("Friends' Cup Round 2");
    auto const playedRound = select(
        "SELECT RoundId FROM PlayedRounds WHERE UserId = ? AND HolesPlayed = 18 AND PlayerCount > 1 AND GameId IN "
        "(SELECT Id FROM Games WHERE ParentId IS NULL AND NOT IsPrivate AND Id != ?) ORDER BY StartTime DESC",
        nora, tournament);
    // The latest start comes first, among rounds outside the tournament and outside games that
    // have a parent. Prepare falls back on this round for routes that don't call for another.
    auto const comingRound = select("SELECT RoundId FROM UserRounds JOIN Games ON Id = GameId WHERE UserId = ? AND "
                                    "ParentId IS NULL AND Id != ? ORDER BY StartTime DESC",
        nora, tournament);
    auto const post = select("SELECT Id FROM Posts WHERE Body LIKE 'My favourite hole%'");
    Server.Db().Execute("UPDATE ConversationMembers SET IsAdmin = 1 WHERE UserId = ?", nora);
    _comingRoundId = std::stoll(comingRound);

    // By parameter. One that begins with the first segment of a path holds only there.
    _values = {{":userid", std::to_string(nora)}, {":uid", std::to_string(nora)},
        {"issuereport:userid", std::to_string(Server.UserId("henrik.sandell"))},
        {"mutualfriends:userid", std::to_string(Server.UserId("elsa.norrman"))}, {":roundid", playedRound},
        {":dataid", playedRound}, {"enterscore:roundid", comingRound}, {"gps:roundid", comingRound},
        {"gameinfo:roundid", comingRound}, {"editscores:roundid", comingRound}, {"settings:roundid", comingRound},
        {"feed:roundid", comingRound}, {"whs:roundid", select("SELECT min(Id) AS Id FROM FederationScores")},
        {"multiround:roundid", lastRoundOf(tournament)}, {"multiround:eventid", std::to_string(tournament)},
        {"rvb:roundid", lastRoundOf(eventGame)}, {"rvb:gameid", std::to_string(eventGame)},
        {"rvb:eventid", std::to_string(IdOf("Friends' Cup"))}, {"feedpost:id", post}, {":postid", post},
        {"conversation:id", select("SELECT Id FROM Conversations WHERE Type = 'group'")},
        {":challengeid", select("SELECT Id FROM Challenges")}, {":courseid", "1001"},
        {"courses:courseid", select("SELECT CourseId FROM GameRounds WHERE RoundId = ?", playedRound)},
        {":clubid", select("SELECT Id FROM Clubs")}, {":countryid", "1"}, {":country", "1"},
        {"login:countryid", select("SELECT Id FROM Countries WHERE Code = 'US'")},
        {"settings:country", select("SELECT Id FROM Countries WHERE Code = 'SE'")}, {"playgolfmenu:page", "rvb"},
        {"usersettings:page", "personalinformation"}, {":reporttype", "User"}, {":tab", "friends"},
        {"profile:filter", "followees"}, {"findusers:filter", "stars"}, {":format", "promo"}, {":nobottombar", "true"},
        {":source", "SocialFeed"}, {":search", "lake"}, {":mode", "edit"}, {"groupselection:mode", "edit"},
        {":modeslot", "primary"}, {":isprimary", "primary"}, {":formatmode", "primary"}, {":formatid", "2"},
        {":datatype", "round"}, {"stats:datatype", "categories"}, {":edit", "edit"}, {":achievementtype", "1"},
        {":level", "1"}, {"players:datakey", "PlayerList"}, {":gamecode", "JOIN1"}, {":viewcode", "VIEW2"},
        {"leaderboards:viewcode",
            select("SELECT ViewCode FROM Games JOIN GameRounds ON Id = GameId WHERE RoundId = ?", playedRound)}};
}

void Tour::BecomeNewGolfer()
{
    // Must be read before SignOut, as it comes from the golfer who is about to leave.
    auto const country = Shell::SignedInUser()->CountryId;
    SignOut();
    auto& session = Services::Need<Api::ISession>();
    Api::RegistrationData const data{.CountryId = country, .Gender = Gender::female, .Birthday = DateTime(1991, 6, 1)};
    REQUIRE(!Await(session.Register(Server.Password(), "Ida", "Holm", Server.Email("ida.holm"), data)));
    RefreshUser();
    REQUIRE(Shell::SignedInUser());
    // Keys with a path segment in front, such as issuereport:userid, keep naming other golfers,
    // because ValueOf tries those first.
    _values[":userid"] = _values[":uid"] = std::to_string(session.Data().UserId);
}

bool Tour::IsOfOwnRound(Shell::RouteObject const& route)
{
    // Matches the start of the unfilled path. So "/group" also covers "/groupmanagement" and
    // "/groupselection", while "/settings/:roundid" has to stand there with its placeholder:
    // "/settings/roundid/statistic" doesn't match.
    static std::regex const paths("^/(coursesetup|gamesetup|group|players|competition|openrounds|settings/:roundid)");
    return std::regex_search(route.Path, paths);
}

void Tour::MakeOwnRound()
{
    auto const course = Await(Services::Need<Courses::CourseAPI>().FetchById(1001)).Value();
    auto const game = Setup::CreateNewGame(*Shell::SignedInUser(), *course);
    for (auto const name : {"Maximiliane", "Jo"}) {
        auto const guest = Game::GameFixture::MakePlayer(Device::IdGenerator::Next());
        guest->IsTemporary = true;
        guest->FirstName = name;
        guest->LastName = "Falkenberg";
        REQUIRE(Setup::GroupLayout::AddPlayer(*game, game->Rounds.front(), game->Groups.front(), guest));
    }
    game->SetIsConfigured(true);
    GameManager::SetGame(game, game->Rounds.front(), game->Groups.front(), /*invokeEvents=*/true);
    // Has to come before the id is read. A new game carries provisional ids until the server has
    // given it its own, and the id kept here is later used to load the round.
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    _ownRoundId = GameManager::CurrentRoundId();
    // Replaces the coming round that the constructor had entered for the settings.
    _values["settings:roundid"] = std::to_string(_ownRoundId);
}

bool Tour::Prepare(Shell::RouteObject const& route)
{
    // The last tap may still open another page, which cancels the loading.
    auto const succeeds = [this](auto const& loading) {
        REQUIRE(WaitUntil([&] { return loading.IsCompleted(); }));
        // The order matters: a cancelled loading counts as failed without its value being read.
        return !loading.IsCancelled() && !loading.Value().HasError();
    };
    if (route.Path.find("listselect") != std::string::npos) {
        Account::ListSelectView::Options const list{
            .Data = {{.Name = "Skåne"}, {.Name = "Gotland"}}, .Title = "Region"};
        // Uses the same lookup as UriOf, so the key in the cache and the key in the URI agree. The
        // route then goes on to get a round like the others.
        Storage::MemoryCache::Set(ValueOf(route.Path, ":datakey"), std::optional(list));
    }
    if (route.Path.starts_with("/rvb")) {
        auto& events = Services::Need<GameSession::GameService>().RvBService;
        // The game isn't loaded when the event has failed.
        return succeeds(events.Load(_values.at("rvb:eventid")))
            && succeeds(GameManager::LoadById(_values.at("rvb:gameid"), GameSession::GameIdType::Event));
    }
    if (route.Path.starts_with("/conversation") && route.Path.find("/create/") != std::string::npos) {
        Api::User const friendOfNora{.Id = Server.UserId("maja.forsell"), .FirstName = "Maja", .LastName = "Forsell"};
        auto const member = std::make_shared<Chat::ConversationMember>(friendOfNora, /*conversationId=*/"");
        auto& chats = Services::Need<Chat::ConversationManager>();
        chats.ClearActiveConversation();
        return !Await(chats.AddOrModifyMember(member)).HasError();
    }
    // The first match decides. An own round is made once and then shared by the routes that need
    // one; "/multiround" takes the tournament's last round even if the path has a :roundid. Other
    // paths with a :roundid take its value: "/gameinfo/:roundid" finds gameinfo:roundid, the
    // coming round, while a segment without an entry gets the played one.
    auto roundId = _comingRoundId;
    if (IsOfOwnRound(route)) {
        if (_ownRoundId == 0)
            MakeOwnRound();
        roundId = _ownRoundId;
    } else if (route.Path.starts_with("/multiround")) {
        roundId = std::stoll(_values.at("multiround:roundid"));
    } else if (route.Path.find(":roundid") != std::string::npos
        || route.Path.find("roundsummary") != std::string::npos) {
        // For "/whs" the parameter is the id of a federation score, which can't be loaded as a
        // round. Passing "/" as the path gives an empty first segment, so the lookup skips
        // whs:roundid and ends at the general :roundid.
        roundId = std::stoll(ValueOf(route.Path.starts_with("/whs") ? "/" : route.Path, ":roundid"));
    }
    auto const loading = GameManager::LoadById(std::to_string(roundId), GameSession::GameIdType::Round);
    if (!succeeds(loading))
        return false;
    auto const game = loading.Value().Value();
    auto const round = game->GetRoundById(roundId);
    auto const groups = game->GetGroups(roundId);
    GameManager::SetGame(game, round, groups.empty() ? nullptr : groups.front(), /*invokeEvents=*/true);
    // A round without groups leaves the value of an earlier route in place.
    if (!groups.empty())
        _values[":groupid"] = std::to_string(groups.front()->Id());
    // The key is the one that the map holds for players:datakey.
    Storage::MemoryCache::Set("PlayerList", game->GetPlayers());
    return true;
}

std::string Tour::UriOf(Shell::RouteObject const& route) const
{
    auto uri = route.Path;
    // Replaces one parameter per turn until no colon is left, so a value must not contain one. In
    // "/settings/:country" the colon is at 10 and no slash follows; the length is then huge, and
    // substr and replace cut it to the end of the text. The lookup gets the original path, whose
    // first segment chooses the value.
    for (size_t start; (start = uri.find(':')) != uri.npos;) {
        auto const length = uri.find('/', start) - start;
        uri.replace(start, length, ValueOf(route.Path, uri.substr(start, length)));
    }
    return uri;
}

std::string Tour::ValueOf(std::string const& path, std::string const& parameter) const
{
    // "/feedpost/:id" gives "feedpost", so "feedpost:id" is tried before ":id". A path of a single
    // segment has no second slash, and substr then takes all that is left.
    auto const firstSegment = path.substr(1, path.find('/', 1) - 1);
    for (auto const& key : {firstSegment + parameter, parameter}) {
        if (_values.contains(key))
            return _values.at(key);
    }
    return "false"; // A switch, or the key of something that only the former screen could hand over.
}

}
