#pragma once

#include "Lark/Statistics/Model/Head2Head.h"
#include "Lark/Statistics/Screens/Filter/StatsFilterOverlay.h"
#include "Stage/Component.h"

#include <vector>

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

class StatsLBRow;

// The two golfers of a comparison, the rows that each has won, and the rows.
class Head2HeadTable final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetPlayers(std::vector<FilteredPlayer> const& players);
    void SetRows(std::vector<Head2Head::Row> const& rows, bool showsResult, bool animated);

private:
    std::vector<Handle<Media::UserAvatar>> _avatars;
    std::vector<Handle<Stage::Label>> _names;
    std::vector<Handle<Stage::Label>> _subTitles;
    Handle<Stage::Label> _result;
    Handle<Stage::Node> _leaderboard;
    Handle<StatsLBRow> _lbRowElement;
};

}
