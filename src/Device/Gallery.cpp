#include "Device/Gallery.h"

#include <algorithm>
#include <array>
#include <filesystem>

#include "Core/IOUtils.h"
#include "Core/Text.h"
#include "Device/SystemInfo.h"

namespace Lark::Device {

namespace fs = std::filesystem;

namespace {

constexpr std::array<std::string_view, 3> Images{".jpg", ".jpeg", ".png"};
constexpr std::array<std::string_view, 4> Videos{".mp4", ".mov", ".m4v", ".webm"};
constexpr std::array<std::string_view, 4> Sounds{".mp3", ".m4a", ".wav", ".wma"};

template<std::size_t N>
bool HasEnding(std::string_view path, std::array<std::string_view, N> const& endings)
{
    auto const ending = Text::ToLower(IOUtils::GetExtension(path));
    return std::ranges::find(endings, std::string_view(ending)) != endings.end();
}

using Found = std::vector<std::pair<fs::file_time_type, std::string>>;

void Search(std::string const& folder, Found& found)
{
    std::error_code error;
    for (fs::recursive_directory_iterator i(folder, fs::directory_options::skip_permission_denied, error), end;
        !error && i != end; i.increment(error)) {
        std::error_code missing;
        if (i->path().filename().string().starts_with('.')) // Such as the previews that other programs keep.
            i.disable_recursion_pending();
        else if (auto const path = i->path().string();
            (HasEnding(path, Images) || HasEnding(path, Videos)) && i->is_regular_file(missing))
            found.emplace_back(i->last_write_time(missing), path);
    }
}

}

FileKind Gallery::KindOf(std::string_view path)
{
    return HasEnding(path, Videos) ? FileKind::Video : HasEnding(path, Sounds) ? FileKind::Audio : FileKind::Image;
}

std::vector<std::string> FolderGallery::Files() const
{
    Found found;
    Search(_folder, found);
    if (!_otherFolder.empty())
        Search(_otherFolder, found);
    std::ranges::sort(found, std::greater());
    std::vector<std::string> paths;
    for (auto& file : found)
        paths.push_back(std::move(file.second));
    return paths;
}

bool FolderGallery::Save(std::string const& album, std::string const& name, std::string_view content)
{
    std::lock_guard const lock(_saving);
    auto const path = FreePath(album, name);
    return !path.empty() && IOUtils::FileWrite(path, content);
}

bool FolderGallery::SaveFile(std::string const& album, std::string const& name, std::string const& path)
{
    std::lock_guard const lock(_saving);
    auto const target = FreePath(album, name);
    return !target.empty() && IOUtils::FileCopy(path, target, /*overwrite=*/false);
}

std::string FolderGallery::FreePath(std::string const& album, std::string const& name) const
{
    auto const folder = _folder + "/" + album;
    if (!IOUtils::DirEnsure(folder))
        return {};
    fs::path const file(name);
    auto path = folder + "/" + name;
    for (int i = 1; IOUtils::FileExists(path); ++i)
        path = folder + "/" + file.stem().string() + "_" + std::to_string(i) + file.extension().string();
    return path;
}

std::unique_ptr<Gallery> Gallery::Create()
{
    auto const& system = SystemInfo::Get();
    return std::make_unique<FolderGallery>(system.PersistentDataFolder() + "/gallery", system.PicturesFolder());
}

}
