#pragma once

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Media {

class MediaTiles;

// The first photos and videos of a round (template UI/Media/Gallery/GameMedia). Hidden while there are none.
class GameMediaElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> Setup(int64_t roundId);

private:
    void OnClick_ShowAllMedia();

    Handle<MediaTiles> _tiles;
    Handle<Stage::Node> _allMediaButton;
    int _mediaLimit = 12;

    int64_t _roundId = 0;
    Stage::LatestLoad _load{this};
};

}
