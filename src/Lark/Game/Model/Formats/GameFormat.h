/*
 * Gives each game format a fixed number that the code compares ids with. The same numbers are what
 * GameFormatSettings looks up in the formats it loads, so a changed value no longer finds its
 * entry. They are plain 64-bit integers, so an id without a constant here can be passed around
 * too.
 */
#pragma once

#include <cstdint>

// The ids of the game formats.
namespace Lark::Game::GameFormat {

// GameFormatSettings::IsSet counts this one and NoSide as not set.
inline constexpr int64_t Undefined = 0;
// Differs from Undefined in that GetSideGamesForFormat looks it up like a format and puts it first
// among the side games.
inline constexpr int64_t NoSide = 1;
inline constexpr int64_t StrokePlayIndividual = 2;
inline constexpr int64_t StablefordIndividual = 3;
inline constexpr int64_t StrokePlayBetterBall = 4;
inline constexpr int64_t StrokePlayBestBall = 5;
inline constexpr int64_t StrokePlayRudev = 6;
inline constexpr int64_t StablefordBestBall = 7;
inline constexpr int64_t StrokePlayScramble = 8;
inline constexpr int64_t StablefordIndividualDuplicate = 9;
inline constexpr int64_t StrokePlayScramble2Man = 11;
inline constexpr int64_t StablefordScrambleDuplicate = 12;
inline constexpr int64_t StrokePlaySkins = 13;
inline constexpr int64_t StrokePlayLowScratchNet = 14;
inline constexpr int64_t StablefordBetterBall = 15;
inline constexpr int64_t StablefordGreensome = 16;
inline constexpr int64_t StrokePlayGreensome = 17;
inline constexpr int64_t StablefordFoursome = 18;
inline constexpr int64_t StrokePlayFoursome = 19;
inline constexpr int64_t IrishRumbleBestBall = 20;
inline constexpr int64_t TeamParIsYourFriend = 21;
inline constexpr int64_t StrokePlayCollege = 22;
inline constexpr int64_t MatchPlayIndividual = 23;
inline constexpr int64_t MatchPlayBetterBall = 24;
inline constexpr int64_t MatchPlayScramble = 25;
inline constexpr int64_t MatchPlayGreensome = 27;
inline constexpr int64_t MatchPlayFoursome = 28;

}
