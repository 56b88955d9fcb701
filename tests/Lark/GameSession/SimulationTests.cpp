// Several phones play while the network does its worst. A seed decides every step; docs/games.md has the promises.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <set>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Core/TaskUtils.h"
#include "Lark/Api/Session.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/GameSession/Ledger.h"
#include "Lark/GameSession/Phones.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Results/Services/UserGameAPI.h"
#include "Lark/Shell/CurrentUser.h"

using namespace Lark;
using namespace Lark::GameSession;
using namespace Lark::Testing;
using Game::GameEventPtr;
using enum Cell::Kind;

namespace {

constexpr int64_t Forbidden = 1003; // Only her friends may add her.

// Golfers of the world who may play with each other, but not add the forbidden one.
std::vector<int64_t> FindGolfers(Network& network)
{
    std::vector<int64_t> golfers;
    // The world must hold five such golfers, because nothing else ends this loop.
    for (int64_t userId = 1001; golfers.size() < 5; ++userId) {
        Phone phone(network, "probe");
        phone.SignIn(userId);
        auto const game = phone.CreateGame("probe");
        // She is in the game before it is first sent, so the answer to that one request tells
        // whether this user may add her.
        game->AddPlayerToPool(Game::GameFixture::MakePlayer(Forbidden), /*ignoreEvent=*/true);
        auto const sending = GameManager::ForceIndependentSync();
        network.AnswerAll();
        if (sending.Value() && sending.Value()->StatusCode == 403)
            golfers.push_back(userId);
        // The probes share one phone name and one game key, so the rows of the last one are
        // cleared before the next begins.
        network.Db().Execute("DELETE FROM LocalIds");
    }
    return golfers;
}

// Plays one seeded run: 20 to 79 random steps on two to four phones, mixed with requests that are
// lost, held or answered. Then everything is let through, and the server is compared with the
// ledgers in _games. Choices here come from _random alone, so a Pick or Chance that is added,
// dropped or moved changes what a known seed plays from there on.
class Simulation {
public:
    // Games of earlier seeds stay in the same database, so only ids above the highest one found
    // now belong to this run. Five golfers are needed: at most four become main users of a seat,
    // and golfers[4] is shared.
    Simulation(Network& network, std::vector<int64_t> const& golfers, int seed, bool isVerbose)
        : _network(network),
          _seed(seed),
          _isVerbose(isVerbose),
          _random(unsigned(seed)),
          _firstGameId(network.Db().SelectInt("SELECT max(Id) FROM Games") + 1)
    {
        _areCellsShared = Chance(2);
        _areValuesFew = Chance(2);
        // Sized once before the loop, because the callback made in Listen keeps a reference to its
        // seat, which a growing vector would leave dangling.
        _seats.resize(2 + Pick(3));
        for (size_t i = 0; i < _seats.size(); ++i) {
            auto& seat = _seats[i];
            seat.Number = int(i);
            seat.Users = {golfers[i], golfers[4]}; // The last one borrows phones.
            seat.Phone = std::make_unique<Phone>(network, fmt::format("{}/{}", seed, i));
            seat.Phone->SignIn(golfers[i]);
            Listen(seat);
        }
    }
    ~Simulation()
    {
        // Takes the phones down from last to first, an order that a vector's own destructor
        // doesn't promise. Doing it here also keeps _games and the other members declared after
        // _seats alive until the phones are gone.
        while (!_seats.empty())
            _seats.pop_back();
    }

    // Returns the broken promise, or an empty text.
    std::string Run()
    {
        _seats[0].Phone->Use();
        Create(_seats[0]);
        _seats[0].Phone->Settle();
        for (auto steps = 20 + Pick(60); steps > 0; --steps) {
            auto& seat = _seats[Pick(_seats.size())];
            // GameManager is shared by the phones and speaks for the one that was last put to use,
            // so this comes before any action of the seat.
            seat.Phone->Use();
            Act(seat);
            if (Chance(40))
                Kill(seat); // After a result before the next frame.
            // Must come before Review, which takes a game that isn't in the store as sent. An edit
            // not saved yet would count as confirmed.
            seat.Phone->Settle();
            Review(seat);
            // Goes on until no transfer is left or a chance of one in three ends it, so requests
            // can stay under way over several steps.
            while (!_network.Transfers.empty() && !Chance(3))
                MoveTransfer();
        }
        // Has to run before Heal, which clears the sessions, while this check needs phones that
        // are still in a game.
        CheckAgreement();
        Heal();
        return FindFault();
    }

private:
    // A phone and the users who may sign in on it: first its main golfer, then the shared one,
    // later also those who came with a backup.
    struct Seat {
        int Number = 0;
        std::vector<int64_t> Users;
        std::unique_ptr<Testing::Phone> Phone;
        // The subscriptions and the opening task are declared after Phone, so they are destroyed
        // before it.
        Subscription Limiter;
        Subscription Refusals;
        std::set<std::string> RefusedGames; // Until the refused edits are gone.
        std::optional<Task<Result<GameEventPtr>>> Opening;
        bool IsDiskFull = false;
        // Part of the author's number, so what was entered before a backup was put on the phone
        // belongs to a different author than what follows.
        int Restorations = 0;

