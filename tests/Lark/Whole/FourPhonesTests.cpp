// Four golfers play one game, each with the whole application in a process of its own, and use it at random.
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>

#include <doctest/doctest.h>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Backend/Json.h"
#include "Backend/SteeredClock.h"
#include "Core/CollectionExtensions.h"
#include "Core/DateTime.h"
#include "Core/Json.h"
#include "Core/TemporaryFolder.h"
#include "Core/UnhandledExceptions.h"
#include "Device/Clock.h"
#include "Lark/Api/Session.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Services/NewGame.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/TestWorld.h"
#include "Lark/Whole/GameRules.h"
#include "Lark/Whole/Hands.h"

using namespace Lark;
using Backend::Integer;
using Backend::JsonArray;
using Backend::JsonObject;
using Backend::List;
using Testing::AppTest;
using Testing::Hands;
namespace GameManager = GameSession::GameManager;
namespace GameRules = Testing::GameRules;

namespace {

constexpr char const* Golfers[] = {"nora.lindqvist", "henrik.sandell", "maja.forsell", "jonas.ekberg"};
constexpr int64_t Milliseconds = 1000;

// ---- One phone

// As they are shown. Whoever looks at another round has that one in the engine.
std::set<std::string> DescribeResults(Game::GameEvent const& game)
{
    std::set<std::string> lines;
    if (Game::GameEngineBridge::GetPluginStatus().ActiveEventId != game.Id())
        return lines;
    for (bool const isPrimary : {true, false}) {
        auto const board = Game::GameEngineBridge::GetLeaderboard(isPrimary);
        if (!board)
            continue;
        for (auto const& card : board->Players)
            lines.insert(fmt::format("result {} of {}: {} {} {} {}", isPrimary ? 1 : 2, card->PlayerId, card->Position,
                card->Score, card->TotalToPar, card->Thru));
        for (auto const& match : board->MatchUps)
            lines.insert(fmt::format("match {} of {} and {}: {} {} {}", isPrimary ? 1 : 2, match->LeftPlayerId,
                match->RightPlayerId, match->Thru, match->WinScore, int(match->Winner)));
    }
    return lines;
}

// The strokes of each player or team on each hole.
using Scores = std::map<std::string, int64_t>;

std::string PlaceOf(Game::HoleScore const& score)
{
    return fmt::format("{} on hole {}", score.UserId, score.HoleNumber);
}

Scores ReadScores(Game::GameEvent const& game)
{
    Scores scores;
    for (auto const& score : game.PlayedHoles) {
        if (score->IsPlayed())
            scores[PlaceOf(*score)] = score->Strokes;
    }
    return scores;
}

class Golfer : Testing::WorldDate, AppTest, Hands {
public:
    Golfer(std::string name, Installation const& installation, int64_t time)
        : WorldDate(time / Milliseconds),
          AppTest(installation),
          Hands(static_cast<AppTest&>(*this), 1),
          _name(std::move(name)),
          _isOnline(installation.HasNetwork)
    {
        Backend::SteerClock([this] { return std::max(_time, Now()) / Milliseconds; });
        Server.OnEvent = [this](int64_t userId, std::string const& event) { _events.push_back({userId, event}); };
        SetNetwork(_isOnline);
    }

