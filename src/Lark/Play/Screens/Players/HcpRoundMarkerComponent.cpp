/*
 * Keeps two name fields and a list of players in step: a tap on a row fills the fields, and typing
 * a different name drops the choice. The fields hold the answer that is reported in the end, while
 * the selected player only drives the marks in the list. Changes end in UpdateUI, which repaints
 * the rows and decides whether the names can be accepted.
 */
#include "Lark/Play/Screens/Players/HcpRoundMarkerComponent.h"

#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Play/Screens/Players/HCPMarkerElement.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

#include <algorithm>

namespace Lark::Play {

using namespace Stage;

namespace {

// In UTF-8 the bytes of the form 10xxxxxx continue a character and are skipped: "Åsa" has 4 bytes
// but counts as 3.
auto CountCharacters(std::string const& text)
{
    return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
}

}

// Done once per component and not in Setup, where each further call would add the handlers again.
void HcpRoundMarkerComponent::OnCreate()
{
    for (auto const& name : {_firstName, _lastName})
        name->GetInputField()->OnValueChanged.Add(this, &HcpRoundMarkerComponent::OnMarkerNameChanged);
}

void HcpRoundMarkerComponent::Setup(
    Game::GameEvent const& game, Game::RoundGroupPtr const& group, int minimumNameLength)
{
    _minimumNameLength = minimumNameLength;
    // The choice goes, but the typed names stay; only Clear empties the fields.
    _selectedPlayer = nullptr;
    PoolingSystem::ReleaseChildren(_playerHolder.Get());
    for (auto const& entry : group ? group->GetPlayers() : std::vector<Game::PlayerRef>()) {
        auto const player = game.GetPlayer(entry.UserId);
        // The signed-in user is not offered as a marker, nor is an entry whose player the event
        // does not know.
        if (!player || entry.UserId == Shell::SignedInUserId())
            continue;
        PoolingExtensions::AddChildren(_playerHolder.Get(), _playerElement.Get())
            ->GetComponent<HCPMarkerElement>()
            ->Setup(player, [this, player] { SelectPlayer(player); });
    }
    _divider->SetActive(!_playerHolder->Children().empty());
    UpdateUI();
}

void HcpRoundMarkerComponent::Clear()
{
    _firstName->Clear();
    _lastName->Clear();
    _selectedPlayer = nullptr;
    UpdateUI();
}

// A second tap on the chosen player takes the choice back and empties both fields.
void HcpRoundMarkerComponent::SelectPlayer(Game::PlayerPtr const& player)
{
    if (player == _selectedPlayer)
        return Clear();
    _firstName->SetText(player->FirstName);
    _lastName->SetText(player->LastName);
    // Set after the texts: a change event raised by SetText could otherwise compare the new player
    // with half-filled fields and drop the choice.
    _selectedPlayer = player;
    UpdateUI();
}

void HcpRoundMarkerComponent::OnMarkerNameChanged(std::string /*value*/)
{
    if (_selectedPlayer
        && (_selectedPlayer->FirstName != _firstName->Text() || _selectedPlayer->LastName != _lastName->Text()))
        _selectedPlayer = nullptr;
    UpdateUI();
}

void HcpRoundMarkerComponent::UpdateUI()
{
    for (auto const& row : _playerHolder->Children())
        row->GetComponent<HCPMarkerElement>()->ShowChoice(_selectedPlayer);
    // The shorter name decides: with a minimum of 2, "Al" and "B" give 1 and keep the button off.
    _accept->SetInteractable(
        std::min(CountCharacters(_firstName->Text()), CountCharacters(_lastName->Text())) >= _minimumNameLength);
}

void HcpRoundMarkerComponent::OnClick_Accept()
{
    Accepted(std::string(_firstName->Text()), std::string(_lastName->Text()));
}

MemberTable const& HcpRoundMarkerComponent::Members()
{
    static auto const table = MemberTable::Of<HcpRoundMarkerComponent>({
        Field<&HcpRoundMarkerComponent::_firstName>(),
        Field<&HcpRoundMarkerComponent::_lastName>(),
        Field<&HcpRoundMarkerComponent::_accept>(),
        Field<&HcpRoundMarkerComponent::_divider>(),
        Field<&HcpRoundMarkerComponent::_playerHolder>(),
        Field<&HcpRoundMarkerComponent::_playerElement>(),
        Handler<&HcpRoundMarkerComponent::OnClick_Accept>(),
        Handler<&HcpRoundMarkerComponent::OnClick_Decline>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<HcpRoundMarkerComponent>("HcpRoundMarkerComponent");

}
