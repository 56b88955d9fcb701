/*
 * Turns the engine's C answers into values that own their texts and lists, so that tests can
 * compare them freely. A getter asks the engine, walks the lists node by node, copies what it
 * needs and gives back the nodes, the texts and finally the outer struct. TakeText and TakeList
 * pair copying with giving back, so a pointer may pass through them once.
 */
#include "Scoring/Answer.h"

#include <stdexcept>

namespace Lark::Scoring {

static std::string TakeText(char const* text, char const* none = "none")
{
    std::string const copy = text ? text : none;
    ge_plugin_free_c_allocated_memory(text);
    return copy;
}

template<typename Node, typename Fn>
static void TakeList(Node* node, Fn&& take)
{
    // The successor is read before the node goes back, because its memory may not be touched
    // afterwards. The callback runs first and has to take the texts and inner lists of the value.
    while (node) {
        take(node->value);
        Node* const next = node->next;
        ge_plugin_free_c_allocated_memory(node);
        node = next;
    }
}

BoardAnswer GetBoard(bool isPrimary)
{
    BoardAnswer board;
    LeaderboardStruct* const answer = ge_plugin_get_leaderboard(isPrimary);
    if (!answer)
        return board;
    board.IsGiven = true;
    TakeList(answer->players, [&](ScorecardStruct const& value) {
        // The copied struct still holds the engine's pointers, which go back in the next lines:
        // read texts and holes from the card's own members, and just numbers and flags from the
        // struct.
        CardAnswer card{value};
        card.Position = TakeText(value.position);
        card.Score = TakeText(value.score);
        card.ToPar = TakeText(value.activeToPar);
        card.TotalToPar = TakeText(value.totalToPar);
        card.Thru = TakeText(value.thru);
        TakeList(value.holes, [&](ScorecardHoleStruct const& hole) { card.Holes.push_back(hole); });
        board.Cards.push_back(std::move(card));
    });
    TakeList(answer->matchUps, [&](LeaderboardMatchPlayStruct const& value) {
        MatchAnswer match{value};
        match.Thru = TakeText(value.thru);
        match.Score = TakeText(value.winnerScore);
        TakeList(value.scorecard.holes,
            [&](MatchplayHoleStruct const& hole) { match.Holes.push_back({hole, TakeText(hole.standing, "-")}); });
        board.Matches.push_back(std::move(match));
    });
    ge_plugin_free_leaderboard_struct(answer->lbStruct);
    ge_plugin_free_c_allocated_memory(answer);
    return board;
}

CardAnswer const& BoardAnswer::GetCard(int id) const
{
    for (CardAnswer const& card : Cards) {
        if (card.playerId == id)
            return card;
    }
    throw std::out_of_range("There is no card of " + std::to_string(id));
}

std::vector<PaymentAnswer> GetPayments(bool isPrimary)
{
    std::vector<PaymentAnswer> payments;
    ExtraGameLeaderboardStruct* const answer = ge_plugin_get_extra_game_leaderboard();
    if (!answer)
        return payments;
    auto const take = [&](bool isWanted) {
        return [&payments, isWanted](ExtraGamePlayerStruct const& player) {
            std::string const position = TakeText(player.position);
            if (isWanted)
                payments.push_back({player.playerId, position, player.totalPoints});
        };
    };
    // Both lists are walked so that both go back to the engine, though one is kept: for the side
    // game, take(false) drops the primary players and take(true) keeps the others.
    TakeList(answer->primary, take(isPrimary));
    TakeList(answer->side, take(!isPrimary));
    ge_plugin_free_c_allocated_memory(answer);
    return payments;
}

StatusAnswer GetStatus()
{
    InternalPluginStatusStruct* const answer = ge_plugin_get_status();
    StatusAnswer const status{
        TakeText(answer->version), TakeText(answer->error, ""), answer->isConfigured, answer->activeEventId};
    ge_plugin_free_c_allocated_memory(answer);
    return status;
}

std::string GetResult(int id, int hole, bool isPrimary) { return TakeText(ge_plugin_get_result(id, hole, isPrimary)); }

}
