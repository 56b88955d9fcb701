// What resources/UI/Developers/SpecimenTournaments.xml does.

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Formats/GameFormatDetails.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Tournaments/Screens/Formats/MultiroundGameFormatElement.h"
#include "Lark/Tournaments/Screens/Formats/MultiroundGameFormatFilter.h"
#include "Lark/Tournaments/Screens/Landing/TournamentButtonsElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

namespace {

// Links the filter to the tile: a change of filter hands over format ids, and the tile shows the
// first of them. The tile in turn calls Explain with the id of its format.
class TournamentsSpecimen : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<TournamentsSpecimen>({
            Field<&TournamentsSpecimen::_buttons>(),
            Field<&TournamentsSpecimen::_filter>(),
            Field<&TournamentsSpecimen::_tile>(),
        });
        return table;
    }

private:
    void OnStart() override
    {
        _buttons->Setup(GameSession::GameManager::Current());
        // Gives the tile a format to show before the filter has reported anything.
        _tile->Setup(Game::GameFormat::StrokePlayIndividual, Explain);
        // With ids 7 and 9 the tile changes to 7. An empty result leaves the tile on its last
        // format, as front() on an empty vector is undefined.
        _filter->Setup(Game::EventRound(), /*isPrimary=*/true, [this](std::vector<int64_t> const& formatIds) {
            if (!formatIds.empty())
                _tile->Setup(formatIds.front(), Explain);
        });
    }

    // Static, so it can be handed to the tile as a plain function that does not depend on this
    // component's lifetime. It opens the details overlay and then sets it up for the given format.
    static void Explain(int64_t formatId)
    {
        Shell::AppCanvas::Instance()
            ->OpenResourceToView<Setup::GameFormatDetailsOverlay>("UI/Elements/GameFormatDetailsOverlay")
            ->Setup(formatId, /*adUrl=*/{});
    }

    Handle<Tournaments::TournamentButtonsElement> _buttons;
    Handle<Tournaments::MultiroundGameFormatFilter> _filter;
    Handle<Tournaments::MultiroundGameFormatElement> _tile;
};

auto const Registered = Stage::ComponentType::Add<TournamentsSpecimen>("TournamentsSpecimen");

}

}
