/*
 * Fills one row of score entry from a line and the context its group shares, and reports the
 * height that the row needs. The setup stores the id and the callback first, then fills the texts,
 * the strokes, the extras and the handicap toggle, and derives the height from what ended up
 * visible. A line with id 0 is an empty place: it shows no tile or extras and ignores taps. Rows
 * are filled again in place, so each part is switched off as well as on.
 */
#include "Lark/Play/Screens/Entry/ScoreEntryRow.h"

#include "Lark/Handicaps/Screens/Rounds/PlayerBadge.h"
#include "Core/Format.h"
#include "Device/Haptics.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Play/Screens/Keyboard/RudevIndicators.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Setup/Model/GameFormatUtils.h"
#include "Lark/Setup/Screens/Round/EventHandicapToggle.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Game;
using IHoleExtensions::FindHole;
using Shell::ColorManager;
namespace GameFormatUtils = Setup::GameFormatUtils;

namespace {

constexpr int NoResult = -1000001; // From the engine, after a ball was picked up in stroke play.
constexpr float HintAlpha = 0.45f;
constexpr float ToggleHeight = 72;
constexpr float RoomForOneMoreLine = 50;
constexpr std::string_view NamesEnd = " | ";

// Callers test both the primary and the secondary game, as either of them can bring the factor.
bool IsDuplicate(int64_t format)
{
    return format == Game::GameFormat::StablefordIndividualDuplicate
        || format == Game::GameFormat::StablefordScrambleDuplicate;
}

}

float ScoreEntryRow::Setup(ScoreLine const& line, ScoreRowContext const& context)
{
    _playerId = line.Id;
    _onEnterScoreClicked = context.OnEnterScore;
    _line->SetActive(line.Id != 0 && line.Side == MatchSide::None);
    SetTitle(line, *context.Event);
    // Id 0 stands for no result and leaves the label empty, so hidden results look the same as
    // missing ones.
    SetScore(context.HidesResults ? 0 : line.ResultId);
    SetAdvance(line, context);
    SetExtras(line, context);
    // Has to follow the assignment of the player id, which the toggle compares with the signed-in
    // user.
    bool const hasToggle = SetHandicapToggle(context);
    _names->SetOffsetMin({_names->OffsetMin().X, hasToggle ? ToggleHeight : 0});
    // Reads whether the extras are showing, so they have to be set by now. At the regular size of
    // 230 a team gets 280, and so does a player with both toggle and extras; either of these alone
    // stays at 230.
    bool const isCrowded = line.IsTeam || (hasToggle && _extras->IsSelfActive()); // A team lists its players.
    return _regularSize + (isCrowded ? RoomForOneMoreLine : 0);
}

void ScoreEntryRow::SetTitle(ScoreLine const& line, GameEvent const& game)
{
    _title->SetText(Texts::Outside(line.Title));
    auto subtitle = Texts::Outside(line.Subtitle);
    // Searches from the end, so only the last separator becomes a line break: "A | B | 12" turns
    // into "A | B" with "12" below it.
    if (auto const end = subtitle.rfind(NamesEnd); line.IsTeam && end != std::string::npos)
        subtitle.replace(end, NamesEnd.size(), "\n"); // The column is too narrow for the handicap beside the names.
    _subtitle->SetText(subtitle);
    if (line.Side == MatchSide::None) {
        _title->SetColor(ColorManager::GetColor("INK_DEFAULT"));
        _subtitle->SetColor(ColorManager::GetColor("CV_TEXT_GRAY"));
        return;
    }
    auto const& style = ColorManager::GetGameLeaderboardStyle(&game);
    auto const color = line.Side == MatchSide::Red ? style.RedTeamColor : style.BlueTeamColor;
    _title->SetColor(color);
    _subtitle->SetColor(color);
}

void ScoreEntryRow::SetScore(int64_t resultId)
{
    std::string text;
    if (resultId != 0) {
        auto const toPar = GameEngineBridge::GetToPar(resultId);
        // The three parts of the pattern are for above, below and at par: 3 gives "+3", -2 gives
        // "-2" and 0 gives "E". The colour is then derived from this text, so a change to the
        // pattern has to suit that lookup too.
        text = toPar == NoResult ? "-" : Format::Number(toPar, "+0;-0;E");
    }
    _score->SetText(text);
    _score->SetColor(ScoreUtils::ToParStringToColor(text));
}

