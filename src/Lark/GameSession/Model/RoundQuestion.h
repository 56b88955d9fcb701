#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Lark/GameSession/Model/GroupRound.h"

namespace Lark::GameSession {

// What a group is to be asked about its round. It says what it is about, so another standing is another question, and
// nobody has to forget the answer to the former one.
struct RoundQuestion {
    enum class Kind {
        None,
        WhoHasWon, // The match is all square after the last hole.
        PlayOn, // The match is decided, and the group has played none of the holes that are left.
        EndRound, // Every hole has its scores.
    };
    Kind What = Kind::None;
    int64_t Group = 0;
    int64_t Match = 0; // Its left player or team.
    std::string Standing; // "5&4", if it is about playing on.

    bool IsAboutMatch() const { return What == Kind::WhoHasWon || What == Kind::PlayOn; }
    friend bool operator==(RoundQuestion const&, RoundQuestion const&) = default;
};

// Questions that were asked. Only those are kept that are still due.
struct AskedQuestions {
    std::vector<RoundQuestion> Answered;
    std::vector<RoundQuestion> Unanswered; // Open, or dismissed.

    // After a look at another round, only those without an answer are asked again.
    void KeepDue(GroupRound const& round);
};

bool IsAllSquare(GroupRound const& round, Game::MatchplayData const& match); // After the last hole.
std::vector<RoundQuestion> GetDueQuestions(GroupRound const& round); // In the order in which they are asked.
// The first one without an answer. None also while it is open or was dismissed: it holds back the later ones.
RoundQuestion Next(GroupRound const& round, AskedQuestions const& asked);

}
