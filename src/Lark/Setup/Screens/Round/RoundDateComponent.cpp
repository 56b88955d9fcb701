/*
 * Shows a round's start and lets the user move it to another day or time. Init draws the labels; a
 * tap opens a picker, whose handler changes the round and draws the labels again from the
 * resulting date. Which round is edited, which dates are allowed and which name goes into error
 * reports are virtual, so RvBDateComponent reuses the whole flow with its own answers. The edited
 * round is asked for both at the tap and at the pick.
 */
#include "Lark/Setup/Screens/Round/RoundDateComponent.h"

#include "Device/Clock.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Lark/Controls/Input/Pickers/TimePicker.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Services/NewGame.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using namespace Game;
using namespace Texts;
namespace GameManager = GameSession::GameManager;

void RoundDateComponent::Init(GameEventPtr const& game, EventRoundPtr const& round)
{
    // Stored even when incomplete. The base class edits the current round instead, but
    // RvBDateComponent edits this one, so an empty Init also stops its actions.
    _shown = {game, round};
    if (!game || !round) {
        if (_dateText)
            _dateText->SetText("");
        if (_optionalTimeText)
            _optionalTimeText->SetText("");
        return;
    }
    if (_inputBlock)
        _inputBlock->SetActive(game->Competition.IsActive());
    SetDate(GameTimeUtils::GetAdjustedTimeForRound(*game, round));
}

void RoundDateComponent::SetDate(DateTime date)
{
    // A template may have either label, both or neither; the time label is filled regardless of
    // whether the date label includes the time.
    if (_dateText) {
        _dateText->SetText(_includeTimeWithDate ? Globalization::ToLocalizedDateTime(date)
                                                : Globalization::ToLocalizedDate(date, "d"));
    }
    if (_optionalTimeText)
        _optionalTimeText->SetText(Globalization::ToLocalizedTime(date));
}

RoundDateComponent::Target RoundDateComponent::EditedRound() const
{
    // Read afresh at each call, so a pick goes to the round that is current then, even if another
    // one was current when the picker opened.
    return {GameManager::Current(), GameManager::CurrentRound()};
}

std::optional<RoundDateComponent::Bounds> RoundDateComponent::DateBounds(GameEvent const& game) const
{
    // Last stays empty: a plain game has an earliest start but sets no latest one here.
    return Bounds{.First = GameTimeUtils::GetStartTimeLimitForGame(game)};
}

bool RoundDateComponent::CanEdit(Target const& target, std::string_view action) const
{
    if (target.Game && target.Round)
        return true;
    // If both are missing, the game is the one reported.
    ReportError(target.Game ? Error::InvalidRound() : Error::InvalidGame(), ErrorSource(), action);
    return false;
}

void RoundDateComponent::OnClick_SetDate()
{
    auto const target = EditedRound();
    if (!CanEdit(target, "OnClick_SetDate"))
        return;
    auto const bounds = DateBounds(*target.Game);
    // No bounds means that the allowed dates can't be told, so the picker isn't opened at all.
    if (!bounds) {
        ReportError(Error::InvalidGame(), ErrorSource(), "OnClick_SetDate");
        return;
    }
    auto const picker =
        Shell::AppCanvas::Instance()->OpenResourceToView<Controls::DatePicker>("UI/Elements/PickerDate");
    picker->OnValuePicked.Add(this, &RoundDateComponent::OnDatePicked);
    picker->Open(ScriptLocalization::Get("StartDate"), bounds->First, Device::Clock::Get().UtcNow().Year() + 1,
        GameTimeUtils::GetAdjustedTimeForRound(*target.Game, target.Round), /*isOverlay=*/true, bounds->Last,
        Controls::ErrorTextType::Rounds);
}

void RoundDateComponent::OnDatePicked(DateTime date)
{
    auto const [game, round] = EditedRound();
    // A default-constructed date counts as no choice and leaves the round alone.
    if (!game || !round || date == DateTime())
        return;
    // The labels show the date that MoveToDay returns, not the raw pick, so they follow the
    // round's actual start.
    SetDate(MoveToDay(*game, round, date));
}

void RoundDateComponent::OnClick_SetTime()
{
    auto const target = EditedRound();
    if (!CanEdit(target, "OnClick_SetTime"))
        return;
    auto const start = GameTimeUtils::GetAdjustedTimeForRound(*target.Game, target.Round);
    auto const picker =
        Shell::AppCanvas::Instance()->OpenResourceToView<Controls::TimePicker>("UI/Elements/PickerTime");
    picker->OnValuePicked.Add(this, &RoundDateComponent::OnTimePicked);
    picker->Open(ScriptLocalization::Get("StartTime"), start.Hour(), start.Minute());
}

void RoundDateComponent::OnTimePicked(TimeSpan time)
{
    auto const [game, round] = EditedRound();
    // A pick of 00:00 therefore changes neither the round nor the labels.
    if (game && round && time != TimeSpan()) // Midnight stands for no time.
        SetDate(GameTimeUtils::SetTimeForRound(*game, round, time));
}

MemberTable const& RoundDateComponent::Members()
{
    // Optional entries can be null, which is why Init and SetDate test them before use.
    static auto const table = MemberTable::Of<RoundDateComponent>({
        Field<&RoundDateComponent::_dateText>().Optional(),
        Field<&RoundDateComponent::_optionalTimeText>().Optional(),
        Field<&RoundDateComponent::_inputBlock>().Optional(),
        Field<&RoundDateComponent::_includeTimeWithDate>(),
        Handler<&RoundDateComponent::OnClick_SetDate>(),
        Handler<&RoundDateComponent::OnClick_SetTime>(),
    });
    return table;
}

// ---- RvBDateComponent

std::optional<RoundDateComponent::Bounds> RvBDateComponent::DateBounds(GameEvent const&) const
{
    // The limits come from the current event and not from the game passed in. Without an event, or
    // with one whose id is still 0, there are none, and OnClick_SetDate reports an error.
    auto const& event = Services::Need<GameSession::GameService>().RvBService.CurrentSuperGameEvent();
    if (!event || event->Id() == 0)
        return std::nullopt;
    auto const first = GameTimeUtils::GetStartTimeLimitForSuperGame(*event);
    // The window runs for six months from the event's earliest start: from 10 March, it ends on 10
    // September.
    return Bounds{first, first.AddMonths(6)};
}

MemberTable const& RvBDateComponent::Members()
{
    static auto const table = MemberTable::Of<RvBDateComponent, RoundDateComponent>({

    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<RoundDateComponent>("RoundDateComponent"),
    Stage::ComponentType::Add<RvBDateComponent>("RvBDateComponent"),
};

}
