/*
 * Judges a challenge against the device clock, formats its progress, and filters and sorts lists
 * of challenges. The list functions take their list by value and return it, so they can be chained
 * from All() without changing the map or a list that the caller keeps. Lists and map share the
 * same Challenge objects through pointers, so a change to a challenge shows in all of them. The
 * tables at the end list the fields of the records.
 */
#include "Lark/Achievements/Model/Challenge.h"

#include <algorithm>
#include <tuple>

#include "Core/MemberTable.h"
#include "Device/Clock.h"

namespace Lark::Achievements {

// A challenge still runs at the exact moment of EndTime. The clock is read on each call, so the
// answer can change between two calls.
bool Challenge::HasEnded() const { return Device::Clock::Get().UtcNow() > EndTime; }

// At exactly seven days after the start it is no longer new. A start that is still to come gives a
// negative span and so counts as new.
bool Challenge::IsConsideredNew() const { return Device::Clock::Get().UtcNow() - StartTime < TimeSpan::FromDays(7); }

// Score and target are made bold separately and the slash stays outside the tags: 4 of 10 with
// only the score in bold gives "<b>4</b>/10". With a target of 0 the slash goes too, and
// boldTarget has no effect.
std::string Challenge::GetProgressText(bool boldScore, bool boldTarget) const
{
    auto const show = [](int number, bool isBold) {
        return isBold ? "<b>" + std::to_string(number) + "</b>" : std::to_string(number);
    };
    return show(Score, boldScore) + (TargetScore == 0 ? "" : "/" + show(TargetScore, boldTarget));
}

namespace ChallengeExtensions {

namespace {

// Keeps the order of what remains, so filters can also run after a sort. Every pointer is
// dereferenced, so the list must not contain null. The test is a plain function pointer, which
// accepts only lambdas that capture nothing.
ChallengeList Where(ChallengeList challenges, bool (*isWanted)(Challenge const&))
{
    std::erase_if(challenges, [isWanted](ChallengePtr const& challenge) { return !isWanted(*challenge); });
    return challenges;
}

}

// The map is sorted by its key, so the list starts out in ascending order of id.
ChallengeList All(ChallengesById const& challenges)
{
    ChallengeList list;
    for (auto const& [id, challenge] : challenges)
        list.push_back(challenge);
    return list;
}

// Active() and NotActive() each read the clock anew for every challenge. One that ends between the
// two calls can turn up in both lists or in neither, depending on which call comes first.
ChallengeList Active(ChallengeList challenges)
{
    return Where(std::move(challenges), [](Challenge const& it) { return !it.HasEnded(); });
}

ChallengeList NotActive(ChallengeList challenges)
{
    return Where(std::move(challenges), [](Challenge const& it) { return it.HasEnded(); });
}

ChallengeList Joined(ChallengeList challenges)
{
    return Where(std::move(challenges), [](Challenge const& it) { return it.HasJoined; });
}

ChallengeList NotJoined(ChallengeList challenges)
{
    return Where(std::move(challenges), [](Challenge const& it) { return !it.HasJoined; });
}

ChallengeList Seen(ChallengeList challenges)
{
    return Where(std::move(challenges), [](Challenge const& it) { return it.HasSeen; });
}

ChallengeList NotSeen(ChallengeList challenges)
{
    return Where(std::move(challenges), [](Challenge const& it) { return !it.HasSeen; });
}

ChallengeList NotHidden(ChallengeList challenges)
{
    return Where(std::move(challenges), [](Challenge const& it) { return !it.IsHidden || it.HasJoined; });
}

ChallengeList OrderByDescStartTime(ChallengeList challenges)
{
    // The sort is stable, so challenges with equal start and end keep the order they came in,
    // which is by id if the list comes from All().
    std::ranges::stable_sort(challenges, [](ChallengePtr const& a, ChallengePtr const& b) {
        // Swapping a and b within a pair reverses that key: the start times are swapped and so
        // descend, while the end times ascend. A start on the 5th goes before one on the 1st, and
        // of two that start on the 5th the one ending on the 10th goes before the one ending on
        // the 20th.
        return std::tie(b->StartTime, a->EndTime) < std::tie(a->StartTime, b->EndTime);
    });
    return challenges;
}

ChallengeList OrderByDescEndTime(ChallengeList challenges)
{
    std::ranges::stable_sort(challenges, [](ChallengePtr const& a, ChallengePtr const& b) {
        // The same trick with the keys exchanged: the latest end comes first, and for equal ends
        // the earliest start.
        return std::tie(b->EndTime, a->StartTime) < std::tie(a->EndTime, b->StartTime);
    });
    return challenges;
}

}

MemberTable const& Unit::Members()
{
    static auto const table = MemberTable::Of<Unit>({
        Field<&Unit::Id>(),
        Field<&Unit::Name>(),
        Field<&Unit::Description>(),
        Field<&Unit::StatValue>(),
        Field<&Unit::LeaderboardHeaderScore>(),
    });
    return table;
}

MemberTable const& ChallengeCourseData::Members()
{
    static auto const table = MemberTable::Of<ChallengeCourseData>({
        Field<&ChallengeCourseData::CourseId>(),
        Field<&ChallengeCourseData::CourseName>(),
        Field<&ChallengeCourseData::ClubName>(),
        Field<&ChallengeCourseData::Eclectic>(),
    });
    return table;
}

MemberTable const& OptInfo::Members()
{
    static auto const table = MemberTable::Of<OptInfo>({
        Field<&OptInfo::Text>(),
        Field<&OptInfo::ImageUrl>(),
        Field<&OptInfo::LogoImageUrl>(),
    });
    return table;
}

MemberTable const& DescriptionSection::Members()
{
    static auto const table = MemberTable::Of<DescriptionSection>({
        Field<&DescriptionSection::Header>(),
        Field<&DescriptionSection::Text>(),
    });
    return table;
}

MemberTable const& GameFormatDetails::Members()
{
    static auto const table = MemberTable::Of<GameFormatDetails>({
        Field<&GameFormatDetails::Id>(),
        Field<&GameFormatDetails::BadgeImageURL>(),
    });
    return table;
}

MemberTable const& PrizeInfo::Members()
{
    static auto const table = MemberTable::Of<PrizeInfo>({
        Field<&PrizeInfo::Text>(),
    });
    return table;
}

// PrizeInfo is the optional member here, not the struct of the same name, which is why the header
// qualifies the type.
MemberTable const& ChallengeDetails::Members()
{
    static auto const table = MemberTable::Of<ChallengeDetails>({
        Field<&ChallengeDetails::DescriptionSections>(),
        Field<&ChallengeDetails::GameFormats>(),
        Field<&ChallengeDetails::PrizeInfo>(),
    });
    return table;
}

// Answers such as HasEnded() and HasCompleted() have no entry, because they are worked out from
// EndTime and ProgressPercentage whenever they are asked for. A new field of Challenge needs a
// line here to be part of the table.
MemberTable const& Challenge::Members()
{
    static auto const table = MemberTable::Of<Challenge>({
        Field<&Challenge::Id>(),
        Field<&Challenge::Name>(),
        Field<&Challenge::Subtitle>(),
        Field<&Challenge::StartTime>(),
        Field<&Challenge::EndTime>(),
        Field<&Challenge::HasSeen>(),
        Field<&Challenge::HasJoined>(),
        Field<&Challenge::IsHidden>(),
        Field<&Challenge::CannotJoin>(),
        Field<&Challenge::ParticipantCount>(),
        Field<&Challenge::LogoImageUrl>(),
        Field<&Challenge::HighlightImageUrl>(),
        Field<&Challenge::CoverImageUrl>(),
        Field<&Challenge::BannerImageUrl>(),
        Field<&Challenge::Unit>(),
        Field<&Challenge::ShortDescription>(),
        Field<&Challenge::Description>(),
        Field<&Challenge::ProgressPercentage>(),
        Field<&Challenge::Score>(),
        Field<&Challenge::TargetScore>(),
        Field<&Challenge::ZeroValue>(),
        Field<&Challenge::VideoThumbnailUrl>(),
        Field<&Challenge::VideoUrl>(),
        Field<&Challenge::MediaDescription>(),
        Field<&Challenge::RoundCount>(),
        Field<&Challenge::TargetCourse>(),
        Field<&Challenge::Details>(),
        Field<&Challenge::OptIn>(),
        Field<&Challenge::OptOut>(),
    });
    return table;
}

// Challenge is named as the base, so only the fields that RoundProgress adds are listed. Ended is
// a stored value and separate from the inherited HasEnded(), which asks the clock.
MemberTable const& RoundProgress::Members()
{
    static auto const table = MemberTable::Of<RoundProgress, Challenge>({
        Field<&RoundProgress::RoundId>(),
        Field<&RoundProgress::RoundScoreProgress>(),
        Field<&RoundProgress::Ended>(),
        Field<&RoundProgress::UserId>(),
    });
    return table;
}

}
