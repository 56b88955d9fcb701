/*
 * Collects name, address, gender and handicap of a player without an account and adds them to a
 * group or a pool. The route tells which of the two, and OnOpen turns it into a PlayerDestination.
 * Each change of a text field decides again whether the button can be used. On a tap the address
 * is looked up first: a golfer found by it is offered in TempPlayerConfirmation, otherwise the
 * typed player goes to the destination directly.
 */
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Device/IdGenerator.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Screens/Own/HandicapInput.h"
#include "Lark/Setup/Screens/Players/TempPlayerConfirmation.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Setup {

using namespace Game;
using Handicaps::Handicap;
using Handicaps::HandicapInput;

// The form for a player without an account.
class UITempPlayerCreationView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UITempPlayerCreationView, GameView>({
            Field<&UITempPlayerCreationView::_firstNameInputField>(),
            Field<&UITempPlayerCreationView::_lastNameInputField>(),
            Field<&UITempPlayerCreationView::_emailInputField>(),
            Field<&UITempPlayerCreationView::_genderToggle>(),
            Field<&UITempPlayerCreationView::_handicapField>(),
            Field<&UITempPlayerCreationView::_createButton>(),
            Handler<&UITempPlayerCreationView::ChangeHandicapPressed>(),
            Handler<&UITempPlayerCreationView::OnClick_CreateTempPlayer>(),
            Handler<&UITempPlayerCreationView::OnClick_Back>(),
        });
        return table;
    }

private:
    // The address is optional, so an empty one passes; it also keeps the button usable in
    // OnInputContentChanged.
    static bool IsValidEmail(std::string const& email) { return email.empty() || StringExtensions::IsEmail(email); }

    void OnCreate() override
    {
        GameView::OnCreate();
        // The message waits until editing ends, so it does not appear while an address is half
        // typed. The button follows each change instead.
        _emailInputField->AddValidationFunction(
            &IsValidEmail, "PleaseEnterValidEmail", Controls::ValidationTriggerType::OnEndEdit);
        for (auto const& field : {_firstNameInputField, _lastNameInputField, _emailInputField})
            field->GetInputField()->OnValueChanged.Add(this, [this](std::string const&) { OnInputContentChanged(); });
    }

    void OnOpen(Shell::ViewContext const& context, bool, GameEventPtr const& game, EventRoundPtr const&,
        RoundGroupPtr const&) override
    {
        // The assignment replaces the whole destination, so no group of an earlier opening
        // remains. It stands before the BeginsAnew check because the route has to be read on each
        // opening.
        _destination = {.PoolKey = context.GetParamOrDefault("poolplayer")};
        if (auto const group =
                game ? game->GetGroupById(StringExtensions::AsLong(context.GetParamOrDefault("groupid"))) : nullptr)
            _destination.Group = {*game, *group};
        // When the user returns to a form that was begun, what they typed is kept.
        if (!BeginsAnew())
            return;
        for (auto const& field : {_firstNameInputField, _lastNameInputField, _emailInputField})
            field->Clear();
        _genderToggle->SetIsOn(true);
        _handicapField->SetText("54.0");
        // Called directly so that the button is right for the emptied form, whether or not
        // clearing the fields reports a change.
        OnInputContentChanged();
    }

    void OnInputContentChanged()
    {
        // Both names need a visible character: a first name with a last name of only spaces leaves
        // the button off. A wrong address does so, too, though an empty one does not.
        _createButton->SetInteractable(!Text::IsBlank(_firstNameInputField->Text())
            && !Text::IsBlank(_lastNameInputField->Text()) && IsValidEmail(_emailInputField->Text()));
    }

    void ChangeHandicapPressed()
    {
        // The value from before the keyboard opens is kept by the second callback, which puts it
        // back if the typed text cannot be read.
        auto const former = Handicap::ValidateUserString(_handicapField->Text());
        Controls::HcpInputKeyboard::Show(
            former, [this](std::string const& text) { _handicapField->SetText(text); },
            [this, former] {
                // While typing, the label holds the raw text. At the end it is read from there and
                // written back with one decimal, or replaced by the former value.
                auto const typed = HandicapInput::Read(_handicapField->Text());
                _handicapField->SetText(typed ? typed->ToUserString("N1") : former);
            });
    }

    Task<> OnClick_CreateTempPlayer()
    {
        auto const player = std::make_shared<Player>();
        // The id is made on the device, so the player has one before any server knows them.
        player->UserId = Device::IdGenerator::Next();
        player->IsTemporary = true;
        player->FirstName = _firstNameInputField->Text();
        player->LastName = _lastNameInputField->Text();
        player->Email = _emailInputField->Text();
        player->Gender = _genderToggle->IsOn() ? Gender::male : Gender::female;
        player->Hcp = Handicap::FromUserString(_handicapField->Text()).ToDecimal();

        // Any failure, also that of the network, means that nobody is known by this address. A child may have
        // that of a parent who plays, too.
        auto const known =
            co_await _lookup.Only(Services::Need<Api::UserAPI>().GetByEmail(player->Email, player->FirstName));
        // An error becomes a null user, so a failed lookup takes the same path as an unknown
        // address.
        auto const user = known.HasError() ? nullptr : known.Value();
        // If the golfer with this address already plays in the game, the address is taken for a
        // parent's. For example, a parent with an account is in the game and a child is entered
        // with the same address: the child is added as a temporary player and the parent is not
        // offered again.
        bool const isParents =
            user && !user->IsTemporary && GameSession::GameManager::Current()->HasPlayer(user->UserId);
        // Here the form stays open behind the confirmation, which leaves it when it closes.
        if (user && !isParents)
            TempPlayerConfirmation::Open(_destination, user);
        else if (!ReportError(co_await _lookup.Only(_destination.Add(player)), "UITempPlayerCreationView",
                     "OnClick_CreateTempPlayer"))
            OnClick_Back();
    }

    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::InputFieldWrapper> _firstNameInputField;
    Handle<Controls::InputFieldWrapper> _lastNameInputField;
    Handle<Controls::InputFieldWrapper> _emailInputField;
    Handle<Stage::Toggle> _genderToggle; // On for a man.
    Handle<Stage::Label> _handicapField;
    Handle<Stage::Button> _createButton;

    // Handed on to the confirmation as a copy, so both ways of adding lead to the same place.
    PlayerDestination _destination;
    Stage::LatestLoad _lookup{this};
};

static auto const Registered = Stage::ComponentType::Add<UITempPlayerCreationView>("UITempPlayerCreationView");

}