    JsonObject Answer(JsonObject const& request)
    {
        _time = Integer(request, "Time");
        for (auto const& event : List(request, "Events"))
            Server.Receive(event.at(0).as_int64(), std::string(event.at(1).as_string()));
        while (Now() < _time)
            Step();
        Seed(unsigned(Integer(request, "Seed")));
        CollectionExtensions::RandomNumbers().seed(unsigned(Integer(request, "Seed")));
        _gameId = Integer(request, "Game");
        _roundId = Integer(request, "Round");

        JsonObject answer;
        auto const deed = Backend::Text(request, "Do");
        if (deed == "act")
            Act(Integer(request, "Count"));
        else if (deed == "create")
            Create(Integer(request, "Format"));
        else if (deed == "open")
            OpenRound();
        else if (deed == "refresh")
            answer = Refresh();
        else if (deed == "network")
            SetNetwork(!_isOnline);
        else if (deed == "restart") {
            _watched.reset();
            Restart();
        }
        WatchEntries();
        answer["Entered"] = std::exchange(_entered, {});
        answer["Game"] = GameManager::Current()->Id();
        answer["Round"] = GameManager::CurrentRoundId();
        answer["Time"] = Now();
        answer["Events"] = std::exchange(_events, {});
        return answer;
    }

private:
    static int64_t Now() { return Device::Clock::Get().UtcNow().UnixMilliseconds(); }
    bool IsInGame() const { return _gameId != 0 && GameManager::Current()->Id() == _gameId; }

    // From now on, all that is entered in the open game is noted, and nothing that comes from others.
    void WatchEntries()
    {
        if (_watched == GameManager::Current())
            return;
        _watched = GameManager::Current();
        _changes = _watched->PropertyChanged.Add([this](Game::GameChange change) {
            if (change == Game::GameChange::Results && _watched->Id() == _gameId)
                NoteEntered();
        });
    }

    void NoteEntered()
    {
        for (auto const& score : _watched->PlayedHoles) {
            auto const strokes = score->IsPlayed() ? score->Strokes : 0;
            if (!score->IsDirty)
                continue;
            auto& entries = Backend::EditList(_entered, PlaceOf(*score));
            if (entries.empty() || entries.back() != strokes)
                entries.emplace_back(strokes);
        }
    }

    void SetNetwork(bool isOnline)
    {
        _isOnline = isOnline;
        Server.Restore();
        if (!isOnline)
            return Server.Disconnect();
        for (auto const picture : {"GET static/tiles/*/*/*/*", "GET *.png", "GET *.jpg"})
            Server.Disconnect(picture); // They would take most of the time.
    }

    void SignIn()
    {
        if (IsSignedIn())
            return;
        Tell("sign in");
        (void)Await(Services::Need<Api::ISession>().Login(Server.Email(_name), Server.Password()));
        Settle();
    }

