#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Lark::Backend {

// Times are Unix seconds here, and ISO 8601 texts in records: "2026-06-01T08:30:00+00:00".
int64_t UnixNow();
std::string ToIso(int64_t unixTime);
std::optional<int64_t> FromIso(std::string_view text);

}
