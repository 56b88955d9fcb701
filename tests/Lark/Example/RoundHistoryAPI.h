/*
 * Makes the pager that loads a golfer's rounds, 20 to a page, from version 2 of the server's
 * interface.
 */
#pragma once

#include "Lark/Api/Pager.h"
#include "Lark/Results/Model/LegacyRoundObject.h"

namespace Lark::Example::RoundHistoryAPI {

// The golfer's rounds, newest first.
inline auto CreatePager(int64_t userId)
{
    auto const endpoint = "user/" + std::to_string(userId) + "/rounds";
    return std::make_shared<Api::Pager<Results::LegacyRoundObject>>(endpoint, /*pageSize=*/20, /*apiVersion=*/2);
}

}
