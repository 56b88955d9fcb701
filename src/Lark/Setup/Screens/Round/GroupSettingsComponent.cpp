/*
 * Shows and edits when and where groups start: the interval between tee times for a round, and the
 * start hole and tee time for one group. The components draw from the game, round and group given
 * to them, open a picker on a tap, and write the result back to the model. Since the model can
 * change while a picker is open, a group is looked up again before it is written to.
 * GroupSettingsPicker edits hole and time together and writes just what the user has turned.
 */
#include "Lark/Setup/Screens/Round/GroupSettingsComponent.h"

#include "Lark/Controls/Input/Pickers/PickerInt.h"
#include "Lark/Controls/Input/Pickers/TimePicker.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Setup/Screens/StartHoles.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using namespace Game;
using namespace Texts;
using Shell::AppCanvas;
namespace GameManager = GameSession::GameManager;

namespace {

// The model keeps the interval in seconds, while the label and the picker work in minutes.
constexpr int SecondsPerMinute = 60;

// An answer of the server may have replaced the group while a picker was open.
RoundGroupPtr Latest(GameEvent const& game, RoundGroupPtr const& group)
{
    // Falls back to the group in hand when the game no longer has one with that id, so the result
    // is null only if the lookup's own argument was.
    auto const latest = game.GetGroupById(group->Id());
    return latest ? latest : group;
}

}

// ---- TeeTimeIntervalComponent

void TeeTimeIntervalComponent::Init(GameEventPtr const& game, EventRoundPtr const& round)
{
    _game = game;
    _round = round;
    // Whole minutes: 600 seconds show as 10, and 630 would too, as the division drops the rest.
    // Without a game or round the label is emptied.
    _interval->SetText(game && round ? std::to_string(round->GenericConfig.StartTimeInterval / SecondsPerMinute) + " "
                + ScriptLocalization::Get("MinutesAbbreviation")
                                     : "");
}

void TeeTimeIntervalComponent::OnClick_SetInterval()
{
    if (!_game || !_round)
        return;
    // The callback holds a handle instead of a bare pointer, because this component may be gone
    // when the user picks. The game and round are tested again, since another Init may have
    // cleared them meanwhile.
    auto const onPicked = [self = Handle(this)](int minutes) {
        if (!self || !self->_game || !self->_round)
            return;
        GameTimeUtils::SetStartTimeIntervalForRound(*self->_game, self->_round, minutes * SecondsPerMinute);
        // Draws the label again from the round, so it shows what the model now holds.
        self->Init(self->_game, self->_round);
    };
    // The limits and the present value are all turned into minutes; onPicked turns the answer
    // back, so 8 is stored as 480 seconds.
    AppCanvas::Instance()
        ->OpenResourceToView<Controls::PickerInt>("UI/Elements/PickerInt")
        ->Setup(ScriptLocalization::Get("PickTeeTimeInterval_Title"),
            GameTimeUtils::MinTeeTimeInterval / SecondsPerMinute, GameTimeUtils::MaxTeeTimeInterval / SecondsPerMinute,
            onPicked, ScriptLocalization::Get("PickTeeTimeInterval_Description"), /*startIndex=*/0,
            _round->GenericConfig.StartTimeInterval / SecondsPerMinute, /*showTime=*/true);
}

MemberTable const& TeeTimeIntervalComponent::Members()
{
    static auto const table = MemberTable::Of<TeeTimeIntervalComponent>({
        Field<&TeeTimeIntervalComponent::_interval>(),
        Handler<&TeeTimeIntervalComponent::OnClick_SetInterval>(),
    });
    return table;
}

// ---- GroupSettingsComponent

void GroupSettingsComponent::Setup(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group, bool viewOnly)
{
    // All three are needed. If one is missing, the arrow is hidden and the tap removed, but the
    // labels and the stored game, round and group stay as they were.
    bool const isKnown = game && round && group;
    _arrowIcon->SetActive(isKnown && !viewOnly);
    // Setup can run many times on one component. Without this, the handlers would pile up and one
    // tap would open several pickers; it also takes the tap away when the component becomes
    // view-only.
    _configButton->OnClick.RemoveAll();
    if (!isKnown)
        return;
    _game = game;
    _round = round;
    _group = group;
    _startHole->SetText(ScriptLocalization::Get("SetupStartingHole") + ": " + std::to_string(group->StartHole()));
    _teeTime->SetText(ScriptLocalization::Get("TeeTime") + " "
        + Globalization::ToLocalizedTime(GameTimeUtils::GetAdjustedTimeForGroup(*game, group)));
    if (!viewOnly)
        _configButton->OnClick.Add(this, &GroupSettingsComponent::SetStartingHoleAndTeeTime);
}

