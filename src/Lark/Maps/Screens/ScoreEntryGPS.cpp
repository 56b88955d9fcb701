/*
 * Shows in score entry how far the green is, and switches between the nodes that lead to the map
 * or say why there is none. UpdateGPSIndicators weighs the round's rules, the hole's coordinates
 * and the golfer's choice, and starts or drops the listener accordingly. ShowDistance then runs
 * after each new or lost position, and also at the end of UpdateGPSIndicators and Close. It looks
 * up hole, position and units afresh each time, so only _isAllowed must be set before it.
 * MapButton reads its answer from the nodes as UpdateGPSIndicators left them.
 */
#include "Lark/Maps/Screens/ScoreEntryGPS.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Maps/Screens/MapUtils.h"
#include "Lark/Maps/Services/InRoundGps.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/UserUnits.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Maps {

using namespace GameSession;
using Texts::ScriptLocalization::Get;

void ScoreEntryGPS::UpdateGPSIndicators(Game::EventRound const& round)
{
    // A hole without coordinates is treated like one whose coordinates are invalid, so one test
    // covers both.
    bool const hasMap = InRoundGps::CurrentHole().FairwayGps.value_or(FairwayGPS()).IsValid();
    _isAllowed = !round.GenericConfig.DisableGPS;
    if (!_isAllowed || !hasMap || !InRoundGps::IsEnabled()) {
        _locations.reset(); // The receiver would drain the battery for the whole round.
    } else if (!_locations) {
        // A listener that already runs is kept from hole to hole, since its callback looks up the
        // current hole itself.
        _locations.emplace([this] { ShowDistance(); });
        Services::Need<LocationService>().EnsurePermissions(); // After a restart, no other screen has asked yet.
    }
    // A new listener calls back only with the next position, and a dropped one not at all, so the
    // labels are filled here.
    ShowDistance();

    // Exactly one of the three is active: no map beats everything, then the golfer's choice
    // decides. The round's ban isn't shown here but handled in MapButton.
    _viewMapButton->SetActive(hasMap && InRoundGps::IsEnabled());
    _locSettingsOff->SetActive(hasMap && !InRoundGps::IsEnabled());
    _noGpsAvailable->SetActive(!hasMap);
}

void ScoreEntryGPS::Close()
{
    // Must come before ShowDistance, which then sees no coordinates and replaces the last distance
    // with a dash and the hole number.
    _isAllowed = false;
    _locations.reset();
    ShowDistance();
}

void ScoreEntryGPS::ShowDistance()
{
    auto const ends = _isAllowed ? InRoundGps::CurrentHole().FairwayGps.value_or(FairwayGPS()) : FairwayGPS();
    // Without a fix, the caption and the starting point below both fall back to the hole's length
    // from the tee.
    auto const fix = ends.IsValid() ? InRoundGps::FixNear(InRoundGps::CurrentHole()) : std::nullopt;
    _caption->SetText(fix ? Get("ScoreEntryGPS_ToGreen") : Get("ScoreEntryGPS_Length"));
    if (!ends.Teebox.IsValid() || !ends.Green.IsValid()) {
        _distance->SetText("-");
        _shortDistance->SetText(Format::Text("{0} {1}", Get("Hole"), GameManager::CurrentHole()));
        return;
    }

    auto const& units = MapUtils::Units();
    auto const metres = WholeMetres(fix.value_or(ends.Teebox.AsVector2()), ends.Green.AsVector2());
    auto const number = units.DistanceToYardsOrMeters(metres, /*includeUnit=*/false, /*scaleUnit=*/true);
    // Long distances go without the small line for the unit.
    _distance->SetText(metres > Shell::UserUnits::DistanceToShowMilesAndKilometers
            ? number
            : Format::Text("{0}\n<size={1}>{2}</size>", number, _unitTextFontSize, units.UsedUnitSystemAsString()));
    _shortDistance->SetText(MapUtils::DistanceWithUnit(metres));
}

Stage::Node* ScoreEntryGPS::MapButton() const
{
    // Null also when the round forbids GPS, even though UpdateGPSIndicators may have left one of
    // the buttons active.
    if (!_isAllowed || _noGpsAvailable->IsSelfActive())
        return nullptr;
    return _viewMapButton->IsSelfActive() ? _viewMapButton.Get() : _locSettingsOff.Get();
}

void ScoreEntryGPS::OnClick_OpenGPSView()
{
    Services::Need<GameService>().Analytics.Log("GameBottomBar_CourseGPSButton");
    Shell::Router::Next("/gps/" + std::to_string(GameManager::CurrentRoundId()));
}

void ScoreEntryGPS::OnClick_OpenSupport()
{
    TaskUtils::Forget(
        Shell::PopupManager::Ok(Get("Popup_GPS_Unavailable_Title"), Get("Popup_GPS_Unavailable_Content")));
}

MemberTable const& ScoreEntryGPS::Members()
{
    static auto const table = MemberTable::Of<ScoreEntryGPS>({
        Field<&ScoreEntryGPS::_viewMapButton>(),
        Field<&ScoreEntryGPS::_locSettingsOff>(),
        Field<&ScoreEntryGPS::_noGpsAvailable>(),
        Field<&ScoreEntryGPS::_caption>(),
        Field<&ScoreEntryGPS::_distance>(),
        Field<&ScoreEntryGPS::_shortDistance>(),
        Field<&ScoreEntryGPS::_unitTextFontSize>(),
        Handler<&ScoreEntryGPS::OnClick_OpenGPSView>(),
        Handler<&ScoreEntryGPS::OnClick_OpenSupport>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ScoreEntryGPS>("ScoreEntryGPS");

}
