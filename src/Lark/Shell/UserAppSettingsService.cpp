#include "Lark/Shell/UserAppSettingsService.h"

#include <algorithm>

#include "Core/Text.h"
#include "Lark/Api/PrivilegesAPI.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Shell {

bool UserAppSettingsService::TryIsEnabledForUser(std::string const& key) const
{
    if (Text::IsBlank(key))
        return true;
    auto const user = _currentUser.User();
    if (!user)
        return false;
    // Whole entries: a code may stand inside a longer word.
    auto const value = Text::ToUpper(_appSettings.GetString(key));
    auto const lists = [&value](std::string_view entry) {
        constexpr std::string_view separators = ",;| \t\r\n";
        for (size_t start = 0; start < value.size();) {
            auto const end = std::min(value.find_first_of(separators, start), value.size());
            if (std::string_view(value).substr(start, end - start) == entry)
                return true;
            start = end + 1;
        }
        return false;
    };
    constexpr char Administrator[] = "ADMINISTRATOR";
    if (lists("ALL") || (lists(Administrator) && Api::PrivilegesAPI::Has(user->Privileges, Administrator)))
        return true;
    return !Text::IsBlank(user->CountryCode) && lists(Text::ToUpper(user->CountryCode));
}

}
