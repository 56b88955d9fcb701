#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Record.h"
#include "Lark/Api/Model/User.h"

namespace Lark::Social {

namespace ReactionTypes {

constexpr char Like[] = "like";
constexpr char Clap[] = "clap";
constexpr char Lit[] = "lit";
constexpr char Heart[] = "heart";
constexpr char Laugh[] = "laugh";
constexpr char Monkey[] = "monkey";
constexpr char Poop[] = "poop";

std::string EmojiOf(std::string_view type); // Empty for an unknown type.

}

struct AggregateData {
    int64_t Count = 0;

    static MemberTable const& Members();
};

struct AggregateViewer {
    int64_t Id = 0;
    std::vector<std::string> Reactions;

    static MemberTable const& Members();
};

// The totals of the reactions to a player, team or group in a round.
struct Aggregate {
    std::string Key;
    std::map<std::string, AggregateData> Reactions; // By type.
    AggregateViewer Viewer; // The signed-in user's own.

    static MemberTable const& Members();
};

// Somebody who has reacted. Lists show the first of the types.
struct Reactor : Api::User {
    std::vector<std::string> Reactions;

    static MemberTable const& Members();
};

}