        // Packs user, seat and restorations into one number: user 1002 on seat 3 after two
        // restorations gives (10020 + 3) * 1000 + 2 = 10023002. The parts stay distinct with fewer
        // than 10 seats and 1000 restorations. IsUnsentOn and BackUpOrRestore build the same
        // number from an entry's user, so the three must change together.
        int64_t Author() const { return (Phone->UserId() * 10 + Number) * 1000 + Restorations; }
    };

    // A copy of a phone's folder, with what wasn't sent by then: the game, and which entry.
    struct Backup {
        Phone::Folder Folder;
        std::vector<int64_t> Users;
        // The index counts within the ledger's Entries, so these must not be erased or reordered
        // while a backup exists.
        std::vector<std::pair<std::string, size_t>> Unsent;
    };

    // Gives 0 to count - 1, and count must not be zero. The plain remainder makes a seed play
    // alike with different standard libraries, which std::uniform_int_distribution doesn't
    // guarantee.
    size_t Pick(size_t count) { return _random() % count; }
    bool Chance(size_t oneIn) { return Pick(oneIn) == 0; }

    void Note(Seat const& seat, std::string const& what) const
    {
        if (_isVerbose)
            fmt::print("phone {}, user {}: {}\n", seat.Number, seat.Phone->UserId(), what);
    }

    // ---- What golfers do

    void Act(Seat& seat)
    {
        auto const game = GameManager::Current();
        // While a game is still being opened, the phone neither creates nor opens another one.
        bool const isOpening = seat.Opening && !seat.Opening->IsCompleted();
        // One roll serves the whole chain, so a bound covers just what the branches above it left:
        // EndSession gets 3 to 5, ChangeProfile 96 to 99, FillDisk 94 and 95, Manage 84 to 93. The
        // order matters: with the tests for 95 and 93 swapped, ChangeProfile would never run.
        auto const roll = Pick(100);
        // Backups and a new world come before the test for a user, so they can also befall a phone
        // on which nobody is signed in.
        if (Chance(25))
            BackUpOrRestore(seat);
        else if (Chance(300))
            BeginNewWorld();
        else if (seat.Phone->UserId() == 0)
            SignIn(seat, seat.Users[Pick(seat.Users.size())]);
        else if (roll < 3)
            Kill(seat);
        else if (roll < 6)
            EndSession(seat);
        else if (roll < 7)
            _network.Clock->Now = _network.Clock->Now + TimeSpan::FromDays(8);
        else if (!isOpening && roll < 9 && _games.size() < 3)
            Create(seat);
        else if (roll > 95)
            ChangeProfile(seat);
        else if (roll > 93)
            FillDisk(seat);
        else if (!isOpening && (roll < 14 || game->Id() == 0))
            Open(seat);
        else if (game->Id() == 0 || (roll < 83 && !seat.Phone->Games().Current.CanEdit()))
            return;
        else if (roll < 58)
            EnterResult(seat, *game, roll < 48 ? Score : Contest);
        else if (roll < 83)
            Edit(seat, *game);
        else if (roll < 84)
            Remove(seat, *game);
        else
            Manage(seat);
    }

    void Create(Seat& seat)
    {
        // The description, such as 7/0 for the first game of seed 7, is the key in all records of
        // the run, because the id changes from a negative one to the server's.
        auto const key = fmt::format("{}/{}", _seed, _games.size());
        auto const game = seat.Phone->CreateGame(key);
        Note(seat, "creates " + key);
        // Makes the empty ledger, which Record then looks up with at and would throw without.
        _games[key];
        // Presence is a cell like any other, with 1 for a player who is in the game and 0 for one
        // who isn't.
        Record(seat, *game, {Presence, std::to_string(seat.Phone->UserId())}, 1, 0);
        // Some keep the score before the set-up is finished.
        if (Chance(4))
            EnterResult(seat, *game, Score);
        else
            game->SetIsConfigured(true);
        seat.Phone->Settle(); // An edit of several steps is saved as a whole in the next frame, before it is drawn.
    }

    void Open(Seat& seat)
    {
        auto const& stored = seat.Phone->Games().LocalEventStore.GetLocalGames();
        auto const known = _network.Db().Select("SELECT Id, JoinCode FROM Games WHERE Id >= ?", _firstGameId);
        auto const open = [&](std::string const& id, GameIdType type) {
            Note(seat, "opens " + id);
            seat.Opening = GameManager::LoadById(id, type);
        };
        // A stored game is opened by its round, one of the server's by id or code. If only one
        // kind exists, that one is taken, and if there is neither, nothing happens.
        if (!stored.empty() && (known.empty() || Chance(2))) {
            open(std::to_string(stored[Pick(stored.size())]->Game->Rounds.front()->Id()), GameIdType::Round);
        } else if (!known.empty()) {
            // The first row comes up at least half of the time, so phones tend to meet in the same
            // game.
            auto const& row = known[Chance(2) ? 0 : Pick(known.size())];
            // Only a user listed as holder of the code tries the plain id. The join code is open
            // to everyone.
            bool const hasCode = _network.Db().Exists(
                "SELECT 1 FROM CodeHolders WHERE GameId = ? AND UserId = ?", row.Int("Id"), seat.Phone->UserId());
            if (hasCode && Chance(2))
                open(row.Text("Id"), GameIdType::Event);
            else
                open(row.Text("JoinCode"), GameIdType::Code);
        }
    }

