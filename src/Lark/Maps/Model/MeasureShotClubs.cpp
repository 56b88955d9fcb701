/*
 * Looks up the texts of golf clubs in one fixed table, where the place of an entry is the index
 * that callers pass. The lookups share At, which answers an index outside the table with an empty
 * Club, so callers need no range check of their own.
 */
#include "Lark/Maps/Model/MeasureShotClubs.h"

#include <iterator>

#include "Core/Format.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Maps::MeasureShotClubs {

namespace {

struct Club {
    std::string_view Name;
    std::string_view ShortName;
};

// Putting a club in the middle would shift the index, and with it the localization key, of each
// one after it.
constexpr Club Clubs[] = {{"Driver", "Dr"}, {"3-wood", "3w"}, {"4-wood", "4w"}, {"5-wood", "5w"}, {"6-wood", "6w"},
    {"7-wood", "7w"}, {"Hybrid <21°", "Hy<21"}, {"Hybrid ≥21°", "Hy>21"}, {"1-iron", "1i"}, {"2-iron", "2i"},
    {"3-iron", "3i"}, {"4-iron", "4i"}, {"5-iron", "5i"}, {"6-iron", "6i"}, {"7-iron", "7i"}, {"8-iron", "8i"},
    {"9-iron", "9i"}, {"PW", "Pw"}, {"GW", "Gw"}, {"SW", "Sw"}, {"LW", "Lw"}, {"Putter", "Putt"}};

Club At(int index) { return index >= 0 && index < std::ssize(Clubs) ? Clubs[index] : Club(); }

}

std::string_view GetClubName(int index) { return At(index).Name; }

std::string_view GetShortenedClub(int index) { return At(index).ShortName; }

std::string GetLocalizedClub(int index)
{
    auto const name = GetClubName(index);
    return name.empty() ? "" : Texts::ScriptLocalization::Get(Format::Text("ClubName_{0:00}", index), name);
}

std::vector<std::string> GetLocalizedClubs()
{
    std::vector<std::string> names;
    for (int index = 0; index < std::ssize(Clubs); ++index)
        names.push_back(GetLocalizedClub(index));
    return names;
}

}
