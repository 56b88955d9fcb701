#include "Lark/Media/Screens/GalleryPicker.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Device/Gallery.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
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

MemberTable const& GalleryRow::Members()
{
    static auto const table = MemberTable::Of<GalleryRow>({Field<&GalleryRow::Tiles>()});
    return table;
}

// ---- GalleryPicker

Task<std::string> GalleryPicker::Pick(MediaType types)
{
    auto const canvas = Shell::AppCanvas::Instance();
    auto const picker = canvas ? canvas->OpenResourceToView<GalleryPicker>("UI/Media/GalleryPicker", true) : nullptr;
    if (!picker)
        return Task<std::string>::FromValue(std::string());
    _open = picker;
    picker->Setup(types);
    return picker->Ask();
}

bool GalleryPicker::IsOpen() { return _open && _open->IsActiveAndEnabled(); }

void GalleryPicker::Setup(MediaType types)
{
    _files = Device::Gallery::Get().Files();
    std::erase_if(_files, [types](std::string const& path) { return !HasFlag(types, MediaGallery::TypeOf(path)); });
    _emptyState->SetActive(_files.empty());
    _list->FullRebuild();
}

Node* GalleryPicker::GetListItem(int index, int, Node* obj)
{
    auto const row = obj ? obj->GetComponent<GalleryRow>() : PoolingSystem::Get(_rowTemplate);
    auto file = std::size_t(index) * Columns;
    for (auto const& tile : row->Tiles) {
        tile->OnChosen.RemoveAll();
        tile->OnChosen.Add(this, &GalleryPicker::Answer);
        tile->Setup(file < _files.size() ? _files[file] : "");
        ++file;
    }
    return row->GetNode();
}

int GalleryPicker::GetItemCount() { return (int(_files.size()) + Columns - 1) / Columns; }

MemberTable const& GalleryPicker::Members()
{
    static auto const table = MemberTable::Of<GalleryPicker>({
        Field<&GalleryPicker::_list>(),
        Field<&GalleryPicker::_rowTemplate>(),
        Field<&GalleryPicker::_emptyState>(),
        Handler<&GalleryPicker::OnClick_Close>(),
    });
    return table;
}

static ComponentType const RegisteredTile = ComponentType::Add<GalleryTile>("GalleryTile");
static ComponentType const RegisteredRow = ComponentType::Add<GalleryRow>("GalleryRow");
static ComponentType const Registered = ComponentType::Add<GalleryPicker>("GalleryPicker");

}
