/*
 * Fills one row of a landing page from a round summary and runs the row's action on a tap. Setup
 * writes the texts, keeps the summary's callback and passes the status to SetStatus, which gets a
 * text term and a mark colour from LookOf and then tints the text, the mark and the plate. The row
 * keeps no game data, so a changed round shows only after another Setup.
 */
#include "Lark/Tournaments/Screens/Landing/LandingPageRoundElement.h"

#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Shell::ColorManager;
using State = RoundSummary::State;

namespace {

struct StatusLook {
    char const* Term = nullptr;
    char const* MarkColor = nullptr;
};

// None gives a look with null pointers, which SetStatus takes as no text and a clear mark.
StatusLook LookOf(State state)
{
    switch (state) {
    case State::CreateGroupings:
        return {"MRRoundStatus_CreateGroupings", "STATS_ORANGE"};
    case State::Open:
        return {"MRRoundStatus_Open", "CHART_GREEN"};
    case State::Scoring:
        return {"MRRoundStatus_Scoring", "CHART_GREEN"};
    case State::Finished:
        return {"MRRoundStatus_Finished", "CV_TEXT_GRAY"};
    case State::None:
        break;
    }
    return {};
}

}

void LandingPageRoundElement::Setup(RoundSummary round, bool isFirst)
{
    // The summary is taken by value, so its callback can be moved out while the other fields stay
    // readable below.
    _open = std::move(round.Open);
    _line->SetActive(!isFirst);
    _name->SetText(EventScreens::RoundTitle(round.Order));
    _gameFormatName->SetText(round.Format);
    _gameFormatName->GetNode()->SetActive(!round.Format.empty());
    _courseAndClub->SetText(round.CourseAndClub);
    _date->SetText(Texts::Globalization::ToLocalizedDate(round.StartTime, "d"));
    SetStatus(round.Status);
}

void LandingPageRoundElement::SetStatus(State state)
{
    auto const look = LookOf(state);
    // Scoring alone counts as live. Open has the same green mark, but keeps the default ink and
    // the white plate.
    bool const isLive = state == State::Scoring;
    _status->SetText(look.Term ? Texts::ScriptLocalization::Get(look.Term) : "");
    _status->SetColor(ColorManager::GetColor(isLive ? "CVGREEN" : "INK_DEFAULT"));
    _statusIcon->SetColor(look.MarkColor ? ColorManager::GetColor(look.MarkColor) : Stage::Color::Clear());
    _plate->SetColor(isLive ? ColorManager::GetColor("MINT") : Stage::Color::White());
}

// Needs a Setup with a callback first, as calling an empty std::function throws.
void LandingPageRoundElement::OnClick_OpenManagement()
{
    auto const open = _open; // The page may fill its rows again meanwhile.
    open();
}

MemberTable const& LandingPageRoundElement::Members()
{
    static auto const table = MemberTable::Of<LandingPageRoundElement>({
        Field<&LandingPageRoundElement::_plate>(),
        Field<&LandingPageRoundElement::_line>(),
        Field<&LandingPageRoundElement::_name>(),
        Field<&LandingPageRoundElement::_gameFormatName>(),
        Field<&LandingPageRoundElement::_courseAndClub>(),
        Field<&LandingPageRoundElement::_date>(),
        Field<&LandingPageRoundElement::_status>(),
        Field<&LandingPageRoundElement::_statusIcon>(),
        Handler<&LandingPageRoundElement::OnClick_OpenManagement>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<LandingPageRoundElement>("LandingPageRoundElement");

}
