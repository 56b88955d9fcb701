#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Lark::App {

// Why a step can't be done. Empty when it has been done.
using Failure = std::string;

// Something on the screen.
struct Place {
    std::string Text;
    bool IsText = false; // Otherwise the name of a node.
    std::size_t Index = 0; // Which of several.
};

// One line of a script: a verb and its arguments. Each Take consumes the next argument if it is of that kind.
class Step {
public:
    // None when a quotation mark is missing. An empty line or a comment has an empty verb.
    static std::optional<Step> Parse(std::string_view line);

    std::string const& Verb() const { return _verb; }
    bool IsAtEnd() const { return _next == _words.size(); }

    bool Take(std::string_view keyword);
    std::optional<std::string> TakeText(); // With or without quotation marks.
    std::optional<double> TakeNumber();
    std::optional<Place> TakePlace();

private:
    struct Word {
        std::string Text;
        bool IsQuoted = false;
    };

    std::string _verb;
    std::vector<Word> _words;
    std::size_t _next = 0;
};

}
