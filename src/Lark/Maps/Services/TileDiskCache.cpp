/*
 * Stores files in one folder and keeps their total size within a limit. Read renews a file's time,
 * so Trim, which Write calls when the limit is passed, deletes those that were unused for longest.
 */
#include "Lark/Maps/Services/TileDiskCache.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "Core/IOUtils.h"

namespace Lark::Maps {

std::optional<std::string> TileDiskCache::Read(std::string const& name) const
{
    auto const path = _folder + "/" + name;
    if (!IOUtils::FileExists(path))
        return std::nullopt;
    IOUtils::TouchNow(path);
    return IOUtils::FileRead(path);
}

void TileDiskCache::Write(std::string const& name, std::string_view content)
{
    if (!IOUtils::DirEnsure(_folder) || !IOUtils::FileWrite(_folder + "/" + name, content))
        return;
    // Guards the running total and the trimming; the file itself is written before the lock is
    // taken.
    std::scoped_lock const lock(_writing);
    // The first write measures the folder, which already holds the new file, so its size isn't
    // added again.
    _bytes = _bytes ? *_bytes + std::ssize(content) : IOUtils::DirSize(_folder);
    if (*_bytes > _maxBytes)
        Trim();
}

// Frees a quarter, so that the folder isn't listed again for every further tile.
void TileDiskCache::Trim()
{
    namespace fs = std::filesystem;
    std::vector<std::pair<fs::file_time_type, std::string>> files;
    std::error_code error;
    for (fs::directory_iterator file(_folder, error); file != fs::directory_iterator(); file.increment(error))
        files.emplace_back(file->last_write_time(error), file->path().string());
    // Newest first, so the files used last are kept.
    std::ranges::sort(files, std::ranges::greater());

    _bytes = 0;
    bool isFull = false;
    for (auto const& [time, path] : files) {
        auto const size = IOUtils::FileSize(path);
        // With a limit of 100 MB, files are kept up to 75 MB. From the first that doesn't fit, all
        // older ones go, even small ones.
        isFull = isFull || *_bytes + size > _maxBytes / 4 * 3;
        if (isFull)
            IOUtils::FileDelete(path);
        else
            *_bytes += size;
    }
}

}
