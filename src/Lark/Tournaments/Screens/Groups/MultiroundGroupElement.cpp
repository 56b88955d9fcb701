/*
 * Lays out a group's players in rows of two, using a fixed set of place elements. The slots of the
 * layout's sections are taken in turn and packed into the elements from the front, then the
 * elements left over are hidden. A slot keeps its own order number whichever element shows it, so
 * the place that it refers to doesn't shift.
 */
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Tournaments/Screens/Groups/GroupCard.h"
#include "Lark/Tournaments/Screens/Pool/PlayerPlace.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;

// A group of an individual format: UI/Tournaments/Groups/PlayerCard. Free places show only while editing.
class MultiroundGroupElement final : public GroupCard {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundGroupElement, GroupCard>({
            Field<&MultiroundGroupElement::_playerElements>(),
        });
        return table;
    }

private:
    static constexpr float SlotHeight = 148;
    static constexpr float Gap = 16;

    float ShowPlaces(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group,
        Options const& options) override
    {
        size_t count = 0;
        for (auto const& section : Lark::Setup::GroupLayout::GetSections(*game, *round, *group)) {
            for (auto const& slot : section.Slots) {
                // A skipped slot uses up no element, so outside editing the players close up over
                // free places. Slots beyond the last element aren't shown.
                if (count == _playerElements.size() || (!slot.Player.IsValid() && !options.Places.IsEditing()))
                    continue;
                _playerElements[count++]->Setup(PlayerFacts::InGroup(*game, *round, slot.Player),
                    {.GroupId = group->Id(), .Order = slot.Order}, options.Places);
            }
        }
        for (auto const& spare : std::span(_playerElements).subspan(count))
            spare->GetNode()->SetActive(false);
        // Rounds up to whole rows: 3 places need (3 + 1) / 2 = 2 rows, which take 2 * 164 - 16 =
        // 312, without a gap below the last.
        return float((count + 1) / 2) * (SlotHeight + Gap) - Gap;
    }

    std::vector<Handle<PlayerPlace>> _playerElements;
};

static auto const Registered = Stage::ComponentType::Add<MultiroundGroupElement>("MultiroundGroupElement");

}