void GroupSettingsComponent::SetStartingHoleAndTeeTime() { GroupSettingsPicker::Open(_game, _round, _group); }

void GroupSettingsComponent::SetStartingHole()
{
    if (!_group)
        return;
    // As with the interval, the component may be gone by the time a hole is picked.
    auto const onPicked = [self = Handle(this)](int hole) {
        if (self)
            self->OnStartHolePicked(hole);
    };
    StartHoles::Pick(_round, _group->StartHole(), "PickStartingHole_Description", onPicked);
}

void GroupSettingsComponent::OnStartHolePicked(int hole)
{
    // Setup stores the game together with the group, so a group in hand means that the game is
    // there too.
    Latest(*_game, _group)->SetStartHole(hole);
    _startHole->SetText(ScriptLocalization::Get("SetupStartingHole") + ": " + std::to_string(hole));
    // Moving on concerns the group that is being played now; for another group, the new hole is
    // just stored and shown.
    if (_group->Id() == GameManager::CurrentGroupId())
        StartHoles::GoOn();
}

MemberTable const& GroupSettingsComponent::Members()
{
    static auto const table = MemberTable::Of<GroupSettingsComponent>({
        Field<&GroupSettingsComponent::_arrowIcon>(),
        Field<&GroupSettingsComponent::_configButton>(),
        Field<&GroupSettingsComponent::_startHole>(),
        Field<&GroupSettingsComponent::_teeTime>(),
        Handler<&GroupSettingsComponent::SetStartingHoleAndTeeTime>(),
        Handler<&GroupSettingsComponent::SetStartingHole>(),
    });
    return table;
}

// ---- GroupSettingsPicker

void GroupSettingsPicker::Open(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    AppCanvas::Instance()
        ->OpenResourceToView<GroupSettingsPicker>("UI/Elements/GroupSettingsPicker")
        ->Setup(game, round, group);
}

void GroupSettingsPicker::Setup(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!game || !round || !group)
        return Close();
    _game = game;
    // A key is kept, not the pointer, so that OnClick_Done can find the group as it is then.
    _group = {*game, *group};
    auto const [first, last] = StartHoles::Range(round);
    _startHolePicker->Setup(ScriptLocalization::Get("GroupStartingHole"), first, last, /*callback=*/{}, /*subtitle=*/{},
        /*startIndex=*/0, group->StartHole());
    auto const start = GameTimeUtils::GetAdjustedTimeForGroup(*game, group);
    _teeTimePicker->Open(ScriptLocalization::Get("TeeTime"), start.Hour(), start.Minute());
    _formerHole = group->StartHole();
    // Built from hour and minute alone, as those are what the wheel was given. A start at 9:30:20
    // is remembered as 9:30:00, so the seconds don't look like a change.
    _formerTime = TimeSpan(start.Hour(), start.Minute(), 0);
}

// What wasn't turned here may be another by now, from another phone.
void GroupSettingsPicker::OnClick_Done()
{
    // Null if the group can't be found any more; then nothing is written and the overlay just
    // closes.
    auto const group = GroupActions::Find(_group);
    auto const time = _teeTimePicker->GetCurrentTimeSpan();
    int const hole = _startHolePicker->GetCurrentValue();
    // The wheels are compared with their opening values, not with the group's present ones. Say
    // the hole was 1 at opening and another phone has made it 10: if the user turns only the time,
    // the wheel still reads 1, equals the former hole, and 10 stays.
    if (group && time != _formerTime)
        GameTimeUtils::SetStartTimeForGroup(*_game, group, time);
    if (group && hole != _formerHole)
        group->SetStartHole(hole);
    Close();
}

// Done, Cancel and a Setup with missing data all end here, and the overlay goes back to the pool.
void GroupSettingsPicker::Close() { Stage::PoolingSystem::Release(this); }

MemberTable const& GroupSettingsPicker::Members()
{
    static auto const table = MemberTable::Of<GroupSettingsPicker>({
        Field<&GroupSettingsPicker::_startHolePicker>(),
        Field<&GroupSettingsPicker::_teeTimePicker>(),
        Handler<&GroupSettingsPicker::OnClick_Done>(),
        Handler<&GroupSettingsPicker::OnClick_Cancel>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<TeeTimeIntervalComponent>("TeeTimeIntervalComponent"),
    Stage::ComponentType::Add<GroupSettingsComponent>("GroupSettingsComponent"),
    Stage::ComponentType::Add<GroupSettingsPicker>("GroupSettingsPicker"),
};

}
