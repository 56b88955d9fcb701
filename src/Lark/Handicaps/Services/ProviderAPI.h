#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Handicaps/Model/AuthTokens.h"
#include "Lark/Handicaps/Model/LinkedAccount.h"
#include "Lark/Handicaps/Model/WHSProvider.h"

// The accounts elsewhere that are linked to the signed-in user. A failed request leaves the list as it was.
namespace Lark::Handicaps::ProviderAPI {

using Accounts = std::vector<LinkedAccount>;

Event<>& OnProvidersChanged();
bool IsReady(); // The list is known, maybe from the last run.
bool IsSynced(); // The server has sent it in this run.
std::optional<LinkedAccount> GetLinkedProvider(std::string_view provider); // In any case.
std::optional<LinkedAccount> GetLinkedProvider(WHSProvider provider); // Under any of its names.

// These return the whole new list.
Task<Result<Accounts>> SyncLinkedAccounts();
// For federations. With forceOverride the membership is taken from the user who has linked it.
Task<Result<Accounts>> Link(std::string const& provider, IProviderAuthToken const& authToken, bool forceOverride);
Task<Result<Accounts>> Link(std::string const& provider, std::string const& providerAccessToken);
Task<Result<Accounts>> Link(std::string const& provider, RequestFields const& providerParams);

Task<ErrorPtr> Unlink(std::string provider);
// ProviderAlreadyLinked when some user has linked the provider's account with that id.
Task<ErrorPtr> IsUserAvailable(std::string provider, std::string userId);

void SetAccounts(Accounts accounts);
void Clear(); // Happens by itself at sign-out.

}