    void EnterResult(Seat& seat, Game::GameEvent& game, Cell::Kind kind)
    {
        auto players = game.GetPlayers();
        // She is taken out in Heal at the latest, so no result of hers could be expected to last.
        std::erase_if(players, [](auto const& player) { return player->UserId == Forbidden; });
        auto const player = players[Pick(players.size())];
        // Shared cells are 1 and 2 for all phones. Otherwise each seat has two of its own: seat 3
        // gets 1 + 0 or 1 + 6, that is 7 or 8.
        Cell const cell{kind, NameOf(*player), 1 + int(Pick(2)) + (_areCellsShared ? 0 : 2 * seat.Number)};
        // Read before the edit, since the ledger needs to know what the golfer saw when entering
        // the new value.
        int const shown = ReadCells(game)[cell];
        int value = _areValuesFew ? 3 + int(Pick(3)) : ++_lastValue;
        // Entering what is shown already is no change, so the ledger must not expect one.
        if (value == shown)
            return;
        if (kind == Score) {
            EnterScore(game, player->UserId, cell.Number, value);
        } else {
            // Only a result that is shown can be withdrawn. It is handed over with its number and
            // a mark, whereas the ledger gets 0, the value of an empty cell.
            bool const isWithdrawn = shown != 0 && Chance(3);
            Setup::ContestResultExtensions::AddOrIgnoreDuplicate(game.ContestResults,
                {game.Rounds.front()->Id(), cell.Number, player->UserId, Game::ContestType::None, double(value),
                    isWithdrawn},
                /*isMerge=*/false);
            // The list was changed directly, so the game has to be told before it can notify
            // anybody.
            game.OnPropertyChanged(Game::GameChange::Results);
            value = isWithdrawn ? 0 : value;
        }
        // If the server lacks this player's part, the result can only arrive with the whole game,
        // and Review excuses it when that is refused. A result for a known player has to get
        // through regardless.
        bool const isOnServer =
            _network.Db().Exists("SELECT 1 FROM GameParts WHERE GameId = ? AND Id = ?", game.Id(), player->UserId);
        Record(seat, game, cell, value, shown).NeedsWholeGame = !isOnServer;
    }

    void Edit(Seat& seat, Game::GameEvent& game)
    {
        auto const userId = seat.Phone->UserId();
        auto guests = game.GetPlayers();
        std::erase_if(guests, [](auto const& player) { return !player->IsTemporary; });
        auto const roll = Pick(20);
        // Finishing the set-up takes precedence and uses up the whole turn.
        if (!game.IsConfigured()) {
            game.SetIsConfigured(true);
        } else if (game.HasPlayer(Forbidden) && Chance(2)) {
            Note(seat, "removes the forbidden player");
            // Neither this nor adding her is recorded, so the ledger expects nothing about her
            // presence.
            game.DeletePlayer(Forbidden);
        } else if (!game.HasPlayer(userId) && Chance(2)) {
            game.AddPlayerToPool(Game::GameFixture::MakePlayer(userId), /*ignoreEvent=*/false);
            Record(seat, game, {Presence, std::to_string(userId)}, 1, 0);
        } else if (roll < 6) {
            // The running number gives each guest of the run a different name.
            auto const guest = MakeGuest("Guest" + std::to_string(++_lastValue));
            game.AddPlayerToPool(guest, /*ignoreEvent=*/false);
            Record(seat, game, {Presence, NameOf(*guest)}, 1, 0);
        } else if (roll < 9 && !guests.empty()) {
            auto const guest = guests[Pick(guests.size())];
            game.DeletePlayer(guest->UserId);
            // Afterwards only the organiser removes anybody.
            Record(seat, game, {Presence, NameOf(*guest)}, 0, 1).IsForRoundInPlay = !game.IsCreator(userId);
        } else if (roll < 11) {
            Note(seat, "adds the forbidden player");
            game.AddPlayerToPool(Game::GameFixture::MakePlayer(Forbidden), /*ignoreEvent=*/false);
        } else if (userId == seat.Users[0]) {
            // Every seat has a field of its own, which changes only while the seat's main golfer
            // is signed in, so two phones don't compete for it.
            Cell const cell{Field, "", seat.Number};
            int const shown = ReadCells(game)[cell];
            // Adds 1 or 2 and wraps at 3, so the value always differs from the shown one: 2
            // becomes 0 or 1.
            int const value = (shown + 1 + int(Pick(2))) % 3;
            SetField(game, seat.Number, value);
            Record(seat, game, cell, value, shown);
        }
        seat.Phone->Settle(); // As after Create.
    }

