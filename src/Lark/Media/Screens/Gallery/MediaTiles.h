#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Social/Model/Post.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class RowList;

}

namespace Lark::Social {

class PostMediaElement;

}

namespace Lark::Media {

using Posts = std::vector<Social::PostPtr>;

// Photos and videos as tiles, three abreast (template UI/Media/Gallery/Tiles).
class MediaTiles final : public Stage::Component {
public:
    static constexpr std::size_t Columns = 3;

    static MemberTable const& Members();

    void Setup(Posts const& posts, std::size_t limit = SIZE_MAX);

    // Those that have a file, each once.
    static Posts WithMedia(Posts const& posts);
    // A long grid in a list: a row for every three.
    static void AddRows(Controls::RowList& rows, Handle<MediaTiles> const& rowTemplate, Posts const& posts);

private:
    Handle<Social::PostMediaElement> _tileTemplate;
};

}
