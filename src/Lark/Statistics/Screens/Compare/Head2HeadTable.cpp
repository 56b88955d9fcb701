#include "Lark/Statistics/Screens/Compare/Head2HeadTable.h"

#include "Core/Format.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Statistics/Screens/Compare/StatsLBRow.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <string>

namespace Lark::Statistics {

using namespace Stage;

void Head2HeadTable::SetPlayers(std::vector<FilteredPlayer> const& players)
{
    for (size_t side = 0; side < players.size(); ++side) {
        auto const& [user, filter] = players[side];
        _avatars.at(side)->Setup(user);
        _names.at(side)->SetText(Texts::Outside(user->FullName()));
        _subTitles.at(side)->SetText(filter.StartDate.IsDefault() ? RoundCountToReadableString(filter.Rounds)
                                                                  : std::to_string(filter.StartDate.Year()));
    }
}

void Head2HeadTable::SetRows(std::vector<Head2Head::Row> const& rows, bool showsResult, bool animated)
{
    auto const wins = [&](Head2Head::Winner winner) {
        return int(std::ranges::count(rows, winner, &Head2Head::Row::Winner));
    };
    _result->GetNode()->SetActive(showsResult && !rows.empty());
    _result->SetText(Format::Text("{0}<i>-</i>{1}", wins(Head2Head::Winner::Left), wins(Head2Head::Winner::Right)));

    PoolingSystem::ReleaseChildren(_leaderboard.Get());
    for (size_t index = 0; index < rows.size(); ++index)
        PoolingExtensions::AddChildren(_leaderboard.Get(), _lbRowElement->GetNode())
            ->GetComponent<StatsLBRow>()
            ->Setup(rows[index], /*showBG=*/index % 2 == 1, animated);
}

MemberTable const& Head2HeadTable::Members()
{
    static auto const table = MemberTable::Of<Head2HeadTable>({
        Field<&Head2HeadTable::_avatars>(),
        Field<&Head2HeadTable::_names>(),
        Field<&Head2HeadTable::_subTitles>(),
        Field<&Head2HeadTable::_result>(),
        Field<&Head2HeadTable::_leaderboard>(),
        Field<&Head2HeadTable::_lbRowElement>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<Head2HeadTable>("Head2HeadTable");

}
