/*
 * Keeps the list of countries in memory and in AppData. The constructor starts Fetch, which asks
 * the server until a list comes and passes it to SetCountryList. The lookups all go through
 * CountryList, which reads the saved list if nothing has been set before.
 */
#include "Lark/Courses/Services/CountryAPI.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Courses {

namespace {

constexpr char StorageKey[] = "CountryData";

}

CountryAPI::CountryAPI(Storage::AppData& appData, TimeSpan retryRate) : _appData(appData), _retryRate(retryRate)
{
    TaskUtils::Forget(Fetch());
}

std::span<int64_t const> CountryAPI::EEACountryIds()
{
    // Not in ascending order (191 stands before 190), so a binary search would miss ids.
    static constexpr int64_t ids[]{14, 21, 33, 54, 56, 57, 58, 68, 73, 74, 81, 84, 98, 99, 104, 106, 118, 123, 124, 125,
        133, 151, 161, 171, 172, 176, 191, 190, 196, 204};
    return ids;
}

Task<> CountryAPI::Fetch()
{
    std::optional<APILogging> logging; // Of a device without a network the log tells once.
    while (true) {
        auto const request = Api::APIRequest::New(Api::HTTPMethod::GET, "countries", 2, logging);
        auto const countries = co_await request.Do<std::optional<std::vector<CountryObject>>>();
        // A missing list leads to another try after _retryRate. An empty list counts as an answer
        // and ends the loop.
        if (countries.Value()) {
            SetCountryList(*countries.Value());
            co_return;
        }
        logging = APILogging::None;
        co_await TaskUtils::SafeDelay(_retryRate);
    }
}

std::vector<CountryObject> const& CountryAPI::CountryList()
{
    // Once SetCountryList has run, the saved list isn't read any more.
    if (!_countryList)
        _countryList = _appData.Get<std::vector<CountryObject>>(StorageKey);
    return *_countryList;
}

void CountryAPI::SetCountryList(std::vector<CountryObject> countries)
{
    // Elements reached through CountryList() before this are gone afterwards, so copy what must
    // last longer.
    _countryList = std::move(countries);
    _appData.Set(StorageKey, *_countryList);
}

std::optional<CountryObject> CountryAPI::CountryById(int64_t countryId)
{
    auto const found = std::ranges::find(CountryList(), countryId, &CountryObject::CountryId);
    return found == CountryList().end() ? std::nullopt : std::optional(*found);
}

SlopeRule CountryAPI::SlopeRuleByCountryId(int64_t countryId)
{
    auto const country = CountryById(countryId);
    return country ? SlopeRuleUtils::ConvertToSlopeRule(country->SlopeRule) : SlopeRule::WHS;
}

}
