/*
 * Locates the folder of packaged files once, on first use, and resolves, reads and lists files in
 * it. Lookups take file system errors as error codes, so a missing file or folder gives an empty
 * result.
 */
#include "Stage/Resources.h"

#include "Core/IOUtils.h"

#include <algorithm>
#include <filesystem>

namespace fs = std::filesystem;

namespace Lark::Stage::Resources {

namespace {

// Started in /a/b, it tries /a/b/resources, /a/resources and /resources, then does the same from
// the program's folder.
std::string FindFolder()
{
    std::error_code error;
    for (auto const& start : {fs::current_path(error), fs::read_symlink("/proc/self/exe", error).parent_path()}) {
        for (auto folder = start; !folder.empty(); folder = folder.parent_path()) {
            if (fs::is_directory(folder / "resources", error))
                return (folder / "resources").string();
            // The parent of a root is the root itself, so without this the loop would never end.
            if (folder == folder.root_path())
                break;
        }
    }
    return "resources";
}

std::string& GetFolder()
{
    static std::string folder = FindFolder();
    return folder;
}

}

std::string const& Folder() { return GetFolder(); }

void SetFolder(std::string folder) { GetFolder() = std::move(folder); }

std::string Find(std::string_view name)
{
    fs::path const path(name);
    // Compares whole path elements: "a/../b" is refused, "a..b" is not. An absolute path would
    // replace the folder when joined.
    if (name.empty() || path.is_absolute() || std::find(path.begin(), path.end(), "..") != path.end())
        return {};
    std::error_code error;
    auto const full = fs::path(Folder()) / path;
    return fs::is_regular_file(full, error) ? full.string() : std::string();
}

std::string Read(std::string const& path) { return IOUtils::FileRead(path).value_or(""); }

std::vector<std::string> List(std::string_view folder, std::string_view extension)
{
    std::vector<std::string> result;
    std::error_code error;
    auto const root = fs::path(Folder()) / folder;
    for (fs::recursive_directory_iterator i(root, error), end; !error && i != end; i.increment(error)) {
        // The extension is compared with its dot, as in ".png".
        if (i->is_regular_file(error) && i->path().extension() == extension)
            result.push_back(i->path().lexically_relative(root).generic_string());
    }
    std::sort(result.begin(), result.end());
    return result;
}

}
