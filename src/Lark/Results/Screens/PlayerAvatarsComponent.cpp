/*
 * Shows people in a fixed number of avatars and counts those who don't fit. Both Setup overloads
 * end in SetAvatars, which fills or hides each avatar and passes the two counts to SetMorePlayers.
 * ResetAvatars is the way back to an empty row.
 */
#include "Lark/Results/Screens/PlayerAvatarsComponent.h"

#include <algorithm>

#include "Core/Text.h"
#include "Lark/Game/Model/EventBase.h"
#include "Lark/Game/Model/Player.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

using namespace Stage;

void PlayerAvatarsComponent::Setup(Game::EventBase const* game)
{
    if (game)
        SetAvatars(game->GetPlayers());
    else
        ResetAvatars();
}

void PlayerAvatarsComponent::Setup(Results::LegacyRoundObject const& round)
{
    // A copy, because the signed-in user is put in front and the round must stay as it is. When
    // nobody is signed in, just the companions are shown.
    auto players = round.WithPlayers;
    if (auto const user = Shell::SignedInUser())
        players.emplace(players.begin(), user.get());
    SetAvatars(players);
}

void PlayerAvatarsComponent::SetMorePlayers(int playerCount, int avatarCount)
{
    // Seven players and four avatars leave 3. The number stops at 99, and it is zero or negative
    // when everyone fits, which hides the node.
    auto const others = std::min(playerCount - avatarCount, 99);
    SceneNodeExtensions::SetActiveIfNeeded(_morePlayers, others > 0);
    if (!_morePlayersAmount || others <= 0)
        return;
    // Without a term 3 becomes "+3"; with one, the fallback wording is "with 3 others".
    _morePlayersAmount->SetText(Text::IsBlank(_morePlayersText)
            ? "+" + std::to_string(others)
            : Texts::ScriptLocalization::Get(_morePlayersText, "with {0} others", others));
}

void PlayerAvatarsComponent::ResetAvatars()
{
    for (auto const& avatar : _avatars)
        SceneNodeExtensions::SetActive(avatar, false);
    SceneNodeExtensions::SetActiveIfNeeded(_morePlayers, false);
    if (_morePlayersAmount)
        _morePlayersAmount->SetText("");
}

MemberTable const& PlayerAvatarsComponent::Members()
{
    // The label for the amount is marked optional, hence the checks on it before use.
    static auto const table = MemberTable::Of<PlayerAvatarsComponent>({
        Field<&PlayerAvatarsComponent::_avatars>(),
        Field<&PlayerAvatarsComponent::_morePlayers>(),
        Field<&PlayerAvatarsComponent::_morePlayersAmount>().Optional(),
        Field<&PlayerAvatarsComponent::_morePlayersText>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<PlayerAvatarsComponent>("PlayerAvatarsComponent");

}
