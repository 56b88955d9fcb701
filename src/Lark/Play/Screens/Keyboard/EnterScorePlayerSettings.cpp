/*
 * Cross-fades between the top bar of the hole and the top bar of the settings with its info box.
 * Setup jumps to the hole's bar and SetSettingsMode animates, but both end in Show, where one
 * share from 0 to 1 decides all that is visible.
 */
#include "Lark/Play/Screens/Keyboard/EnterScorePlayerSettings.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using namespace Stage;

constexpr float ChangeSeconds = 0.18f;

void EnterScorePlayerSettings::Setup(bool isOffered)
{
    _settingsButton->SetActive(isOffered);
    _isOn = false;
    // A tween still running would call Show again and undo the reset on the next line.
    _change.Kill();
    Show(0);
}

void EnterScorePlayerSettings::SetSettingsMode(bool isOn)
{
    _isOn = isOn;
    // Starts from the present alpha, so a change reversed at 0.4 goes on from 0.4 without a jump.
    _change = Tweens::Value(_settingsTopBar->Alpha(), isOn ? 1 : 0, ChangeSeconds, [this](float share) { Show(share); })
                  ->SetEase(Ease::Linear)
                  ->SetOwner(this);
}

void EnterScorePlayerSettings::Show(float share)
{
    // Both bars are active only during the change. At a share of 0.25 the hole's bar has alpha
    // 0.75, and an info box of 200 is given a height of 50.
    _holeTopBar->GetNode()->SetActive(share < 1);
    _holeTopBar->SetAlpha(1 - share);
    _settingsTopBar->GetNode()->SetActive(share > 0);
    _settingsTopBar->SetAlpha(share);
    _settingsInfoBox->GetNode()->SetActive(share > 0);
    _settingsInfoBox->SetGiven(/*axis=*/1, share * _infoBoxHeight);
}

MemberTable const& EnterScorePlayerSettings::Members()
{
    static auto const table = MemberTable::Of<EnterScorePlayerSettings>({
        Field<&EnterScorePlayerSettings::_settingsButton>(),
        Field<&EnterScorePlayerSettings::_holeTopBar>(),
        Field<&EnterScorePlayerSettings::_settingsTopBar>(),
        Field<&EnterScorePlayerSettings::_settingsInfoBox>(),
        Field<&EnterScorePlayerSettings::_infoBoxHeight>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<EnterScorePlayerSettings>("EnterScorePlayerSettings");

}
