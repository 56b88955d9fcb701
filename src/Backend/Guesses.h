#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace Lark::Backend {

// Slows down who guesses passwords and codes. Kept in memory: a refused call leaves nothing in the database.
class Guesses {
public:
    // Whether the guess about `subject` is right. After ten wrong ones within a minute, the rest of the minute has no more.
    bool Check(std::string const& subject, std::function<bool()> const& isRight);

private:
    struct Minute {
        int64_t Start = 0;
        int WrongCount = 0;
    };
    std::map<std::string, Minute> _minutes;
};

}