    void Create(int64_t format)
    {
        SignIn();
        GameManager::Clear();
        auto const course = Await(Services::Need<Courses::CourseAPI>().FetchById(1001)).Value();
        auto const game = Setup::CreateNewGame(*Shell::SignedInUser(), *course);
        auto const round = game->Rounds.front();
        game->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, format);
        game->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, Game::GameFormat::NoSide);
        auto group = game->Groups.front();
        for (auto const golfer : Golfers) {
            if (golfer == _name)
                continue;
            auto const player = Game::GameFixture::MakePlayer(Server.UserId(golfer));
            if (!Setup::GroupLayout::AddPlayer(*game, round, group, player)) {
                group = Game::GroupUtils::AddGroupToRound(*game, round, /*ignoreEvent=*/true);
                REQUIRE(Setup::GroupLayout::AddPlayer(*game, round, group, player));
            }
        }
        game->SetIsConfigured(true);
        GameManager::SetGame(game, round, game->Groups.front(), /*invokeEvents=*/true);
        auto const error = Await(GameManager::ForceIndependentSync());
        if (error && error->StatusCode == 403) // Somebody has blocked the golfer, and is in no new game of theirs.
            return GameManager::Clear();
        REQUIRE_MESSAGE(!error, error->ToString());
        _gameId = GameManager::Current()->Id();
        _roundId = GameManager::CurrentRoundId();
        OpenRound();
    }

    void OpenRound()
    {
        SignIn();
        Tell("open the round");
        auto const opening = GameManager::OpenGame(std::to_string(_roundId), GameSession::GameIdType::Round, {}, false);
        REQUIRE(WaitUntil([&] { return opening.IsCompleted(); })); // Cancelled if the last tap opens another page.
    }

    void Act(int64_t count)
    {
        for (; count > 0; --count) {
            if (!IsSignedIn() && _isOnline)
                SignIn();
            else if (IsSignedIn() && Below(IsInGame() ? 60 : 4) == 0)
                OpenRound();
            else
                DoAnything();
            Step(Below(4) == 0 ? 1 : 12); // Sometimes before an answer has come or a sheet has closed.
            WatchEntries();
            if (auto const faults = GameRules::FindFaults(*GameManager::Current()); !faults.empty())
                FAIL("The current game: ", fmt::format("{}", fmt::join(faults, ". ")));
        }
    }

    void DoAnything()
    {
        auto const chance = Below(100);
        if (chance < 45)
            GoOn();
        else if (chance < 80)
            TapSomething();
        else if (chance < 85)
            DragSomewhere();
        else if (chance < 88)
            TypeSomething();
        else if (chance < 93)
            GoBack();
        else
            Pause();
    }

    // From hole to hole.
    void GoOn()
    {
        auto const key = "Key" + std::to_string(2 + Below(7));
        for (auto const& way : {std::string("Got it"), key, std::string("Done"), std::string("Tile")}) {
            if (TapOn(way))
                return;
        }
        TapSomething();
    }

    // Sends and fetches. Answers what the phone has of the game then, and nothing if that isn't open.
    JsonObject Refresh()
    {
        Settle();
        REQUIRE_MESSAGE(WaitUntil([] { return !Shell::LoadingIndicator::IsVisible(); }), "Something loads for ever");
        if (!CanReachAnything()) { // A sheet may have only text.
            GoBack();
            REQUIRE_MESSAGE(WaitUntil([this] { return CanReachAnything(); }), "The screen is stuck");
        }
        if (!IsSignedIn() || !IsInGame())
            return {};
        auto const error = Await(GameManager::ForceRefreshCurrentGame());
        Settle();
        if (error || !IsInGame())
            return {};
        std::set<std::string> results;
        if (OpenRoute().starts_with("/enterscore/") || OpenRoute().starts_with("/leaderboards/"))
            results = DescribeResults(*GameManager::Current());
        JsonObject scores;
        for (auto const& [place, strokes] : ReadScores(*GameManager::Current()))
            scores[place] = strokes;
        auto const state = GameRules::Describe(*GameManager::Current());
        return {{"State", JsonArray(state.begin(), state.end())},
            {"Results", JsonArray(results.begin(), results.end())}, {"Scores", scores}};
    }

    std::string _name;
    bool _isOnline;
    int64_t _time = 0; // At which the other phones are, in milliseconds.
    int64_t _gameId = 0;
    int64_t _roundId = 0;
    Game::GameEventPtr _watched;
    Subscription _changes;
    JsonObject _entered; // The strokes on each hole, one after the other. 0 for a removed score.
    JsonArray _events; // Caused here, and not yet told to the others.
};

// ---- Its process

class Phone {
public:
    Phone(std::string name, std::string const& folder)
        : Name(std::move(name)), _installation{.PhoneFolder = folder + "/" + Name, .ServerFolder = folder + "/server"}
    {
    }
    ~Phone() { Kill(); }
    Phone(Phone const&) = delete;

    std::string const Name;
    bool IsOnline = true;
    JsonArray Events; // That it hasn't heard yet.
    std::map<std::string, std::vector<int64_t>> Entered; // Since it last agreed with the others. 0 for a removed score.
    bool HasRivals = false; // Others have been used since then.

