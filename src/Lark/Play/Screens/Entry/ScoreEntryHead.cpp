/*
 * Fills the area above the score sheet and lays it out for the height that is left to it. The
 * layout reads back which of the skins and contest parts are active, so both have to be set before
 * the head is fitted, and it has to be fitted again when either changes. As room shrinks, the
 * large distance moves from above the buttons to beside them and then gives way to the small line.
 */
#include "Lark/Play/Screens/Entry/ScoreEntryHead.h"

#include <algorithm>
#include <utility>

#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Screens/ContestEntryButton.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Maps/Screens/ScoreEntryGPS.h"
#include "Lark/Setup/Model/GameFormatUtils.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Game;

namespace {

constexpr float MinHeight = 144;
constexpr float MinHeightWithPicture = 340; // The flag is whole.
constexpr float PictureBehindSheet = 56; // It fills the sheet's round corners.
// The picture's offset is the head's height less its own, held between -140 and -56. A picture 500
// high sits at -100 in a head of 400, stops at -140 in one of 340, and at -56 in one of 500.
constexpr float HoleAbovePictureEnd = 140;
constexpr float MaxHeight = 720;
constexpr float Margin = 32;
constexpr float ButtonsBesideDistance = 420;
constexpr float GapBelowDistance = 30;

}

void ScoreEntryHead::Show(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group, int hole)
{
    _holeNumber->SetText(std::to_string(hole));
    _gps->UpdateGPSIndicators(*round);
    _privateGameIndicator->SetActive(game->IsPrivate());
    _simulatorGameIndicator->SetActive(round->IsSimulator());
    SetupSkins(game, round, group);
}

void ScoreEntryHead::Close() { _gps->Close(); }

void ScoreEntryHead::SetupSkins(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    _skinsObject->SetActive(group && Setup::GameFormatUtils::IsSkins(round.get()));
    // A missing group has just switched the skins off, so this return also keeps the null group
    // from being used below.
    if (!_skinsObject->IsSelfActive())
        return;
    // The engine counts the skin of the next hole too.
    bool const hasFinished = GameSession::GameScoringUtils::IsHoleScoresEnteredForGroup(game, group->Id());
    // With 3 from the engine and the group's scores entered, 2 is shown.
    _skinsText->SetText(std::to_string(GameEngineBridge::GetSkinsCarryOver(group->Id()) - (hasFinished ? 1 : 0)));
}

void ScoreEntryHead::SetContest(Game::ContestType type, std::function<void()> onClick)
{
    _contestButton->Setup(type, std::move(onClick));
}

float ScoreEntryHead::FitInto(float room)
{
    // The result can be more than the room: 100 still gives 144. The caller has to go by the
    // returned height.
    auto const height = std::clamp(room, MinHeight, MaxHeight);
    GetNode()->SetHeight(height);

    // The distance stands above the buttons. With less room it stands beside them, and at last among them.
    bool const hasSkins = _skinsObject->IsSelfActive();
    // With a large part 180 high, it stands above from 324 on, beside from 212 to 324 if there are
    // no skins, and is hidden below 212.
    bool const isAbove = height >= MinHeight + _large->Height();
    bool const isBeside = !isAbove && !hasSkins && height >= Margin + _large->Height();
    _large->SetActive(isAbove || isBeside);
    // Above the buttons it keeps a gap of 30 where it can, but gives that up before it would stick
    // out at the top: 180 high in a head of 324, it sits at 144 instead of 174.
    _large->SetAnchoredY(isAbove ? std::min(MinHeight + GapBelowDistance, height - _large->Height()) : Margin / 2);
    _buttons->SetOffsetMin({isBeside ? ButtonsBesideDistance : _large->OffsetMin().X, _buttons->OffsetMin().Y});
    _holeLine->SetActive(!_large->IsSelfActive());
    _contestButton->ShowName(isAbove && !hasSkins); // Else the row has room only for its icon.

    // Skins and contest together make the row of buttons long enough to run into the flag, unless
    // the large part stands above them.
    bool const reachesFlag = !isAbove && hasSkins && _contestButton->GetNode()->IsSelfActive();
    _picture->SetActive(height >= MinHeightWithPicture && !reachesFlag);
    // A low head cuts off the sky, never the hole.
    _picture->SetAnchoredY(std::clamp(height - _picture->Height(), -HoleAbovePictureEnd, -PictureBehindSheet));
    return height;
}

MemberTable const& ScoreEntryHead::Members()
{
    static auto const table = MemberTable::Of<ScoreEntryHead>({
        Field<&ScoreEntryHead::_picture>(),
        Field<&ScoreEntryHead::_large>(),
        Field<&ScoreEntryHead::_holeNumber>(),
        Field<&ScoreEntryHead::_buttons>(),
        Field<&ScoreEntryHead::_gps>(),
        Field<&ScoreEntryHead::_holeLine>(),
        Field<&ScoreEntryHead::_contestButton>(),
        Field<&ScoreEntryHead::_skinsObject>(),
        Field<&ScoreEntryHead::_skinsText>(),
        Field<&ScoreEntryHead::_privateGameIndicator>(),
        Field<&ScoreEntryHead::_simulatorGameIndicator>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ScoreEntryHead>("ScoreEntryHead");

}
