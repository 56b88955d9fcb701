#pragma once

#include <string>
#include <vector>

#include "Lark/Controls/Lists/IContentFiller.h"
#include "Lark/Controls/Overlays/AnswerOverlay.h"
#include "Lark/Media/Model/MediaData.h"
#include "Stage/ControlEvent.h"

namespace Lark::Controls {

class ListScrollRect;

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
    std::vector<Handle<GalleryTile>> Tiles;

    static MemberTable const& Members();
};

// Everything in the gallery, the newest first.
class GalleryPicker final : public Controls::AnswerOverlay<std::string>, public Controls::IContentFiller {
public:
    // The path of what the user picks; empty when nothing is.
    static Task<std::string> Pick(MediaType types);
    static bool IsOpen();

    void OnClick_Close() { Answer({}); }

    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;
    int GetItemCount() override;
    int GetItemType(int) override { return 0; }

    static MemberTable const& Members();

private:
    void Setup(MediaType types);

    Handle<Controls::ListScrollRect> _list;
    Handle<GalleryRow> _rowTemplate;
    Handle<Stage::Node> _emptyState;
    std::vector<std::string> _files;

    static inline Handle<GalleryPicker> _open;
};

}