    void Start(int64_t time)
    {
        int sockets[2];
        REQUIRE(socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) == 0);
        std::fflush(nullptr);
        _installation.HasNetwork = IsOnline;
        Events.clear();
        _id = fork();
        REQUIRE(_id >= 0);
        close(sockets[_id == 0 ? 0 : 1]);
        _socket = sockets[_id == 0 ? 1 : 0];
        if (_id == 0)
            std::exit(Serve(time));
    }

    void Kill()
    {
        if (_id > 0)
            kill(_id, SIGKILL);
        WaitForExit();
    }

    bool Close() // False if it didn't end well: for a leak, say.
    {
        Send({}); // Phones that began later hold this socket, too, so closing it wouldn't do.
        return WaitForExit() == 0;
    }

    std::optional<JsonObject> Ask(JsonObject request)
    {
        request["Events"] = std::exchange(Events, {});
        Send(boost::json::serialize(request));
        auto const answer = Receive();
        return answer.empty() ? std::nullopt : std::optional(Backend::Parse(answer).as_object());
    }

private:
    int Serve(int64_t time)
    {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        bool hasFailed = false;
        auto const exceptions = OnExceptionLogged().Add([&](std::string const&) { hasFailed = true; });
        try {
            Golfer golfer(Name, _installation, time);
            for (auto request = Receive(); !request.empty() && !hasFailed; request = Receive()) {
                auto const answer = golfer.Answer(Backend::Parse(request).as_object());
                if (!hasFailed)
                    Send(boost::json::serialize(answer));
            }
        } catch (std::exception const& exception) {
            fmt::print(stderr, "{}\n", exception.what());
            hasFailed = true;
        } catch (...) { // A failed check, which has been printed.
            hasFailed = true;
        }
        return hasFailed ? 1 : 0;
    }

    int WaitForExit()
    {
        int status = 0;
        if (_id > 0)
            waitpid(std::exchange(_id, 0), &status, 0);
        if (_socket >= 0)
            close(std::exchange(_socket, -1));
        return status;
    }

    void Send(std::string const& text) const
    {
        auto const message = fmt::format("{:8}", text.size()) + text;
        for (size_t sent = 0; sent < message.size();) {
            auto const count = send(_socket, message.data() + sent, message.size() - sent, MSG_NOSIGNAL);
            if (count <= 0)
                return;
            sent += size_t(count);
        }
    }

    std::string Receive(size_t size) const
    {
        std::string text(size, ' ');
        for (size_t received = 0; received < size;) {
            auto const count = recv(_socket, text.data() + received, size - received, 0);
            if (count <= 0)
                return {};
            received += size_t(count);
        }
        return text;
    }
    std::string Receive() const // Empty once the other side has gone.
    {
        auto const size = Receive(8);
        return size.empty() ? size : Receive(size_t(std::stoul(size)));
    }

    AppTest::Installation _installation;
    pid_t _id = 0;
    int _socket = -1;
};

// ---- All of them

class FourPhones {
public:
    explicit FourPhones(unsigned seed) : _random(seed)
    {
        {
            Testing::WorldDate const date(_time / Milliseconds);
            Testing::CopyTestWorld(_folder.Path + "/server");
        }
        for (auto const golfer : Golfers) {
            _phones.push_back(std::make_unique<Phone>(golfer, _folder.Path));
            _phones.back()->Start(_time);
        }
    }

    void Act(int count)
    {
        constexpr int LongestGame = 400;
        int untilCheck = 0;
        int untilNext = 0;
        for (int burst = 0; _done < count; _done += burst, untilNext -= burst) {
            if (untilNext <= 0 || _lonelyChecks == 5) { // It may have been deleted.
                Begin();
                untilNext = LongestGame;
            }
            burst = 1;
            auto& phone = *_phones[Below(_phones.size())];
            auto const chance = Below(1000);
            if (chance < 8) {
                Tell(phone, "kill");
                phone.Kill();
                phone.Start(_time);
                Do(phone, "wait");
            } else if (chance < 12) {
                Do(phone, "restart");
            } else if (chance < (phone.IsOnline ? 30 : 100)) {
                phone.IsOnline = !phone.IsOnline;
                Do(phone, "network");
            } else if (chance < 103) {
                _time += 35 * Milliseconds;
            } else {
                burst = 1 + int(Below(6));
                for (auto const& other : _phones)
                    other->HasRivals |= other.get() != &phone;
                Do(phone, "act", burst);
            }
            for (auto const& other : _phones)
                Do(*other, "wait");
            if (--untilCheck < 0) {
                Check();
                untilCheck = int(Below(5));
            }
        }
        for (auto const& phone : _phones)
            CHECK_MESSAGE(phone->Close(), phone->Name, " doesn't close well");
    }

private:
    size_t Below(size_t limit) { return _random() % limit; }