void ScoreEntryRow::SetAdvance(ScoreLine const& line, ScoreRowContext const& context)
{
    _tile->SetActive(line.Id != 0);
    // A hole outside the round has neither a score nor strokes received, so the tile stays but its
    // text is cleared.
    if (line.Id == 0 || !HolesTypeExtensions::Includes(context.Round->HolesType(), context.Hole))
        return _advance->SetText({});
    auto const score = FindHole(line.Scores, context.Hole);
    // The same label serves for both, and the fainter look tells strokes received from a score
    // that has been entered.
    _advance->SetAlpha(score ? 1 : HintAlpha);
    _advance->SetText(score
            ? ScoreUtils::ToScoreString(score->Strokes)
            : Format::Number(
                  GameSession::GameScoringUtils::GetAdvance(context.Round, line.Id, context.Hole), "+#;-#;0"));
}

// Lives, skins, and what the hole's points are multiplied by.
void ScoreEntryRow::SetExtras(ScoreLine const& line, ScoreRowContext const& context)
{
    auto const& round = *context.Round;
    bool const hasLives = GameFormatUtils::IsRudev(&round);
    _rudev->GetNode()->SetActive(hasLives);
    if (hasLives) {
        auto const lives = GameFormatUtils::GetRudevCount(&round);
        // The first value is what is left: of 3 lives with 1 used, 2 remain.
        _rudev->SetValue(lives - HoleScoreExtensions::RudevsUsed(line.Scores), lives);
    }

    bool const hasSkins = GameFormatUtils::IsSkins(&round);
    _skinsObject->SetActive(hasSkins);
    if (hasSkins)
        _skins->SetText(std::to_string(GameEngineBridge::GetSkinsWon(line.Id)));

    // The factor is known once the hole before has been played.
    auto const previousHole = HolesTypeExtensions::GetPreviousHole(round.HolesType(), context.Hole);
    // The group's first hole has none played before it, so it always qualifies. If a group started
    // on 10, hole 12 shows its factor once the line has a score on 11 or on 12 itself.
    bool const hasFactor = (IsDuplicate(round.PrimaryGame()) || IsDuplicate(round.SecondaryGame()))
        && (context.Hole == context.Group->StartHole() || FindHole(line.Scores, context.Hole)
            || FindHole(line.Scores, previousHole));
    _duplicateObject->SetActive(hasFactor);
    if (hasFactor)
        _duplicate->SetText(std::to_string(GameEngineBridge::GetDuplicate(line.Id, context.Hole)));

    // Called on its own line because inside the condition below it would be skipped whenever
    // lives, skins or a factor had already decided the outcome, and the badge would keep its
    // former content.
    bool const hasBadge = _badge->Setup(*context.Event, round, line.Id);
    _extras->SetActive(line.Id != 0 && (hasLives || hasSkins || hasFactor || hasBadge));
}

bool ScoreEntryRow::SetHandicapToggle(ScoreRowContext const& context)
{
    auto const node = _hcpToggle->GetNode();
    node->SetActive(context.OffersHandicapRound && _playerId == Shell::SignedInUserId());
    if (node->IsSelfActive())
        _hcpToggle->Setup(context.Event, context.Round);
    // Tells the setup to lift the names by 72, which makes room for the toggle underneath.
    return node->IsSelfActive();
}

void ScoreEntryRow::OnClick_EnterScore()
{
    if (_playerId == 0)
        return;
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    // Refilling the row assigns a new callback to the member, which would destroy the function
    // while it is still running. The local copy keeps it alive until the call returns.
    auto const enterScore = _onEnterScoreClicked; // It may fill this row again.
    enterScore(_playerId);
}

MemberTable const& ScoreEntryRow::Members()
{
    static auto const table = MemberTable::Of<ScoreEntryRow>({
        Field<&ScoreEntryRow::_line>(),
        Field<&ScoreEntryRow::_names>(),
        Field<&ScoreEntryRow::_title>(),
        Field<&ScoreEntryRow::_subtitle>(),
        Field<&ScoreEntryRow::_score>(),
        Field<&ScoreEntryRow::_tile>(),
        Field<&ScoreEntryRow::_advance>(),
        Field<&ScoreEntryRow::_extras>(),
        Field<&ScoreEntryRow::_badge>(),
        Field<&ScoreEntryRow::_rudev>(),
        Field<&ScoreEntryRow::_skinsObject>(),
        Field<&ScoreEntryRow::_skins>(),
        Field<&ScoreEntryRow::_duplicateObject>(),
        Field<&ScoreEntryRow::_duplicate>(),
        Field<&ScoreEntryRow::_hcpToggle>(),
        Field<&ScoreEntryRow::_regularSize>(),
        Handler<&ScoreEntryRow::OnClick_EnterScore>(),
    });
    return table;
}

// Runs during static initialisation and registers the component under this name.
static Stage::ComponentType const Registered = Stage::ComponentType::Add<ScoreEntryRow>("ScoreEntryRow");

}
