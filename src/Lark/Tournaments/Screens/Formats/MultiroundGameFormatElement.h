#pragma once

#include <cstdint>
#include <functional>

#include "Stage/Component.h"

namespace Lark::Setup {
class GameFormatIcon;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// A format as a tile to tap: UI/Tournaments/Formats/Tile.
class MultiroundGameFormatElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int64_t id, std::function<void(int64_t)> formatSelectedCallback);

private:
    void OnClick_Select();

    Handle<Stage::Label> _name;
    Handle<Setup::GameFormatIcon> _image;
    std::function<void(int64_t)> _callback;
    int64_t _id = 0;
};

}
