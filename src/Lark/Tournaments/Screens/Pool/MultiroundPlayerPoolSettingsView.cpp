/*
 * Shows and edits the player limit of the current tournament. There is no save step: each text
 * that is a whole number is clamped and set on the game at once. The way back is ShowLimit, which
 * writes the game's limit into the field without notifying, so showing a value doesn't count as
 * typing.
 */
#include <algorithm>
#include <charconv>

#include "Core/Format.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using namespace Game;
namespace GameManager = GameSession::GameManager;

// How many players a tournament takes. Each key counts at once.
class MultiroundPlayerPoolSettingsView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundPlayerPoolSettingsView, MultiroundViewLayer>({
            Field<&MultiroundPlayerPoolSettingsView::_inputField>(),
            Field<&MultiroundPlayerPoolSettingsView::_maxPlayers>(),
            Handler<&MultiroundPlayerPoolSettingsView::OnTextChanged>(),
            Handler<&MultiroundPlayerPoolSettingsView::ShowLimit>(),
            Handler<&MultiroundPlayerPoolSettingsView::OnClick_Clear>(),
            Handler<&MultiroundPlayerPoolSettingsView::OnClick_Close>(),
        });
        return table;
    }

private:
    void OnTournamentOpen(
        Shell::ViewContext const&, bool, GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&) override
    {
        _maxPlayers->SetText(
            Format::Text("{0}. {1}", Texts::ScriptLocalization::Get("Max"), UserTournamentUtils::MaxPlayerCount));
        ShowLimit();
        _inputField->Select();
    }

    void OnTournamentChanged(GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&) override
    {
        // A selected field is left alone, or a change of the game would overwrite what is being
        // typed. Typing 0 sets the limit to 1, for example, and the 0 would turn into a 1 under
        // the cursor.
        if (!_inputField->IsSelected())
            ShowLimit();
    }

    // Replaces text that was refused or clamped by the limit that holds: after "12a" the last
    // accepted number is back.
    void ShowLimit() { _inputField->SetTextWithoutNotify(std::to_string(GameManager::Current()->PlayerLimit())); }

    void OnTextChanged(std::string text)
    {
        int limit = 0;
        // Reports empty text and numbers too large for an int as errors, without throwing.
        auto const [end, error] = std::from_chars(text.data(), text.data() + text.size(), limit);
        // The whole text must be a number. "12a" yields 12 but stops at the "a", so the limit
        // stays. "-5" is read in full and clamped to 1.
        if (error == std::errc() && end == text.data() + text.size())
            GameManager::Current()->SetPlayerLimit(std::clamp(limit, 1, UserTournamentUtils::MaxPlayerCount));
    }

    // Emptying the field doesn't notify, and the limit stays as it was until a number is typed.
    void OnClick_Clear()
    {
        _inputField->Select();
        _inputField->SetTextWithoutNotify("");
    }

    void OnClick_Close() { OnClick_Previous(); }

    Handle<Stage::InputField> _inputField;
    Handle<Stage::Label> _maxPlayers;
};

static auto const Registered =
    Stage::ComponentType::Add<MultiroundPlayerPoolSettingsView>("MultiroundPlayerPoolSettingsView");

}
