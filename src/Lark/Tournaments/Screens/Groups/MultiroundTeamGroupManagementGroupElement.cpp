/*
 * Shows a group of a team format as one full-width place or as half-width ones. The group's teams
 * are fitted to the number of places and handed to the elements by index, and elements without an
 * entry are hidden.
 */
#include "Lark/Tournaments/Screens/Groups/GroupCard.h"
#include "Lark/Tournaments/Screens/Groups/TeamPlace.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;

// A group of a team format, with places for one team or for two: UI/Tournaments/Groups/TeamCard. Free places show only
// while editing.
class MultiroundTeamGroupManagementGroupElement final : public GroupCard {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundTeamGroupManagementGroupElement, GroupCard>({
            Field<&MultiroundTeamGroupManagementGroupElement::_teamElements>(),
        });
        return table;
    }

private:
    float ShowPlaces(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group,
        Options const& options) override
    {
        // A team as large as the group leaves no room for a second one: in groups of 4, teams of 4
        // give one place and teams of 2 give two.
        bool const isSingleTeam = round->MaxTeams() == 1 || round->MaxPlayersInTeam() >= round->MaxPlayersInGroup();
        auto teams = GroupPlacing::GetTeams(*game, *group);
        size_t const placeCount = isSingleTeam ? 1 : 2;
        // Editing pads the list with empty entries, which become the free places. Otherwise it is
        // cut if too long but not padded, so a lone team in a group for two is shown by itself at
        // half width.
        if (options.Places.IsEditing() || teams.size() > placeCount)
            teams.resize(placeCount);
        for (size_t index = 0; index < _teamElements.size(); ++index) {
            auto& place = *_teamElements[index];
            if (index < teams.size()) {
                place.Setup(game, *round, group, teams[index], options.Places,
                    isSingleTeam ? TeamPlace::Width::Full : TeamPlace::Width::Half);
            } else {
                place.GetNode()->SetActive(false);
            }
        }
        // The places share one row, so the first one's height stands for them all. Without teams
        // the places take no height.
        return teams.empty() ? 0 : _teamElements.front()->GetNode()->Height();
    }

    std::vector<Handle<TeamPlace>> _teamElements;
};

static auto const Registered =
    Stage::ComponentType::Add<MultiroundTeamGroupManagementGroupElement>("MultiroundTeamGroupManagementGroupElement");

}
