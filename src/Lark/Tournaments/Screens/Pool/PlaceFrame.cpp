/*
 * Draws one place of a placement, for a player or a team, and handles taps on it. Setup keeps
 * copies of the place and the placement, shows or hides the parts by occupancy and state, and then
 * chooses one background, with an icon and a text if the place is free. A tap goes to OnTap if
 * that is set, otherwise to the placement. The style shown last is remembered, so filling a frame
 * again with the same look costs no restyling.
 */
#include "Lark/Tournaments/Screens/Pool/PlaceFrame.h"

#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Tournaments/Services/Sides.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

namespace {

struct FreeTerms {
    char const* Add;
    char const* Pick;
    char const* Required = "";
};

// The kind is checked first, so a place for a team gets the team terms even if it has a side.
FreeTerms GetFreeTerms(Placement::Place const& place, Placement::Kind kind)
{
    if (kind == Placement::Kind::TeamsInGroups)
        return {"Place_AddTeam", "Place_PickTeam"};
    if (place.SuperTeamId == Sides::Red)
        return {"RvB_AddRedPlayer", "RvB_PickRedPlayer", "RvB_RedPlayerRequired"};
    if (place.SuperTeamId == Sides::Blue)
        return {"RvB_AddBluePlayer", "RvB_PickBluePlayer", "RvB_BluePlayerRequired"};
    return {"Place_AddPlayer", "Place_PickPlayer"};
}

}

void PlaceFrame::Setup(Placement::Place const& place, Placement const& placement, bool isRequired)
{
    using enum Placement::State;
    _place = place;
    _placement = placement;
    auto const state = placement.GetState(place);
    bool const isOccupied = placement.Item(place) != 0;
    _occupant->SetActive(isOccupied);
    _swapIcon->SetActive(state == ReadyForSwap);
    // A vacant place shows the free part or, when ready for a move, the target part. A disabled
    // one shows neither.
    _freeElement->SetActive(!isOccupied && state != Disabled && state != ReadyForMove);
    _targetElement->SetActive(state == ReadyForMove);
    // The mark needs an occupant. A vacant place shows its side through the tint of its icons and
    // texts below.
    _sideMark->GetNode()->SetActive(isOccupied && place.SuperTeamId != 0);
    _sideMark->SetBorderColor(Sides::GetColor(place.SuperTeamId));
    auto const color =
        place.SuperTeamId != 0 ? Sides::GetColor(place.SuperTeamId) : Shell::ColorManager::GetColor("CVGREEN");
    for (auto const& label : {_freeIcon, _freeText, _targetIcon, _targetText})
        label->SetColor(color);

    auto const terms = GetFreeTerms(place, placement.Of);
    // The order decides. An occupied place keeps its own style whatever its state, unless it is
    // selected. Among vacant ones, picking a player comes before isRequired, so a required place
    // shows the pick text meanwhile, and the error icon only afterwards.
    if (isOccupied)
        SetBackground(placement.IsSelected(place) ? "slot-picked" : _style);
    else if (state == ReadyForMove)
        SetBackground("slot-target");
    else if (state == SelectPlayerInfo)
        ShowFree("slot-picked", "touch_app", terms.Pick);
    else if (isRequired)
        ShowFree("slot-open", "error", terms.Required);
    else
        ShowFree("slot-open", "add_circle", terms.Add);
}

void PlaceFrame::ShowFree(std::string_view style, std::string_view icon, std::string_view term)
{
    SetBackground(style);
    _freeIcon->SetIcon(icon);
    _freeText->SetTerm(term);
}

void PlaceFrame::SetBackground(std::string_view style)
{
    if (style == _shownStyle)
        return;
    _shownStyle = style;
    // Border and shadow are reset first, or a style that sets neither would keep those of the
    // style before.
    _background->SetBorderWidth(0);
    _background->SetShadow({});
    Stage::Templates::ApplyStyle(*_background, style);
}

void PlaceFrame::OnClick_Select()
{
    // Calls a copy, so that the running function survives if the tap leads to OnTap being
    // replaced.
    if (auto const onTap = OnTap)
        onTap();
    else
        Placement(_placement).Tap(Placement::Place(_place)); // Copies: the page fills this frame anew.
}

MemberTable const& PlaceFrame::Members()
{
    static auto const table = MemberTable::Of<PlaceFrame>({
        Field<&PlaceFrame::_background>(),
        Field<&PlaceFrame::_occupant>(),
        Field<&PlaceFrame::_swapIcon>(),
        Field<&PlaceFrame::_freeElement>(),
        Field<&PlaceFrame::_freeIcon>(),
        Field<&PlaceFrame::_freeText>(),
        Field<&PlaceFrame::_targetElement>(),
        Field<&PlaceFrame::_targetIcon>(),
        Field<&PlaceFrame::_targetText>(),
        Field<&PlaceFrame::_sideMark>(),
        Field<&PlaceFrame::_style>(),
        Handler<&PlaceFrame::OnClick_Select>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlaceFrame>("PlaceFrame");

}
