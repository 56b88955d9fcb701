#pragma once

#include <compare>
#include <string>
#include <string_view>
#include <vector>

namespace Lark {

// A dotted version number. A text that isn't one makes a zero version, which is below all others, also below "0".
class SemVer {
public:
    SemVer() = default;
    explicit SemVer(std::string_view text);

    bool IsZero() const { return _isZero; }
    std::vector<int> const& GetParts() const { return _parts; }
    std::string ToString() const;

    // Missing parts count as 0: "1.0" equals "1".
    friend std::strong_ordering operator<=>(SemVer const& left, SemVer const& right);
    friend bool operator==(SemVer const& left, SemVer const& right) { return (left <=> right) == 0; }

private:
    std::vector<int> _parts = {0};
    bool _isZero = true;
};

}