    void Manage(Seat& seat)
    {
        switch (Pick(7)) {
        case 0:
            Note(seat, "leaves");
            GameManager::Clear();
            break;
        case 1:
            Note(seat, "forces");
            GameManager::ForceIndependentSync();
            break;
        case 2:
            Note(seat, seat.Limiter.IsActive() ? "ends the limiter" : "starts a limiter");
            // A toggle: assigning an empty subscription drops the one that is running.
            seat.Limiter = seat.Limiter.IsActive() ? Subscription() : GameManager::RegisterAutoSyncLimiter();
            GameManager::MarkCurrentAsDirty();
            break;
        case 3:
            Note(seat, "refreshes the handicaps");
            GameManager::RefreshHandicaps(GameManager::Current());
            break;
        case 4:
            Note(seat, "asks for new results");
            seat.Phone->Live().Refresh();
            break;
        case 5:
            Note(seat, "ends the round");
            // Act comes here only with a game open, and the games of a run are made by Create, so
            // the ledger is found.
            _games.at(GameManager::Current()->Description()).EndRound();
            GameManager::Current()->Groups.front()->Status = Game::RoundGroupStatus::Closed;
            GameManager::ForceIndependentSync();
            break;
        default:
            Note(seat, "refreshes");
            GameManager::ForceRefreshCurrentGame();
        }
    }

    void Remove(Seat& seat, Game::GameEvent const& game)
    {
        if (!game.IsCreator(seat.Phone->UserId()))
            return;
        auto const key = game.Description();
        auto const id = game.Id();
        // Half of the creator's removals hand the game to somebody else in place of deleting it
        // for all.
        if (Chance(2))
            return HandOver(seat, game);
        Note(seat, fmt::format("removes {} ({})", key, id));
        GameManager::Clear();
        // The task is kept, so that FindFault can tell a removal that succeeded from one that
        // failed or never ended.
        _removals.emplace(key, seat.Phone->Rounds().DeleteGame(id, /*deleteForAll=*/true, /*newCreatorId=*/0));
    }

    // What only this phone has of the others' scores must reach them first.
    void HandOver(Seat& seat, Game::GameEvent const& game)
    {
        auto const key = game.Description();
        auto const id = game.Id();
        // The main golfer of the next seat, wrapping round at the end: of three seats, seat 2
        // hands over to seat 0.
        auto const heir = _seats[(size_t(seat.Number) + 1) % _seats.size()].Users[0];
        // With a negative id the phone hasn't learnt the server's id for the game yet, so there is
        // nothing to hand over.
        if (id < 0)
            return;
        Note(seat, fmt::format("hands over {} ({})", key, id));
        Record(seat, game, {Presence, std::to_string(seat.Phone->UserId())}, 0, 1).IsExcused = true;
        seat.Limiter.End(); // No page that holds one offers to leave.
        GameManager::Clear();
        seat.Phone->Rounds().DeleteGame(id, /*deleteForAll=*/false, heir);
        // A finished task with an error makes FindFault accept the game both present and missing.
        // If it is present, its ledger is still checked.
        _removals.emplace(key, Task<ErrorPtr>::FromValue(Error::UnknownError())); // It goes if nobody else plays in it.
    }

    // Each phone changes a member of its own, so that the last change of each must stand in the end.
    void ChangeProfile(Seat& seat)
    {
        // Indexed by seat, so there must be at least as many members as seats, of which there are
        // four at most.
        constexpr char const* Members[] = {"Subtitle", "Description", "Url", "ContactEmail"};
        auto const member = Members[seat.Number];
        auto& user = seat.Phone->User();
        // Without a loaded profile there is nothing to change, so the turn is spent on fetching
        // it.
        if (!user.User()) {
            Note(seat, "fetches the profile");
            user.Refresh(/*forceRefresh=*/true);
            return;
        }
        auto const value = std::to_string(++_lastValue);
        Note(seat, fmt::format("{} becomes {}", member, value));
        (void)user.SetSetting(member, value, /*patchUser=*/Chance(2));
        // Overwrites the former value, as only the last one has to stand. The shared golfer may be
        // signed in on several phones, but each of them writes a different member.
        _profiles[{seat.Phone->UserId(), member}] = value;
    }

    // ---- What befalls them

    void FillDisk(Seat& seat)
    {
        Note(seat, seat.IsDiskFull ? "has room again" : "has a full disk");
        // Flips the flag and returns its old state: if the disk was full, room is made, otherwise
        // it is filled.
        if (std::exchange(seat.IsDiskFull, !seat.IsDiskFull))
            seat.Phone->MakeRoom();
        else
            seat.Phone->FillDisk();
    }

    void MoveTransfer()
    {
        auto const transfer = _network.Transfers[Pick(_network.Transfers.size())];
        auto& seat = *std::ranges::find(_seats, transfer->Sender, [](Seat const& seat) { return seat.Phone.get(); });
        // Of ten rolls, 0 loses the request before it arrives, 1 and 2 lose only the answer, 3 and
        // 4 leave an arrived request waiting, and 5 to 9 answer it.
        auto const roll = Pick(10);
        if (roll > 0)
            _network.Arrive(*transfer);
        Note(seat,
            fmt::format("{} {} {}: {}", transfer->Request.Method,
                transfer->Request.Target.substr(0, transfer->Request.Target.find('?')),
                transfer->Answer ? transfer->Answer->Status : 0,
                roll < 3       ? "lost"
                    : roll < 5 ? "held"
                               : "answered"));
        if (roll < 3)
            _network.Lose(transfer);
        else if (roll >= 5)
            _network.Answer(transfer);
        // An answer may have emptied the store, so the ledger learns at once which entries are
        // confirmed.
        Review(seat);
    }

