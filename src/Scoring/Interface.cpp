// The functions of ge.h. Nothing is thrown out of them, and each holds the engine for as long as it reads from it.

#include <exception>

#include "Scoring/Answers.h"
#include "Scoring/Engine.h"
#include "Scoring/Pieces.h"

using namespace Lark::Scoring;

// Answers with the result of `ask`, or with `none` without a game or when memory runs out.
template<typename T, typename Fn>
static T AskGame(T none, Fn&& ask)
{
    try {
        Engine& engine = Engine::Get();
        // The lock lasts until the answer is made, so `ask` may read the game it is handed but
        // must not keep the reference.
        auto const lock = engine.Lock();
        LoadedGame* const game = engine.GetGame();
        return game ? T(ask(*game)) : none;
    } catch (std::exception const&) {
        return none;
    }
}

// Any nonzero `primary` means slot 0 and zero means slot 1: the flag runs against the index.
static size_t GetSlot(int primary) { return primary ? 0 : 1; }

// Holes count from 1 outside and from 0 inside. A number out of range becomes -1, which the
// callers pass on to the game as it is.
static int GetHole(int number) { return number >= 1 && number <= MaxHoles ? number - 1 : -1; }

void ge_plugin_drop_game_engine(void)
{
    auto const lock = Engine::Get().Lock();
    Engine::Get().Drop();
}

void ge_plugin_configure_default(void)
{
    auto const lock = Engine::Get().Lock();
    Engine::Get().Configure();
}

InternalPluginStatusStruct* ge_plugin_get_status(void)
{
    // AskGame would give up without a game. The status is made all the same, with 0 for the event,
    // so that the engine's error can still be read.
    try {
        Engine& engine = Engine::Get();
        auto const lock = engine.Lock();
        int const eventId = engine.GetGame() ? engine.GetGame()->GetGame().EventId : 0;
        return MakeStatus(engine.IsConfigured(), eventId, engine.GetError());
    } catch (std::exception const&) {
        return nullptr;
    }
}

int32_t ge_plugin_reset(void)
{
    auto const lock = Engine::Get().Lock();
    Engine::Get().Reset();
    return 1;
}

int32_t ge_plugin_load_game_data(char const* gameXML, int32_t activeRoundId, int32_t activeGroupId)
{
    Engine& engine = Engine::Get();
    // Taken outside the try block, so that the engine is still held when the handler resets it
    // after a load that threw.
    auto const lock = engine.Lock();
    try {
        return engine.Load(gameXML ? gameXML : "", activeRoundId, activeGroupId);
    } catch (std::exception const&) {
        engine.Reset();
        return 0;
    }
}

LeaderboardStruct* ge_plugin_get_leaderboard(int32_t primary)
{
    return AskGame<LeaderboardStruct*>(nullptr, [slot = GetSlot(primary)](LoadedGame& game) {
        return MakeLeaderboard(game.GetGame(), slot, game.GetBoard(slot));
    });
}

void ge_plugin_free_leaderboard_struct(void const* lbStruct) { Pieces::Free(lbStruct); }

ExtraGameLeaderboardStruct* ge_plugin_get_extra_game_leaderboard(void)
{
    return AskGame<ExtraGameLeaderboardStruct*>(
        nullptr, [](LoadedGame& game) { return MakeExtraGameLeaderboard(game.GetBoard(0), game.GetBoard(1)); });
}

void ge_plugin_free_c_allocated_memory(void const* pointer) { Pieces::Free(pointer); }

int32_t ge_plugin_get_playing_hcp_for_player(int32_t userId, float hcp, int32_t teebox, int32_t primary)
{
    return AskGame(0, [=](LoadedGame& game) {
        // Handicaps have the opposite sign outside, so it is turned on the way in and again on the
        // way out: -12.7 goes in as 127000.
        return -game.GetPlayingHandicap(userId, -ToDecimal(double(hcp)), teebox, GetSlot(primary));
    });
}

// Works from its arguments alone, without lock or game. Under rule 2, hcp -18, cr 73.5, slope 125
// and par 72 give 45000000 parts from the slope and 3390000 from the rating; at 2260000 parts a
// stroke that is 21.4, so the answer is -21.
int32_t ge_plugin_get_playing_hcp(int32_t par, int32_t rule, double minCr, double hcp, double cr, int32_t slope)
{
    // No eighteen holes have a par as low as this.
    constexpr int LowestParOfEighteen = 44;
    constexpr int HighestPar = 999;
    CourseTerms terms;
    terms.Rule = rule >= 0 && rule <= int(SlopeRule::WHS_PHCP) ? SlopeRule(rule) : SlopeRule::WHS;
    terms.NineHoles = par > 0 && par < LowestParOfEighteen;
    terms.ParOfNine = par;
    // Par 36 means nine holes and is doubled to 72. A par out of range becomes 0, not known; the
    // rating then adds nothing, except under the US rule, which compares it with `minCr`.
    terms.ParOfEighteen = par < 0 || par > HighestPar ? 0 : terms.NineHoles ? 2 * par : par;
    terms.LowestCourseRating = ToDecimal(minCr);
    return -GetPlayingHandicap(GetCourseHandicap(-ToDecimal(hcp), {ToDecimal(cr), slope}, terms), 100);
}

int32_t ge_plugin_get_advance_for_hole(int32_t userId, int32_t holeNumber)
{
    return AskGame(0, [=](LoadedGame& game) { return game.GetStrokesReceived(userId, GetHole(holeNumber)); });
}

int32_t ge_plugin_get_topar(int32_t userId)
{
    return AskGame(GE_NO_TOPAR, [=](LoadedGame& game) { return game.GetToPar(userId).value_or(GE_NO_TOPAR); });
}

int32_t ge_plugin_get_skins_won_for_player(int32_t userId)
{
    return AskGame(0, [=](LoadedGame& game) { return game.GetSkinsWon(userId); });
}

int32_t ge_plugin_get_skins_carry_over(int32_t groupId)
{
    // One more than the skins carried, so that 0 can mean there is no count: none carried gives 1,
    // two give 3.
    return AskGame(0, [=](LoadedGame& game) { return game.GetCarriedSkins(groupId).value_or(-1) + 1; });
}

int32_t ge_plugin_get_duplicate_multiplier(int32_t playerId, int32_t holeNumber)
{
    return AskGame(0, [=](LoadedGame& game) { return game.GetMultiplier(playerId, GetHole(holeNumber)); });
}

char const* ge_plugin_get_result(int32_t playerId, int32_t holeNumber, int32_t primary)
{
    return AskGame<char const*>(nullptr, [=](LoadedGame& game) -> char const* {
        auto const result = game.GetResult(playerId, GetHole(holeNumber), GetSlot(primary));
        return result ? MakeText(*result) : nullptr;
    });
}
