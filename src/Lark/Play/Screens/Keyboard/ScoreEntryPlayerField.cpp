/*
 * Draws one row of the score entry: name, handicap, and either the strokes of a hole or the check
 * mark of the settings mode. SetData stores the row's flags and fills the texts, SetSettingsMode
 * moves one share between 0 and 1, and both lead to ShowLook, which derives opacity and visibility
 * from those flags and that share alone. New data can therefore arrive in the middle of a mode
 * change without disturbing the fade. A tap passes on the id of the last SetData.
 */
#include "Lark/Play/Screens/Keyboard/ScoreEntryPlayerField.h"

#include "Core/Format.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Play/Screens/Keyboard/RudevIndicators.h"
#include "Lark/Play/Services/HoleEntry.h"
#include "Lark/Setup/Model/GameFormatUtils.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Game;
using namespace Stage;
using Shell::ColorManager;

namespace {

constexpr float ModeChangeSeconds = 0.18f;

// The number stands on a white box in the selected row and on a green one elsewhere, so the ink
// has to change with the selection. Strokes that are not entered yet are fainter: 0.5 on white,
// 0.6 on green.
Color GetScoreColor(bool isPlayed, bool isSelected)
{
    if (!isSelected)
        return ColorManager::GetColor("SCORE_ENTRY_WHITE").WithAlpha(isPlayed ? 1 : 0.6f);
    return isPlayed ? ColorManager::GetColor("INK_GREEN") : ColorManager::GetColor("INK_DEFAULT").WithAlpha(0.5f);
}

std::string GetHcpText(int playingHcp) { return "HCP " + Handicaps::Handicap::PlayingHcpToString(float(playingHcp)); }

}

void ScoreEntryPlayerField::SetData(HoleEntry const& entry, int64_t id, int strokes, bool isSelected)
{
    // The id and the flags come first, because ShowNames reads the id and ShowLook the flags.
    _id = id;
    _isSelected = isSelected;
    _isOwn = entry.IsOwn(id);
    _isEnteredHere = entry.IsEnteredHere(id);
    ShowNames(entry);

    bool const isPlayed = strokes >= 0;
    // Zero counts as played; only a negative number brings up the received strokes. Their pattern
    // has a part each for positive, negative and zero: 2 reads "+2", -1 reads "-1" and 0 reads
    // "0".
    _scoreText->SetText(isPlayed
            ? ScoreUtils::ToScoreString(strokes)
            : Format::Number(GameSession::GameScoringUtils::GetAdvance(entry.Round, id, entry.Hole), "+#;-#;0"));
    _scoreText->SetColor(GetScoreColor(isPlayed, isSelected));
    _scoreBackground->SetColor(ColorManager::GetColor(isSelected ? "SCORE_ENTRY_WHITE" : "SCORE_ENTRY_GREEN"));

    // A row that stands for a team shows no lives, whatever the format of the round.
    bool const hasLives = !entry.ScoresTeams() && Setup::GameFormatUtils::IsRudev(entry.Round.get());
    _rudev->GetNode()->SetActive(hasLives);
    if (hasLives)
        _rudev->SetValue(entry.LivesLeft(id), Setup::GameFormatUtils::GetRudevCount(entry.Round.get()));
    ShowLook();
}

