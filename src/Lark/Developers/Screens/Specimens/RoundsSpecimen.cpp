// Fills resources/UI/Developers/SpecimenRounds.xml.

#include <vector>

#include "Core/TaskUtils.h"
#include "Lark/Play/Screens/MyGame/MyGameWidget.h"
#include "Lark/Play/Screens/Players/PlayerScoreComponent.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

namespace {

class RoundsSpecimen : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table =
            MemberTable::Of<RoundsSpecimen>({Field<&RoundsSpecimen::_myGame>(), Field<&RoundsSpecimen::_scores>()});
        return table;
    }

private:
    void OnStart() override
    {
        TaskUtils::Forget(_myGame->Setup(Shell::SignedInUserId()));
        for (size_t index = 0; auto const score : {"+12", "3U", "10D", "WD"})
            _scores.at(index++)->Setup(score, /*customColor=*/{});
    }

    Handle<Play::MyGameWidget> _myGame;
    std::vector<Handle<Play::PlayerScoreComponent>> _scores;
};

auto const Registered = Stage::ComponentType::Add<RoundsSpecimen>("RoundsSpecimen");

}

}