    // A request that was given up and arrives later is beyond the promises.
    void ArriveNowOrNever(Seat const& seat)
    {
        // Decides the fate of each open request now: about half still reach the server, and the
        // rest get a 503 unless they have an answer already.
        for (auto const& transfer : _network.TransfersOf(*seat.Phone)) {
            if (Chance(2))
                _network.Arrive(*transfer);
            else if (!transfer->Answer)
                transfer->Answer = Backend::HttpAnswer{.Status = 503};
        }
    }

    void Kill(Seat& seat)
    {
        if (seat.IsDiskFull)
            FillDisk(seat); // What was never saved can't survive.
        Note(seat, "is killed");
        ArriveNowOrNever(seat);
        seat.Phone->Restart();
        seat.RefusedGames.clear();
        // Restart and Restore are both followed by this, since without a subscription no refusal
        // gets into RefusedGames, and Review couldn't excuse the entries that were refused.
        Listen(seat);
    }

    // Onto the same phone or another one, which then goes on beside the first.
    void BackUpOrRestore(Seat& seat)
    {
        // With a full disk the folder may lack edits that the ledger has, so it is neither copied
        // nor replaced.
        if (seat.IsDiskFull)
            return;
        if (_backups.empty() || Chance(2)) {
            Note(seat, "is backed up");
            auto& backup = _backups.emplace_back(Backup{.Folder = seat.Phone->CopyFolder(), .Users = seat.Users});
            for (auto const& [key, ledger] : _games) {
                for (size_t i = 0; i < ledger.Entries.size(); ++i) {
                    if (IsUnsentOn(seat, ledger.Entries[i]))
                        backup.Unsent.emplace_back(key, i);
                }
            }
            return;
        }
        Note(seat, "gets a backup");
        ArriveNowOrNever(seat);
        for (auto& [key, ledger] : _games) {
            // The restored folder replaces what this phone hadn't sent, so those entries may
            // vanish. They must be marked before Restorations goes up, after which IsUnsentOn no
            // longer recognises them.
            for (auto& entry : ledger.Entries)
                entry.IsExcused |= IsUnsentOn(seat, entry);
            // A game the server doesn't have may exist on this phone alone and go with its folder.
            if (!_network.Db().Exists(
                    "SELECT 1 FROM Games WHERE Id >= ? AND Record ->> 'Description' = ?", _firstGameId, key))
                _lost.insert(key);
        }
        // An older folder can bring a removed game back, so a removal made by now no longer proves
        // that the game stays away.
        for (auto const& removal : _removals)
            _lost.insert(removal.first);

        auto const& backup = _backups[Pick(_backups.size())];
        ++seat.Restorations;
        // The backup may come from another phone. Its users have to be able to sign in here, or
        // Heal couldn't send what the folder holds of theirs.
        for (int64_t const userId : backup.Users) {
            if (std::ranges::count(seat.Users, userId) == 0)
                seat.Users.push_back(userId);
        }
        _restored.insert(seat.Users.begin(), seat.Users.end());
        seat.Phone->Restore(backup.Folder);
        seat.RefusedGames.clear();
        Listen(seat);
        for (auto const& [key, index] : backup.Unsent) {
            auto& entries = _games.at(key).Entries;
            // A copy on purpose: what was unsent at the time of the backup now exists a second
            // time and may be sent by this phone, too. The copy gets the seat's new author number
            // and counts as unconfirmed and excused. Being a value, it also survives the growth of
            // entries.
            auto entry = entries[index];
            entry.Author = (entry.User * 10 + seat.Number) * 1000 + seat.Restorations;
            entry.IsConfirmed = false;
            entry.IsExcused = entry.IsFromBackup = true;
            entry.Replaces.clear();
            entries.push_back(std::move(entry));
        }
    }

    // The server is updated, and knows nothing of the rounds that have been played.
    void BeginNewWorld()
    {
        for (auto& seat : _seats) {
            Note(seat, "loses its server");
            // Requests meant for the former server are lost before the new one begins, so none of
            // them reaches it.
            for (auto const& transfer : _network.TransfersOf(*seat.Phone))
                _network.Lose(transfer);
            _restored.insert(seat.Users.begin(), seat.Users.end());
        }
        for (auto const& [key, ledger] : _games) {
            _lost.insert(key);
            // _lost excuses a game that is missing, while _former limits the check of one that
            // reappears to values that belong to another game.
            _former.insert(key);
        }
        _network.BeginNewWorld();
        // Ids go on from the counter: if Last is 40, the run's own games begin at 41.
        _firstGameId = _network.Db().SelectInt("SELECT Last FROM Counters WHERE Name = 'games'") + 1;
    }

    static bool IsUnsentOn(Seat const& seat, Ledger::Entry const& entry)
    {
        // Compares with the entry's own user, not the one signed in, so it finds what any user of
        // this phone has left unsent since its latest restoration.
        return !entry.IsConfirmed && entry.Author == (entry.User * 10 + seat.Number) * 1000 + seat.Restorations;
    }

