// Fills resources/UI/Developers/SpecimenHandicaps.xml.

#include <vector>

#include "Lark/Handicaps/Screens/Rounds/PlayerBadge.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

// Gives each badge the type whose number is its place in the list, so the page shows the types
// side by side.
class HandicapsSpecimen final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<HandicapsSpecimen>({Field<&HandicapsSpecimen::_badges>()});
        return table;
    }

private:
    void OnStart() override
    {
        int type = 0;
        // Counts from 0, so the third badge gets BadgeType(2). The page must not hold more badges
        // than there are types.
        for (auto const& badge : _badges)
            badge->SetBadge(Handicaps::BadgeType(type++));
    }

    std::vector<Handle<Handicaps::PlayerBadge>> _badges; // One of each type, in their order.
};

static auto const Registered = Stage::ComponentType::Add<HandicapsSpecimen>("HandicapsSpecimen");

}
