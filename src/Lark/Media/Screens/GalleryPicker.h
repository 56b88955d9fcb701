#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Lark/Controls/Overlays/AnswerOverlay.h"
#include "Lark/Media/Model/MediaData.h"
#include "Stage/ControlEvent.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class ItemList;

}

namespace Lark::Stage {

class RawImage;

}

namespace Lark::Media {

// A photo or the mark of a video, as small as it is shown.
class GalleryTile final : public Stage::Component {
public:
    void Setup(std::string path); // Empty shows nothing.
    void OnClick() { OnChosen(_path); }

    Stage::ControlEvent<std::string> OnChosen;

    static MemberTable const& Members();

private:
    Task<> Load();

    Handle<Stage::RawImage> _picture;
    Handle<Stage::Node> _videoIcon;
    std::string _path;
    bool _isLoading = false;
};

class GalleryRow final : public Stage::Component {
public:
    void Setup(std::vector<std::string> const& paths, std::function<void(std::string)> const& onChosen);

    static MemberTable const& Members();

private:
    std::vector<Handle<GalleryTile>> _tiles;
};

// Everything in the gallery, the newest first.
class GalleryPicker final : public Controls::AnswerOverlay<std::string> {
public:
    // The path of what the user picks; empty when nothing is.
    static Task<std::string> Pick(MediaType types);
    static bool IsOpen();

    void OnClick_Close() { Answer({}); }

    static MemberTable const& Members();

private:
    Task<> Load(MediaType types);

    Handle<Controls::ItemList> _list;
    Handle<GalleryRow> _rowTemplate;

    Stage::LatestLoad _load{this};

    static inline Handle<GalleryPicker> _open;
};

}
