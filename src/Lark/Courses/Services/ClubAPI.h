#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Courses/Model/ClubObject.h"

// Clubs, which are cached until the user goes.
namespace Lark::Courses::ClubAPI {

void ResetAll();

Task<Result<ClubObjectPtr>> ClubById(std::string id); // With its courses.
// By a part of the name and the id of the country, each of which may be empty. The clubs come without their courses.
Task<Result<std::vector<ClubObjectPtr>>> Search(std::string name, std::string countryId, int limit);

// Handicap federations have ids of their own for the clubs. `provider` is the federation's name at the server.
Task<Result<ProviderClubMapping>> ProviderClubIdForInternalClub(int64_t clubId, std::string provider);
Task<Result<ProviderClubMapping>> InternalClubForProviderClub(std::string providerClub, std::string provider);

}
