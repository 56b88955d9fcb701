/*
 * Builds a settings page from its entries: those that are offered get a node from the pool, a
 * place in a card or between cards, and their entry to set themselves up. The nodes are remembered
 * in page order, which is also the order in which their edits are checked before the page is left.
 * Showing another page first gives everything back to the pool.
 */
#include "Lark/Account/Screens/Settings/SettingsList.h"

#include <algorithm>

#include "Lark/Account/Screens/Settings/ISettingsRow.h"
#include "Lark/Api/PrivilegesAPI.h"
#include "Lark/Developers/Screens/DeveloperFrameManager.h"
#include "Lark/Settings/UserSettingsConfig.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

namespace {

// One of the listed privileges is enough: an entry that asks for A or B is offered to a user with
// only B. An empty list asks for nothing, and without a user no listed privilege counts as held.
// The button for the cache also needs an active developer frame.
bool IsOffered(Settings::SettingConfig const& entry)
{
    auto const user = Shell::SignedInUser();
    auto const has = [&](auto const& privilege) {
        return user && Api::PrivilegesAPI::Has(user->Privileges, privilege);
    };
    if (entry.Disabled
        || (!entry.PrivilegeRequirement.empty() && std::ranges::none_of(entry.PrivilegeRequirement, has)))
        return false;
    if (entry.Type != Settings::SettingType::ClearCacheButton)
        return true;
    auto const frame = Services::Get<Developers::DeveloperFrameManager>();
    return frame && frame->IsActive();
}

}

void SettingsList::Show(Settings::PageConfig const& page)
{
    Clear();
    Node* card = nullptr;
    for (auto const& entry : page.Configs) {
        auto const node =
            IsOffered(entry) ? PoolingSystem::Get(Settings::UserSettingsConfig::GetTemplate(entry.Type)) : nullptr;
        // Skipped entries leave the current card open, so the rows around them still share it.
        if (!node)
            continue;
        // Entries a, b, c, d with c alone give a card with a and b, then c by itself, then a new
        // card with d.
        if (node->Tag() == "alone")
            card = nullptr;
        else if (!card)
            card = AddCard();
        node->SetParent(card ? card : GetNode());
        // Comes before Init, so that a row which hides itself there stays hidden.
        node->SetActive(true);
        _instantiated.emplace_back(node);
        if (auto const row = node->GetComponent<ISettingsRow>())
            row->Init(entry);
    }
}

Node* SettingsList::AddCard()
{
    // The card's template needs a child named "Content", which takes the rows.
    return PoolingExtensions::AddChildren(GetNode(), _cardTemplate.Get())->Find("Content");
}

Task<bool> SettingsList::CheckEdits()
{
    // Walks a copy, because the list may be shown anew or cleared while a check is awaited. Nodes
    // that are gone are passed over, and the first refusal ends the walk.
    for (auto const& node : std::vector(_instantiated)) {
        auto const row = node ? node->GetComponent<ISettingsRow>() : nullptr;
        if (row && !co_await row->CheckEdit())
            co_return false;
    }
    co_return true;
}

void SettingsList::Clear()
{
    // Rows go back before the cards they sit in, so the cards return to the pool without them.
    PoolingSystem::Release(_instantiated, /*clearList=*/true);
    PoolingSystem::ReleaseChildren(GetNode());
}

MemberTable const& SettingsList::Members()
{
    static auto const table = MemberTable::Of<SettingsList>({Field<&SettingsList::_cardTemplate>()});
    return table;
}

static auto const Registered = ComponentType::Add<SettingsList>("SettingsList");

}
