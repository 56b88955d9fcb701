#pragma once

#include <string>
#include <string_view>
#include <vector>

// The clubs that a measured shot can be played with. An index outside the table gives an empty text.
namespace Lark::Maps::MeasureShotClubs {

std::string_view GetClubName(int index); // In English, for the server and analytics.
std::string_view GetShortenedClub(int index);
std::string GetLocalizedClub(int index);
std::vector<std::string> GetLocalizedClubs();

}
