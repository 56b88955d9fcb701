/*
 * Fills a card with one round, its day and its start time, and offers the round's removal in a
 * bottom menu. Setup keeps the round and the source, which OnClick_More needs for the menu's title
 * and the delete request, so it has to run before a click. Removing does not touch the card
 * itself; the request goes to UserRoundsService.
 */
#include "Lark/Play/Screens/Rounds/OpenRoundCard.h"

#include "Core/DateTimeExtensions.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Results/Screens/PlayedGameElement.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using Results::UserRoundsService;

// The round is read without a null check, so callers have to leave null entries out, as
// OngoingRoundWidget and OpenRoundsView both do.
void OpenRoundCard::Setup(Results::LegacyRoundPtr const& round, int64_t userId, std::string source)
{
    _round = round;
    _source = std::move(source);
    _element->SetData(round, userId);
    _date->SetActive(false); // The card has its own.

    auto const start = Game::GameTimeUtils::GetAdjustedTimeForRound(round->StartTime, round->ClubTimezone);
    // Start and present are both taken with the club's time zone, so that "today" means the day at
    // the club and not the one on the device.
    bool const isToday =
        DateTimeExtensions::DaysBetween(start, TimezoneUtils::GetCurrentTimeInZone(round->ClubTimezone)) == 0;
    _day->SetText(isToday ? Texts::ScriptLocalization::Get("OpenRounds_Today")
                          : Texts::Globalization::ToLocalizedDate(start, "ddd"));
    // The pattern is the 24-hour one: a start at five past nine in the evening reads 21:05.
    _time->SetText(Format::Date(start, "HH:mm"));
}

void OpenRoundCard::OnClick_More()
{
    using namespace Controls;
    auto const remove = [round = _round, source = _source](bool) { // The card may show another round by then.
        TaskUtils::Forget(
            Services::Need<UserRoundsService>().DeleteRound(round, /*onDelete=*/{}, /*onCancel=*/{}, source));
    };
    BottomMenuOverlay::Open(Texts::Outside(_round->Name), /*showCloseButton=*/true,
        {*ButtonListHelper::Get(ButtonListType::DeleteRound, remove)});
}

MemberTable const& OpenRoundCard::Members()
{
    static auto const table = MemberTable::Of<OpenRoundCard>({
        Field<&OpenRoundCard::_element>(),
        Field<&OpenRoundCard::_date>(),
        Field<&OpenRoundCard::_day>(),
        Field<&OpenRoundCard::_time>(),
        Handler<&OpenRoundCard::OnClick_More>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<OpenRoundCard>("OpenRoundCard");

}
