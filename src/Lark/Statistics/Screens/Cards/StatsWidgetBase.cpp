/*
 * Does what all cards share: it keeps the data, sets the frame to filled or empty, names the
 * filter and then lets the card fill itself. Both Setup methods end in Show, but the one for a
 * bare record clears the kept data first, so such a card has no user, list or filter. OpenRound
 * leaves the sheet for the page of a round.
 */
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"

#include "Core/Format.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <utility>

namespace Lark::Statistics {

using namespace Stage;
using Shell::Router;
using Texts::ScriptLocalization::Get;

void StatsWidgetBase::Setup(CardData data)
{
    _data = std::move(data);
    // Not every template has an ad element, and only this Setup tries to show it.
    if (_adElement && _showsAd)
        _adElement->TryShow();
    Show(RecordOf(_data.Stats));
}

void StatsWidgetBase::Setup(StatsObject const& record)
{
    auto const former = std::exchange(_data, {}); // The record may be one of its list.
    Show(record);
}

void StatsWidgetBase::Show(StatsObject const& record)
{
    bool const hasData = HasData(record);
    _contentCg->SetAlpha(hasData ? 1 : _emptyContentAlpha);
    _contentCg->IsInteractable = hasData;
    _emptyChart->SetActive(!hasData);
    SetFilterText();
    Fill(hasData ? record : RecordOf(nullptr));
}

void StatsWidgetBase::SetFilterText()
{
    auto const& filter = _data.Filter;
    if (!filter)
        return _filterText->SetText("");
    // The last 10 rounds get a text with their number. The same 10 with a course or a date as well
    // read "Custom".
    bool const isLastRounds =
        filter->Rounds >= 1 && filter->StartDate.IsDefault() && filter->EndDate.IsDefault() && !filter->Course;
    _filterText->SetText(isLastRounds ? RoundCountToReadableString(filter->Rounds) : Get("Custom"));
}

void StatsWidgetBase::TrackAdImpression() const
{
    if (_adElement)
        _adElement->TrackImpression();
}

void StatsWidgetBase::OpenRound(int64_t roundId) const
{
    // Built before the sheet that holds this card is released, so nothing after the release reads
    // a member.
    auto const route = Format::Text("/roundsummaryview/{0}/{1}", roundId, _data.UserId);
    PoolingSystem::Release(GetNode()->GetComponentInParent<Controls::SheetOverlay>());
    Router::Next(route);
}

MemberTable const& StatsWidgetBase::Members()
{
    static auto const table = MemberTable::Of<StatsWidgetBase>({
        Field<&StatsWidgetBase::_filterText>(),
        Field<&StatsWidgetBase::_contentCg>(),
        Field<&StatsWidgetBase::_emptyChart>(),
        Field<&StatsWidgetBase::_adElement>().Optional(),
        Field<&StatsWidgetBase::_showsAd>(),
    });
    return table;
}

}
