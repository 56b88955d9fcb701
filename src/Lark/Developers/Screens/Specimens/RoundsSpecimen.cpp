// Fills resources/UI/Developers/SpecimenRounds.xml.

#include <vector>

#include "Lark/Play/Screens/Players/PlayerScoreComponent.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

namespace {

class RoundsSpecimen : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RoundsSpecimen>({Field<&RoundsSpecimen::_scores>()});
        return table;
    }

private:
    void OnStart() override
    {
        // Pairs the texts with the elements by position: over par, a match lead, a match deficit
        // and a withdrawal. With fewer than four elements in the page at() throws; further ones
        // stay as they are.
        for (size_t index = 0; auto const score : {"+12", "3U", "10D", "WD"})
            _scores.at(index++)->Setup(score, /*customColor=*/{});
    }

    std::vector<Handle<Play::PlayerScoreComponent>> _scores;
};

auto const Registered = Stage::ComponentType::Add<RoundsSpecimen>("RoundsSpecimen");

}

}