    void Tell(Phone const& phone, std::string const& deed) const
    {
        if (std::getenv("LARK_TEST_STEPS") && deed != "wait" && deed != "refresh")
            fmt::print(stderr, "{} {}: {}\n", _done, phone.Name, deed);
    }

    JsonObject Do(Phone& phone, std::string const& deed, int64_t count = 0, int64_t format = 0)
    {
        Tell(phone, deed);
        auto const answer = phone.Ask({{"Do", deed}, {"Time", _time}, {"Seed", _random() % 1'000'000},
            {"Game", _gameId}, {"Round", _roundId}, {"Count", count}, {"Format", format}});
        REQUIRE_MESSAGE(answer, "Action ", _done, ": the phone of ", phone.Name, " has ended");
        _time = std::max(_time, Integer(*answer, "Time"));
        for (auto const& other : _phones) {
            if (other.get() != &phone)
                std::ranges::copy(List(*answer, "Events"), std::back_inserter(other->Events));
        }
        if (auto const entered = Backend::Member(*answer, "Entered").if_object()) {
            for (auto const& [place, entries] : *entered) {
                for (auto const& strokes : entries.as_array())
                    phone.Entered[std::string(place)].push_back(strokes.as_int64());
            }
        }
        return *answer;
    }

    void Begin()
    {
        using namespace Game::GameFormat;
        constexpr int64_t Formats[] = {StrokePlayIndividual, StablefordIndividual, StrokePlaySkins, MatchPlayIndividual,
            StrokePlayBetterBall, StrokePlayScramble, MatchPlayBetterBall, StrokePlayRudev};
        for (auto const& phone : _phones) {
            if (!std::exchange(phone->IsOnline, true))
                Do(*phone, "network");
        }
        auto const format = Formats[Below(std::size(Formats))];
        auto creator = Below(_phones.size());
        auto answer = Do(*_phones[creator], "create", 0, format);
        for (size_t tried = 1; tried < _phones.size() && Integer(answer, "Game") < 1; ++tried) {
            creator = (creator + 1) % _phones.size();
            answer = Do(*_phones[creator], "create", 0, format);
        }
        REQUIRE_MESSAGE(Integer(answer, "Game") > 0, "Nobody may play with all others any more");
        _gameId = Integer(answer, "Game");
        _roundId = Integer(answer, "Round");
        _lonelyChecks = 0;
        _scores.clear();
        for (auto const& phone : _phones)
            phone->Entered.clear();
        for (auto const& phone : _phones) {
            if (phone != _phones[creator])
                Do(*phone, "open");
        }
    }

    using Lines = std::set<std::string>;

    static Lines ReadLines(JsonObject const& answer, char const* name)
    {
        Lines lines;
        for (auto const& line : List(answer, name))
            lines.insert(std::string(line.as_string()));
        return lines;
    }

    // What one phone has that another lacks. Those that show nothing of the kind don't count.
    static void Compare(Lines& differences, std::map<std::string, Lines> const& phones)
    {
        for (auto const& [name, lines] : phones) {
            for (auto const& [otherName, otherLines] : phones) {
                for (auto const& line : lines) {
                    if (!otherLines.empty() && !otherLines.contains(line))
                        differences.insert(fmt::format("{}, but not {}, has {}", name, otherName, line));
                }
            }
        }
    }

