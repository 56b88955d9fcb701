/*
 * Works out which questions a group's round calls for now, and which of them to put to the user
 * next. The due ones are derived afresh from the scores and matches at each call; only what was
 * asked before is kept, in AskedQuestions. KeepDue drops from it what is no longer due, so that a
 * question can come up again if its cause returns, and Next picks from the rest.
 */
#include "Lark/GameSession/Model/RoundQuestion.h"

#include <algorithm>

#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/GameSession/Model/ScoringUnits.h"

namespace Lark::GameSession {

using namespace Game;

namespace {

bool Contains(std::vector<RoundQuestion> const& questions, RoundQuestion const& question)
{
    return std::ranges::find(questions, question) != questions.end();
}

// Whether the group has gone on after the hole that decided the match, or has stopped there. Then some phone was answered.
bool HasGoneOn(GroupRound const& round, MatchplayData const& match)
{
    auto const unneeded = round.UnneededHoles(match);
    return std::ranges::any_of(round.UnitsOf(match), [&](int64_t id) {
        return std::ranges::any_of(round.Event->GetHoleScoresByUserId(round.Round->Id(), id),
            [&](auto const& score) { return unneeded.contains(score->HoleNumber); });
    });
}

}

bool IsAllSquare(GroupRound const& round, MatchplayData const& match)
{
    // The group's last hole depends on the group, so it needn't be the highest number. Without a
    // standing there the match doesn't count as all square.
    auto const lastHole = match.GetHole(GroupUtils::GetLastHoleForGroup(*round.Event, round.Group));
    return match.IsEnded && lastHole && !lastHole->Standing.empty() && lastHole->Leader == MatchPlayWinner::Tied;
}

std::vector<RoundQuestion> GetDueQuestions(GroupRound const& round)
{
    using enum RoundQuestion::Kind;
    if (!round.IsValid())
        return {};
    auto const groupId = round.Group->Id();
    bool const isComplete = round.IsComplete();
    if (round.IsClosed()) { // A partner or the organiser has ended it, but can't send the golfer's handicap card.
        bool const owesCard = round.Group->GetPlayer(round.UserId).HcpStatus == Handicaps::WHSRoundStatus::MARKED;
        return isComplete && owesCard ? std::vector{RoundQuestion{EndRound, groupId}} : std::vector<RoundQuestion>();
    }
    std::vector<RoundQuestion> due;
    for (auto const& match : round.GroupMatches()) {
        // The two branches exclude each other: who has won is asked once every score is in, and
        // whether to play on only while some are missing.
        if (isComplete && IsAllSquare(round, *match) && !IsDecidedByHand(*round.Event, round.Round->Id(), *match))
            due.push_back({WhoHasWon, groupId, match->LeftPlayerId, {}});
        else if (!isComplete && HasEndedEarly(*match) && !HasGoneOn(round, *match))
            due.push_back({PlayOn, groupId, match->LeftPlayerId, match->WinScore});
    }
    // Added after the matches' questions, so Next comes to it once those are answered.
    if (isComplete)
        due.push_back({EndRound, groupId});
    return due;
}

void AskedQuestions::KeepDue(GroupRound const& round)
{
    if (Answered.empty() && Unanswered.empty())
        return;
    auto const due = GetDueQuestions(round);
    // For an invalid round nothing is due and the id is 0: the unanswered questions all go, while
    // answers given for other groups stay.
    auto const groupId = round.IsValid() ? round.Group->Id() : 0;
    std::erase_if(Unanswered, [&](RoundQuestion const& question) { return !Contains(due, question); });
    std::erase_if(
        Answered, [&](RoundQuestion const& question) { return question.Group == groupId && !Contains(due, question); });
}

RoundQuestion Next(GroupRound const& round, AskedQuestions const& asked)
{
    for (auto const& question : GetDueQuestions(round)) {
        // The first question without an answer decides. If it was already put and left open, an
        // empty question is returned instead of the following one: with WhoHasWon left open,
        // EndRound has to wait.
        if (!Contains(asked.Answered, question))
            return Contains(asked.Unanswered, question) ? RoundQuestion() : question;
    }
    return {};
}

}
