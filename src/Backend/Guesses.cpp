#include "Backend/Guesses.h"

#include "Backend/Api.h"
#include "Backend/Time.h"

namespace Lark::Backend {

bool Guesses::Check(std::string const& subject, std::function<bool()> const& isRight)
{
    constexpr int MostWrong = 10;
    constexpr size_t MostSubjects = 10'000;
    int64_t const now = UnixNow();
    if (auto const found = _minutes.find(subject); found != _minutes.end()) {
        if (now < found->second.Start || now >= found->second.Start + 60)
            _minutes.erase(found);
        else if (found->second.WrongCount >= MostWrong)
            throw Refusal(429, 10001, -1, "Too many wrong attempts. Try again in a minute");
    }
    if (isRight())
        return true;
    if (_minutes.size() >= MostSubjects)
        _minutes.clear();
    ++_minutes.try_emplace(subject, Minute{.Start = now}).first->second.WrongCount;
    return false;
}

}
