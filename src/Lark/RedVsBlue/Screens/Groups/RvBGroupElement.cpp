#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/RedVsBlue/Screens/Rounds/RvBTeamHandicapOverlay.h"
#include "Lark/RedVsBlue/Services/MatchPlacing.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Groups/GroupCard.h"
#include "Lark/Tournaments/Screens/Pool/PlayerPlace.h"
#include "Lark/Tournaments/Screens/Teams/TeamHeader.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using namespace Game;
using namespace Tournaments;

// A group of a Red-vs-Blue round: UI/RedVsBlue/Groups/Card. Each of its two rows is a team: a match in singles, else a
// pair. Unless it is being edited, free slots show only in a row without anybody.
class RvBGroupElement final : public GroupCard {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RvBGroupElement, GroupCard>({
            Field<&RvBGroupElement::_teamHeaders>(),
            Field<&RvBGroupElement::_playerElements>(),
            Field<&RvBGroupElement::_secondTeamElement>(),
        });
        return table;
    }

private:
    static constexpr float HeightSmall = 212;
    static constexpr float HeightLarge = 440;

    float ShowPlaces(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group,
        Options const& options) override
    {
        bool hasSecondRow = round->MaxPlayersInGroup() > 3;
        for (int row = 0; row < 2; ++row) {
            PlayerRef const entries[] = {
                MatchPlacing::GetEntry(*group, 2 * row + 1), MatchPlacing::GetEntry(*group, 2 * row + 2)};
            auto const firstUserId = entries[0].IsValid() ? entries[0].UserId : entries[1].UserId;
            hasSecondRow |= row == 1 && firstUserId != 0;
            ShowHeader(game, round, group, game->GetTeamByUserId(firstUserId), row, options);
            for (int slot = 2 * row + 1; auto const& entry : entries) {
                auto& element = *_playerElements[size_t(slot - 1)];
                if (entry.IsValid() || firstUserId == 0 || options.Places.IsEditing()) {
                    element.Setup(PlayerFacts::InGroup(*game, *round, entry),
                        {.GroupId = group->Id(), .SuperTeamId = MatchPlacing::GetSide(*round, slot), .Order = slot},
                        options.Places, MatchPlacing::IsPlayerRequired(*round, *group, slot));
                } else {
                    element.GetNode()->SetActive(false);
                }
                ++slot;
            }
        }
        _secondTeamElement->SetActive(hasSecondRow);
        return hasSecondRow ? HeightLarge : HeightSmall;
    }

    void ShowHeader(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group,
        TeamPtr const& team, int row, Options const& options)
    {
        bool const isSingles = MatchPlacing::IsSingles(*round);
        TeamHeader::Options header{.DefaultName = std::string(isSingles ? TeamUtils::MatchName : TeamUtils::PairName),
            .Color = isSingles ? Shell::ColorManager::GetColor("CV_TEXT_DARK_GRAY")
                               : RvBUtils::GetTeamColor(row == 0 ? RvBUtils::RedTeamId : RvBUtils::BlueTeamId),
            .ShowsHandicap = ShowsTeamHandicap(*round)};
        if (!team && options.Places.Is == Placement::Mode::ViewOnly)
            header.DefaultName = Texts::ScriptLocalization::Get("Empty");
        if (options.Places.IsEditing() && !options.Places.HasSelection()) {
            header.OnTyping = isSingles ? nullptr : options.OnTyping;
            header.OnAdjustHandicaps = [=] { RvBTeamHandicapOverlay::Open(game, round, group, team); };
        }
        _teamHeaders[size_t(row)]->Setup(team, std::move(header));
    }

    std::vector<Handle<TeamHeader>> _teamHeaders;
    std::vector<Handle<PlayerPlace>> _playerElements;
    Handle<Stage::Node> _secondTeamElement;
};

static auto const Registered = Stage::ComponentType::Add<RvBGroupElement>("RvBGroupElement");

}