    void EndSession(Seat& seat)
    {
        bool const isExpired = Chance(2);
        Note(seat, isExpired ? "expires" : "signs out");
        if (isExpired) {
            seat.Phone->Session().Clear();
        } else {
            seat.Phone->Session().LogOut();
            // Signing out may take a while, so the clock is moved on until the user is gone.
            while (seat.Phone->UserId() != 0) {
                MainLoop::AdvanceClock(4);
                seat.Phone->Settle();
            }
        }
        seat.RefusedGames.clear();
        ArriveNowOrNever(seat);
    }

    void SignIn(Seat& seat, int64_t userId)
    {
        seat.Phone->SignIn(userId);
        // Noted after signing in, so that the line shows the new user.
        Note(seat, "signs in");
    }

    // ---- The record

    Ledger::Entry& Record(Seat& seat, Game::GameEvent const& game, Cell const& cell, int value, int shown)
    {
        Note(seat, fmt::format("{} ({}): {} from {} to {}", game.Description(), game.Id(), ToText(cell), shown, value));
        auto& ledger = _games.at(game.Description());
        // Entries start out as needing the whole game. A caller that knows better changes this on
        // the returned entry.
        ledger.Add({.Cell = cell,
            .Value = value,
            .Shown = shown,
            .User = seat.Phone->UserId(),
            .Author = seat.Author(),
            .IsInNewGame = game.Id() < 0,
            .NeedsWholeGame = true});
        // To be used at once, as adding the next entry may move this one.
        return ledger.Entries.back();
    }

    void Listen(Seat& seat)
    {
        seat.Refusals = seat.Phone->Games().Sync.OnSyncRefused.Add([&](ErrorPtr const&) {
            Note(seat, "is shown a refusal");
            // A refusal is booked on the game that is open, and only if that has its real id.
            if (GameManager::Current()->Id() > 0)
                seat.RefusedGames.insert(GameManager::Current()->Description());
        });
    }

    void Review(Seat& seat)
    {
        // An entry is confirmed only by the store of the user who made it, so without a user there
        // is nothing to judge.
        if (seat.Phone->UserId() == 0)
            return;
        auto const& current = *seat.Phone->Games().Current.Get();
        for (auto& [key, ledger] : _games) {
            bool hasMarks = false, hasEdits = false;
            for (auto const& local : seat.Phone->Games().LocalEventStore.GetLocalGames()) {
                if (local->Game->Description() != key)
                    continue;
                hasMarks = true;
                hasEdits |= local->HasUnsentEdits();
                // The game is stored under a temporary id and open under its real one, so this
                // author's entries are spread over two copies, which the ledger has to know.
                if (local->Game->Id() < 0 && current.Id() > 0 && current.Description() == key)
                    ledger.SplitAuthor(seat.Author());
            }
            for (auto& entry : ledger.Entries) {
                if (entry.Author != seat.Author() || entry.IsConfirmed)
                    continue;
                // Only entries that travel with the whole game fall with its refusal. A score for
                // a player the server knows still has to arrive.
                entry.IsExcused |= entry.NeedsWholeGame && seat.RefusedGames.contains(key);
                // As long as the phone stores the game, something in it waits to be sent. Once it
                // is gone from the store, the server must have everything.
                entry.IsConfirmed = !hasMarks;
            }
            if (!hasEdits)
                seat.RefusedGames.erase(key);
        }
    }

    // ---- The end

    bool IsGone(Game::GameEvent const& game) const
    {
        if (_former.contains(game.Description()) && game.Id() > 0)
            return !_network.Db().Exists("SELECT 1 FROM Games WHERE Id = ?", game.Id());
        // Being missing on the server isn't enough. A game that nobody removed should have been
        // sent, so Heal leaves it stored and reports it.
        return _removals.contains(game.Description())
            && !_network.Db().Exists(
                "SELECT 1 FROM Games WHERE Id >= ? AND Record ->> 'Description' = ?", _firstGameId, game.Description());
    }

    void AnswerAll(Seat& seat)
    {
        seat.Phone->Settle();
        // An answer can set off new requests, so the list is fetched afresh each time. The counter
        // runs over the whole simulation, not one call, and at 1000 the loop gives up and
        // FindFault reports it.
        while (!_network.TransfersOf(*seat.Phone).empty() && ++_healingRequests < 1000) {
            _network.Answer(_network.TransfersOf(*seat.Phone).front());
            Review(seat);
        }
    }

    void SwitchUser(Seat& seat, int64_t userId)
    {
        seat.Phone->Use();
        seat.Phone->Session().Clear();
        SignIn(seat, userId);
        seat.Phone->User().Refresh(/*forceRefresh=*/true);
        AnswerAll(seat);
    }