    Lines RefreshAll()
    {
        std::map<std::string, Lines> states;
        std::map<std::string, Lines> results;
        _agreeing.clear();
        for (auto const& phone : _phones) {
            if (!phone->IsOnline)
                continue;
            auto const answer = Do(*phone, "refresh");
            states[phone->Name] = ReadLines(answer, "State");
            results[phone->Name] = ReadLines(answer, "Results");
            if (states[phone->Name].empty())
                continue;
            _agreeing.insert(phone->Name);
            _agreedScores.clear();
            for (auto const& [place, strokes] : Backend::Member(answer, "Scores").as_object())
                _agreedScores[std::string(place)] = strokes.as_int64();
        }
        Lines differences;
        Compare(differences, states);
        Compare(differences, results);
        return differences;
    }

    void Check()
    {
        auto differences = RefreshAll();
        // Each may have sent what others had fetched before.
        for (auto repetitions = _phones.size(); repetitions > 0 && !differences.empty(); --repetitions)
            differences = RefreshAll();
        if (!differences.empty())
            FAIL("Action ", _done, ": the phones disagree\n", fmt::format("{}", fmt::join(differences, "\n")));
        _lonelyChecks = _agreeing.size() < 2 ? _lonelyChecks + 1 : 0;
        if (!_agreeing.empty())
            CheckScores();
    }

    // Each score is one that somebody has entered since the phones last agreed, or else the same as then. What was
    // entered while nobody else did anything must stand. From a phone that is offline now, a former entry may have come.
    void CheckScores()
    {
        auto const find = [](Scores const& scores, std::string const& place) {
            auto const found = scores.find(place);
            return found == scores.end() ? 0 : found->second;
        };
        std::set<std::string> places;
        auto const addPlaces = [&](auto const& scores) {
            for (auto const& [place, strokes] : scores)
                places.insert(place);
        };
        addPlaces(_scores);
        addPlaces(_agreedScores);
        for (auto const& phone : _phones)
            addPlaces(phone->Entered);
        for (auto const& place : places) {
            auto const now = find(_agreedScores, place);
            bool mayStayTheSame = true;
            bool isEntered = false;
            std::string entries;
            for (auto const& phone : _phones) {
                if (!phone->Entered.contains(place))
                    continue;
                auto const& strokes = phone->Entered.at(place);
                entries += fmt::format("; {} has entered {}", phone->Name, fmt::join(strokes, ", "));
                isEntered |=
                    _agreeing.contains(phone->Name) ? strokes.back() == now : std::ranges::count(strokes, now) > 0;
                mayStayTheSame &= phone->HasRivals || !_agreeing.contains(phone->Name);
            }
            if (!isEntered && !(mayStayTheSame && now == find(_scores, place)))
                FAIL("Action ", _done, ": the score of ", place, " was ", find(_scores, place), " and is ", now,
                    entries);
        }
        _scores = _agreedScores;
        for (auto const& phone : _phones) {
            if (_agreeing.contains(phone->Name)) {
                phone->Entered.clear();
                phone->HasRivals = false;
            }
        }
    }

    std::mt19937 _random;
    Testing::TemporaryFolder _folder;
    std::vector<std::unique_ptr<Phone>> _phones;
    int64_t _time = DateTime(2026, 5, 1, 9).UnixMilliseconds();
    int64_t _gameId = 0;
    int64_t _roundId = 0;
    int _lonelyChecks = 0; // In a row, in which fewer than two phones were in the game.
    Scores _scores; // When the phones last agreed.
    Scores _agreedScores; // Now.
    std::set<std::string> _agreeing; // The phones that are online and in the game.
    int _done = 0;
};

}

// For a long run: LARK_SEED=7 LARK_ACTIONS=5000. LARK_TEST_STEPS=1 prints every action.
TEST_CASE("Four phones agree on their game, whatever their golfers do")
{
    FourPhones(unsigned(Hands::Setting("LARK_SEED", 1))).Act(Hands::Setting("LARK_ACTIONS", 60));
}
