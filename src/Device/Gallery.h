#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "Device/Provided.h"

namespace Lark::Device {

enum class FileKind { Image, Video, Audio };

// The photos and videos that the user keeps on the device. Reading and saving need a permission each. For any thread.
class Gallery : public Provided<Gallery> {
public:
    virtual std::vector<std::string> Files() const = 0; // Photos and videos, the newest first.

    // Saves into an album, creating it if needed. Never overwrites: if the name is taken, the new file gets another.
    // False on failure.
    virtual bool Save(std::string const& album, std::string const& name, std::string_view content) = 0;
    virtual bool SaveFile(std::string const& album, std::string const& name, std::string const& path) = 0;

    static FileKind KindOf(std::string_view path); // By file extension.

    static std::unique_ptr<Gallery> Create();
};

// A gallery in a folder, with one subfolder for each album. It also shows what lies in another folder.
class FolderGallery final : public Gallery {
public:
    explicit FolderGallery(std::string folder, std::string otherFolder = {})
        : _folder(std::move(folder)), _otherFolder(std::move(otherFolder))
    {
    }

    std::vector<std::string> Files() const override;
    bool Save(std::string const& album, std::string const& name, std::string_view content) override;
    bool SaveFile(std::string const& album, std::string const& name, std::string const& path) override;

private:
    std::string FreePath(std::string const& album, std::string const& name) const;

    std::string _folder;
    std::string _otherFolder;
    std::mutex _saving; // Two files that are saved at once don't take the same name.
};

}