    // Everybody signs in again. What is still stored then needs its user: to finish the set-up, or to give up a player.
    void Heal()
    {
        for (auto& seat : _seats) {
            seat.Limiter.End();
            AnswerAll(seat);
            for (int64_t const userId : seat.Users) {
                SwitchUser(seat, userId);
                auto const& store = seat.Phone->Games().LocalEventStore;
                // The task isn't awaited; its requests are answered by the next call.
                TaskUtils::Forget(seat.Phone->Rounds().SendDeletions());
                AnswerAll(seat);
                // Goes over a copy, because deleting and sending change the store's own list
                // meanwhile.
                for (auto const& local : std::vector(store.GetLocalGames())) {
                    if (IsGone(*local->Game)) { // Its golfer removes it, too.
                        seat.Phone->Rounds().DeleteGame(local->Game->Id(), /*deleteForAll=*/true, /*newCreatorId=*/0);
                        AnswerAll(seat);
                        continue;
                    }
                    // Such a game has to get through without help. It stays untouched and counts
                    // as a fault if it is still stored below.
                    if (local->Game->IsConfigured() && !local->Game->HasPlayer(Forbidden))
                        continue;
                    auto const game = GameManager::Load(local->Game);
                    GameManager::SetIsEditing(true); // Its round may have ended.
                    game->SetIsConfigured(true);
                    game->DeletePlayer(Forbidden);
                    AnswerAll(seat);
                }
                if (!store.GetLocalGames().empty())
                    _fault = fmt::format("phone {} still stores a game of user {}", seat.Number, userId);
            }
        }
    }

    std::string FindFault()
    {
        if (!_fault.empty())
            return _fault;
        // Tested before any comparison, since phones that were cut off at the limit would look as
        // if they had lost entries.
        if (_healingRequests >= 1000)
            return "the phones never stop sending";
        std::map<std::string, GameEventPtr> games;
        for (int64_t const id : _network.Db().SelectInts("SELECT Id FROM Games WHERE Id >= ?", _firstGameId)) {
            auto const game = _network.ReadGame(id);
            // Descriptions are unique within a run, so a second game with the same one means that
            // a creation was carried out twice.
            if (!games.emplace(game->Description(), game).second)
                return game->Description() + " was made twice";
        }
        for (auto const& [key, removal] : _removals) {
            // The task's value is its error, so only a task that completed without one proves the
            // removal.
            bool const isRemoved = removal.IsCompleted() && !removal.IsCancelled() && !removal.Value();
            if (isRemoved && games.contains(key) && !_lost.contains(key))
                return key + " is back after its removal";
        }
        for (auto const& [key, ledger] : _games) {
            if (_former.contains(key) && games.contains(key)) { // Some phone hadn't known its real id yet.
                if (auto const stranger = ledger.FindStranger(ReadCells(*games.at(key))); !stranger.empty())
                    return key + " has got the " + stranger + " of another game";
                continue;
            }
            // Removed on one phone and perhaps brought back by a backup, the game may exist or
            // not, and in any state.
            if (_removals.contains(key) && _lost.contains(key))
                continue;
            if (!games.contains(key) && (_removals.contains(key) || _lost.contains(key)))
                continue;
            if (!games.contains(key))
                return key + " never reached the server";
            if (auto const fault = ledger.FindFault(ReadCells(*games.at(key))); !fault.empty())
                return key + ": " + fault;
        }
        for (auto const& [cell, value] : _profiles) {
            auto const& [userId, member] = cell;
            if (_restored.contains(userId))
                continue; // An unsent change may have been lost, or have come once more.
            auto const record =
                Backend::Parse(_network.Db().SelectText("SELECT Record FROM Users WHERE Id = ?", userId));
            if (auto const stored = Backend::Text(record, member.c_str()); stored != value)
                return fmt::format("{} of user {} is {} in place of {}", member, userId, stored, value);
        }
        return {};
    }

    // Phones that are in a game when the network comes back show what the server has after a refresh.
    void CheckAgreement()
    {
        // All phones send first, since a late edit from one would change the server after another
        // had been compared.
        for (auto& seat : _seats)
            AnswerAll(seat);
        for (auto& seat : _seats) {
            seat.Phone->Use();
            auto const& key = GameManager::Current()->Description();
            if (GameManager::Current()->Id() == 0 || _removals.contains(key) || _former.contains(key))
                continue;
            // A phone that still has marks gets the whole game anew. For the others, new results
            // alone have to be enough.
            if (seat.Phone->Games().Sync.Hold(GameManager::Current())->Local()->HasMarks())
                GameManager::ForceRefreshCurrentGame();
            else
                seat.Phone->Live().Refresh(); // Whatever has crossed before, the new results complete the old ones.
            AnswerAll(seat);
            auto const game = GameManager::Current();
            // One with the forbidden player may wait for its golfer to give her up.
            bool const mayBeUnsent = game->Id() < 0 || !game->IsConfigured() || game->HasPlayer(Forbidden);
            if (!mayBeUnsent && ReadCells(*game) != ReadCells(*_network.ReadGame(game->Id())))
                _fault = fmt::format("phone {} and the server disagree", seat.Number);
        }
    }

