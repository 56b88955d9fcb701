#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Game/Model/HoleScore.h"

namespace Lark::Achievements {

// What the score of a challenge counts.
struct Unit {
    int64_t Id = 0;
    std::string Name;
    std::string Description; // Shown after the progress.
    std::string StatValue; // With "eclectic" and "eclectic_course" it comes from a card of best scores.
    std::string LeaderboardHeaderScore;

    static MemberTable const& Members();
};

struct ChallengeCourseData {
    int64_t CourseId = 0;
    std::string CourseName;
    std::string ClubName;
    std::vector<Game::EclecticHole> Eclectic; // The golfer's best score on each hole.

    static MemberTable const& Members();
};

// What a golfer confirms to join or to leave.
struct OptInfo {
    std::string Text;
    std::string ImageUrl;
    std::string LogoImageUrl;

    static MemberTable const& Members();
};

struct DescriptionSection {
    std::string Header; // A term, or else the text itself.
    std::string Text;

    static MemberTable const& Members();
};

struct GameFormatDetails {
    int Id = 0;
    std::string BadgeImageURL;

    static MemberTable const& Members();
};

struct PrizeInfo {
    std::string Text;

    static MemberTable const& Members();
};

struct ChallengeDetails {
    std::vector<DescriptionSection> DescriptionSections;
    std::vector<GameFormatDetails> GameFormats;
    std::optional<Achievements::PrizeInfo> PrizeInfo;

    static MemberTable const& Members();
};

// A goal for a period of time, with the signed-in golfer's progress. The server works out all figures.
struct Challenge {
    std::string Id;
    std::string Name;
    std::string Subtitle;
    DateTime StartTime;
    DateTime EndTime;
    bool HasSeen = false;
    bool HasJoined = false;
    bool IsHidden = false; // From those who haven't joined.
    bool CannotJoin = false;
    int ParticipantCount = 0;
    std::string LogoImageUrl;
    std::string HighlightImageUrl;
    std::string CoverImageUrl;
    std::string BannerImageUrl;
    Achievements::Unit Unit;
    std::string ShortDescription;
    std::string Description;
    float ProgressPercentage = 0;
    int Score = 0;
    int TargetScore = 0; // 0 when there is no target.
    std::string ZeroValue; // What the leaderboard shows for a score of 0.
    std::string VideoThumbnailUrl;
    std::string VideoUrl;
    std::string MediaDescription; // A term.
    int RoundCount = 0;
    std::optional<ChallengeCourseData> TargetCourse;
    ChallengeDetails Details;
    std::optional<OptInfo> OptIn;
    std::optional<OptInfo> OptOut;

    bool HasMedia() const { return !MediaDescription.empty() || !VideoThumbnailUrl.empty() || !VideoUrl.empty(); }
    bool HasCompleted() const { return ProgressPercentage >= 100; }
    bool HasEnded() const;
    bool IsConsideredNew() const; // In its first week.
    std::string const& GetCoverUrl() const { return BannerImageUrl.empty() ? CoverImageUrl : BannerImageUrl; }
    std::string GetProgressText(bool boldScore, bool boldTarget) const; // "4/10", or "4" without a target.

    static MemberTable const& Members();
};
using ChallengePtr = std::shared_ptr<Challenge>;
using ChallengeList = std::vector<ChallengePtr>;
using ChallengesById = std::map<std::string, ChallengePtr>;

// What one finished round has done for a challenge.
struct RoundProgress : Challenge {
    int64_t RoundId = 0;
    int RoundScoreProgress = 0; // The part of Score that comes from this round.
    bool Ended = false;
    int64_t UserId = 0;

    static MemberTable const& Members();
};

// Filters and orders: OrderByDescStartTime(Joined(Active(All(api.Challenges())))).
namespace ChallengeExtensions {

ChallengeList All(ChallengesById const& challenges);
ChallengeList Active(ChallengeList challenges);
ChallengeList NotActive(ChallengeList challenges);
ChallengeList Joined(ChallengeList challenges);
ChallengeList NotJoined(ChallengeList challenges);
ChallengeList Seen(ChallengeList challenges);
ChallengeList NotSeen(ChallengeList challenges);
ChallengeList NotHidden(ChallengeList challenges); // Keeps hidden ones that the golfer has joined.
ChallengeList OrderByDescStartTime(ChallengeList challenges); // Then the earliest end first.
ChallengeList OrderByDescEndTime(ChallengeList challenges); // Then the earliest start first.

}

}
