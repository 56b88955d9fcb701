#include "Lark/Media/Screens/GalleryPicker.h"

#include <algorithm>
#include <iterator>

#include "Core/MainLoop.h"
#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Device/Gallery.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;

namespace {

constexpr int TileSize = 400; // Pixels are enough for a third of the screen.
constexpr int Columns = 3;

}

// ---- GalleryTile

void GalleryTile::Setup(std::string path)
{
    GetNode()->SetActive(!path.empty());
    if (path == _path)
        return;
    _path = std::move(path);
    _picture->SetTexture(nullptr);
    _picture->GetNode()->SetActive(false);
    _videoIcon->SetActive(MediaGallery::TypeOf(_path) == MediaType::Video);
    if (!_path.empty() && !_isLoading)
        TaskUtils::Forget(Load());
}

Task<> GalleryTile::Load()
{
    // Only one at a time, or those that were scrolled past would keep the last ones waiting.
    _isLoading = true;
    std::string path;
    TexturePtr texture;
    while (path != _path) {
        path = _path;
        texture = co_await MediaGallery::CreateFromPath(MediaGallery::TypeOf(path), path, TileSize);
    }
    _isLoading = false;
    if (!texture)
        co_return;
    _picture->SetTexture(texture);
    _picture->SetUvRect(TextureExtensions::MiddleSquare(texture));
    _picture->GetNode()->SetActive(true);
}

MemberTable const& GalleryTile::Members()
{
    static auto const table = MemberTable::Of<GalleryTile>({
        Field<&GalleryTile::_picture>(),
        Field<&GalleryTile::_videoIcon>(),
        Handler<&GalleryTile::OnClick>(),
    });
    return table;
}

// ---- GalleryRow

void GalleryRow::Setup(std::vector<std::string> const& paths, std::function<void(std::string)> const& onChosen)
{
    for (std::size_t i = 0; i < _tiles.size(); ++i) {
        _tiles[i]->OnChosen.RemoveAll();
        _tiles[i]->OnChosen.Add(this, onChosen);
        _tiles[i]->Setup(i < paths.size() ? paths[i] : "");
    }
}

MemberTable const& GalleryRow::Members()
{
    static auto const table = MemberTable::Of<GalleryRow>({Field<&GalleryRow::_tiles>()});
    return table;
}

// ---- GalleryPicker

Task<std::string> GalleryPicker::Pick(MediaType types)
{
    auto const canvas = Shell::AppCanvas::Instance();
    auto const picker = canvas
        ? canvas->OpenResourceToView<GalleryPicker>("UI/Media/GalleryPicker", /*ignoreStatusBarAndSafeArea=*/true)
        : nullptr;
    if (!picker)
        return Task<std::string>::FromValue(std::string());
    _open = picker;
    TaskUtils::Forget(picker->Load(types));
    return picker->Ask();
}

bool GalleryPicker::IsOpen() { return _open && _open->IsActiveAndEnabled(); }

Task<> GalleryPicker::Load(MediaType types)
{
    _list->ShowLoading();
    auto const rowsOfPaths = co_await _load.Only(MainLoop::RunInBackground([types, &gallery = Device::Gallery::Get()] {
        auto files = gallery.Files();
        std::erase_if(files, [types](std::string const& path) { return !HasFlag(types, MediaGallery::TypeOf(path)); });
        std::vector<std::vector<std::string>> result;
        for (auto start = files.begin(); start != files.end();) {
            auto const end = std::ranges::next(start, Columns, files.end());
            result.emplace_back(std::make_move_iterator(start), std::make_move_iterator(end));
            start = end;
        }
        return result;
    }));
    Controls::RowList rows;
    for (auto const& paths : rowsOfPaths)
        rows.Add(_rowTemplate, paths, [this](std::string path) { Answer(std::move(path)); });
    _list->Show(std::move(rows));
    _list->ScrollToStart();
}

MemberTable const& GalleryPicker::Members()
{
    static auto const table = MemberTable::Of<GalleryPicker>({
        Field<&GalleryPicker::_list>(),
        Field<&GalleryPicker::_rowTemplate>(),
        Handler<&GalleryPicker::OnClick_Close>(),
    });
    return table;
}

static ComponentType const RegisteredTile = ComponentType::Add<GalleryTile>("GalleryTile");
static ComponentType const RegisteredRow = ComponentType::Add<GalleryRow>("GalleryRow");
static ComponentType const Registered = ComponentType::Add<GalleryPicker>("GalleryPicker");

}