    Network& _network;
    int _seed;
    bool _isVerbose;
    std::mt19937 _random;
    // The lowest id a game of this run can have, raised when the server starts a new world.
    int64_t _firstGameId;
    bool _areCellsShared = false;
    bool _areValuesFew = false; // Equal values try the comparisons, distinct ones tell exactly whose entry stands.
    int _lastValue = 0;
    int _healingRequests = 0;
    std::vector<Seat> _seats;
    std::map<std::string, Ledger> _games; // By description, which is unique.
    std::multimap<std::string, Task<ErrorPtr>> _removals; // By the game's description.
    std::vector<Backup> _backups;
    std::set<int64_t> _restored; // Golfers whose phone got a backup.
    std::set<std::string> _former; // Games that were made before the server's new world.
    std::set<std::string> _lost; // Games that were made or removed on a phone before it got a backup.
    std::map<std::pair<int64_t, std::string>, std::string> _profiles; // By user and member.
    std::string _fault;
};

}

TEST_CASE("No entry is lost, whatever the network does and whenever a phone is killed")
{
    int first = 1, last = 200;
    // LARK_SEEDS=7 fills only the first number, so seed 7 runs alone and prints its steps. 5-9
    // runs five seeds, and text without a number leaves 1 to 200.
    if (char const* const seeds = std::getenv("LARK_SEEDS"); seeds && std::sscanf(seeds, "%d-%d", &first, &last) == 1)
        last = first;

    Network network;
    auto const golfers = FindGolfers(network);
    for (int seed = first; seed <= last; ++seed) {
        // The simulation is a temporary, so its phones are gone before the next seed starts on the
        // same network.
        auto const fault = Simulation(network, golfers, seed, /*isVerbose=*/first == last).Run();
        CHECK_MESSAGE(fault.empty(), "LARK_SEEDS=", seed, ": ", fault);
    }
}

TEST_CASE("New results confirm a score whose own answer got lost, also in the store")
{
    Network network;
    Phone phone(network, "phone");
    phone.SignIn(1001);
    auto const game = phone.CreateGame("Saturday");
    game->SetIsConfigured(true);
    phone.Settle();
    network.AnswerAll();
    EnterScore(*game, 1001, 1, 4);
    phone.Settle();
    REQUIRE(network.Transfers.size() == 1);
    // The server takes the score, but the phone never hears of it and goes on storing it as
    // unsent.
    network.Arrive(*network.Transfers.front());
    network.Lose(network.Transfers.front());
    REQUIRE(phone.Games().LocalEventStore.GetLocalGames().size() == 1);
    phone.Live().Refresh();
    network.AnswerAll();
    CHECK(phone.Games().LocalEventStore.GetLocalGames().empty());
}

TEST_CASE("A golfer can take back a partner's correction as soon as the phone shows it, and not before")
{
    Network network;
    int64_t const boId = network.Db().SelectInt("SELECT TargetId FROM Relations WHERE IsFriend AND UserId = 1001");
    Phone ann(network, "Ann's");
    Phone bo(network, "Bo's");
    ann.SignIn(1001);
    bo.SignIn(boId);
    auto const game = ann.CreateGame("Saturday");
    game->AddPlayerToPool(Game::GameFixture::MakePlayer(boId), /*ignoreEvent=*/true);
    game->SetIsConfigured(true);
    auto const send = [&](Phone& phone) {
        phone.Settle();
        network.AnswerAll();
    };
    auto const enter = [&](Phone& phone, int hole, int strokes) {
        phone.Use();
        EnterScore(*GameManager::Current(), 1001, hole, strokes);
        send(phone);
    };
    // Ann's game needs its real id before Bo can open it by that.
    send(ann);
    bo.Use();
    (void)GameManager::LoadById(std::to_string(game->Id()), GameIdType::Event);
    send(bo);

    enum class Seen { Not, WithAnswer, WithGame };
    // On hole 1 Ann hasn't seen Bo's 6, so sending her 5 again takes nothing back and 6 stands. On
    // holes 2 and 3 the 6 has reached her phone first, with an answer or with the whole game, so
    // her 5 is a correction and stands.
    for (auto const& [hole, seen, standing] :
        {std::tuple(1, Seen::Not, 6), {2, Seen::WithAnswer, 5}, {3, Seen::WithGame, 5}}) {
        CAPTURE(hole);
        enter(ann, hole, 5);
        enter(bo, hole, 6);
        ann.Use();
        // The score on hole 18 matters only for its answer, which brings Bo's 6 along.
        if (seen == Seen::WithAnswer)
            enter(ann, 18, 4);
        if (seen == Seen::WithGame)
            GameManager::ForceRefreshCurrentGame();
        send(ann);
        auto const score = std::make_shared<Game::HoleScore>();
        score->RoundId = game->Rounds.front()->Id();
        score->HoleNumber = hole;
        score->UserId = 1001;
        score->Strokes = 5;
        // The putts give Ann something new to send even on hole 1, where her phone still shows 5
        // strokes.
        score->Putts = 2;
        game->TryAddHoleScore(score, /*ignoreEvents=*/false);
        send(ann);
        auto const kept = network.ReadGame(game->Id());
        auto const stored = std::ranges::find(kept->PlayedHoles, hole, &Game::HoleScore::HoleNumber);
        REQUIRE(stored != kept->PlayedHoles.end());
        CHECK((*stored)->Strokes == standing);
    }
}
