#pragma once

#include "Scoring/Contest.h"

namespace Lark::Scoring {

// Adds up the cards, puts them in order and gives them their positions.
void RankCards(Contest& contest);

// The result of all rounds of an event. A player who missed a round, or has no score for one, has no total.
bool HasTotal(Card const& card);
int GetTotalToPar(Card const& card);

// "3", or "t3" when others are there too.
std::string GetPositionText(int position, bool isShared);

// Whether a status says so. Its other texts mean that somebody has left.
bool IsDisqualified(std::string const& status);

// "E", "+3", "-2".
std::string ToParText(int toPar);

}
