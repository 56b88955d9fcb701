// What resources/UI/Developers/SpecimenSetup.xml does.

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Formats/GameFormatDetails.h"
#include "Lark/Setup/Screens/Round/RoundSettingsToggles.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

namespace {

using Shell::AppCanvas;

class SetupSpecimen : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SetupSpecimen>({
            Field<&SetupSpecimen::_private>(),
            Handler<&SetupSpecimen::OnClick_Format>(),
            Handler<&SetupSpecimen::OnClick_Reload>(),
        });
        return table;
    }

private:
    // Takes the current game once, at start; a game that becomes current later does not reach the
    // toggle. Changes are allowed explicitly, without a look at who is signed in.
    void OnStart() override { _private->Setup(GameSession::GameManager::Current(), /*allowedToMakeChanges=*/true); }

    void OnClick_Format()
    {
        // The view is opened first and the typed result set up afterwards, because Setup belongs
        // to the overlay that opening returns.
        AppCanvas::Instance()
            ->OpenResourceToView<Setup::GameFormatDetailsOverlay>("UI/Elements/GameFormatDetailsOverlay")
            ->Setup(Game::GameFormat::StrokePlaySkins, /*adUrl=*/{});
    }

    // Opened without a type, since nothing is called on the result: the notification appears just
    // as its resource defines it.
    void OnClick_Reload() { AppCanvas::Instance()->OpenResourceToView("UI/Elements/TallisGameReloadNotification"); }

    Handle<Setup::EventPrivateToggle> _private;
};

auto const Registered = Stage::ComponentType::Add<SetupSpecimen>("SetupSpecimen");

}

}
