#pragma once

#include <string>

#include "Core/Record.h"

namespace Lark {

// The time zone of a club.
struct Timezone {
    std::string Name; // As the time-zone database has it. Blank: UTC.
    int Offset = 0;   // For unknown names: hours and minutes in one number, 200 for +02:00, -330 for -03:30.

    friend bool operator==(Timezone const&, Timezone const&) = default;

    static MemberTable const& Members();
};

}
