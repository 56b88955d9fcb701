#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"
#include "Lark/Courses/Model/CountryObject.h"
#include "Lark/Courses/Model/SlopeRule.h"

namespace Lark::Storage {

class AppData;

}

namespace Lark::Courses {

// Ids of countries, as the handicap providers write them.
namespace CountryConstants {

inline constexpr char Finland[] = "73";
inline constexpr char Sweden[] = "204";
inline constexpr char Spain[] = "196";
inline constexpr char Iceland[] = "99";
inline constexpr char Denmark[] = "58";

}

// The list of countries, fetched once per run. Until then it serves the list saved by the previous run.
class CountryAPI final : public IAppService, public Trackable {
public:
    // Starts fetching, and retries until it succeeds.
    CountryAPI(Storage::AppData& appData, TimeSpan retryRate);

    static std::span<int64_t const> EEACountryIds(); // The European Economic Area.

    std::vector<CountryObject> const& CountryList(); // Empty until the first fetch has ever succeeded.
    void SetCountryList(std::vector<CountryObject> countries);
    std::optional<CountryObject> CountryById(int64_t countryId);
    SlopeRule SlopeRuleByCountryId(int64_t countryId); // WHS for an unknown country.

private:
    Task<> Fetch();

    Storage::AppData& _appData;
    TimeSpan _retryRate;
    std::optional<std::vector<CountryObject>> _countryList; // Loaded on first use.
};

}