// Where teams are scored, _id is a team's id and the method ends early; otherwise it is a
// player's. A player whom the event does not know gets a dash for a name.
void ScoreEntryPlayerField::ShowNames(HoleEntry const& entry)
{
    auto const game = entry.Event.get();
    if (entry.ScoresTeams()) {
        auto const team = game->GetTeamById(_id);
        auto const hcp = GameEngineBridge::GetPlayingHcpForPlayer(_id, /*hcp=*/0, /*teeboxId=*/0, /*isPrimary=*/true);
        auto const players = Setup::GameHelper::BuildSubtitleForCombinedTeamGame(
            game, entry.Round->Id(), team.get(), /*includeHandicap=*/false, /*isPrimary=*/true);
        _nameText->SetText(Texts::Outside(GameLocalizationExtensions::GetLocalizedName(team.get())));
        _detailsText->SetText(GetHcpText(hcp) + " | " + Texts::Outside(players));
        return;
    }
    auto const player = game->GetPlayer(_id);
    _nameText->SetText(player ? Texts::Outside(player->FullName()) : "-");
    auto details = GetHcpText(GameSession::PlayerExtensions::PlayingHcpPrimary(entry.Group->GetPlayer(_id)));
    // Both games of the round are passed on, so the side game has a say in whether the team's name
    // is added.
    auto const formats = {entry.Round->PrimaryGame(), entry.Round->SecondaryGame()};
    if (Game::GameFormatSettings::IsTeamGame(formats) || Game::GameFormatSettings::IsMatchPlayFormat(formats))
        details += " | "
            + Texts::Outside(GameLocalizationExtensions::GetLocalizedName(
                PlayedGroups::GetTeam(*game, entry.Round->Id(), _id).get()));
    _detailsText->SetText(details);
}

// The fade starts at the share reached so far, so a switch back halfway does not jump. It still
// takes the full 0.18 seconds, even from 0.5 to 0.
void ScoreEntryPlayerField::SetSettingsMode(bool isOn)
{
    // An inactive row ignores the switch and stays at the share 0 that OnDisable has left.
    if (!IsActiveAndEnabled())
        return;
    auto const show = [this](float share) {
        _settingsShare = share;
        ShowLook();
    };
    _modeChange =
        Tweens::Value(_settingsShare, isOn ? 1 : 0, ModeChangeSeconds, show)->SetEase(Ease::Linear)->SetOwner(this);
}

// Rows come back in the score mode. The parts are not redrawn here, so they keep their last look
// until SetData or a mode change calls ShowLook.
void ScoreEntryPlayerField::OnDisable()
{
    _modeChange.Kill();
    _settingsShare = 0;
}

void ScoreEntryPlayerField::ShowLook()
{
    // The two shares add up to 1. At a settings share of 0.25, a selected row entered here has its
    // background and score at 0.75 and its check mark at 0.25, or at 0.125 if the row is the
    // user's own.
    auto const scoreShare = 1 - _settingsShare;
    // The selection lights a row that is not entered here only while the share is exactly 0, so
    // such a row dims with the first step of the fade.
    bool const isLit = _isEnteredHere || (_isSelected && _settingsShare == 0);
    _fieldBackground->SetAlpha(_isSelected ? scoreShare : 0);
    _nameGroup->SetAlpha(isLit ? 1 : 0.6f);
    // Both groups are active only during the fade. At either end the one with no opacity is
    // switched off as a whole.
    _scoreGroup->GetNode()->SetActive(scoreShare > 0);
    _scoreGroup->SetAlpha(scoreShare * (isLit ? 1 : 0.5f));
    _checkmarkGroup->GetNode()->SetActive(_settingsShare > 0);
    _checkmarkGroup->SetAlpha(_settingsShare * (_isOwn ? 0.5f : 1));
    _checkmark->SetActive(_isEnteredHere);
    _uncheckedRing->SetActive(!_isEnteredHere);
}

MemberTable const& ScoreEntryPlayerField::Members()
{
    static auto const table = MemberTable::Of<ScoreEntryPlayerField>({
        Field<&ScoreEntryPlayerField::_nameText>(),
        Field<&ScoreEntryPlayerField::_detailsText>(),
        Field<&ScoreEntryPlayerField::_scoreText>(),
        Field<&ScoreEntryPlayerField::_rudev>(),
        Field<&ScoreEntryPlayerField::_fieldBackground>(),
        Field<&ScoreEntryPlayerField::_scoreBackground>(),
        Field<&ScoreEntryPlayerField::_nameGroup>(),
        Field<&ScoreEntryPlayerField::_scoreGroup>(),
        Field<&ScoreEntryPlayerField::_checkmarkGroup>(),
        Field<&ScoreEntryPlayerField::_checkmark>(),
        Field<&ScoreEntryPlayerField::_uncheckedRing>(),
        Handler<&ScoreEntryPlayerField::OnClick>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ScoreEntryPlayerField>("ScoreEntryPlayerField");

}
