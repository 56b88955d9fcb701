#pragma once

#include <pugixml.hpp>

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace Lark::Stage {

// An XML file that knows where its elements stand.
struct XmlFile {
    std::string Name; // For messages.
    std::string Path; // Empty when it lies in no file.
    std::string Text;
    pugi::xml_document Document;
    mutable std::filesystem::file_time_type Time;

    // None when it can't be read; the errors say why.
    static std::shared_ptr<XmlFile const> Load(
        std::string name, std::string const& path, std::vector<std::string>& errors);
    static std::shared_ptr<XmlFile const> Parse(std::string name, std::string text, std::vector<std::string>& errors);

    std::string Place(pugi::xml_node const& element) const; // "UI/Row.xml:12"
    std::string PlaceAt(std::ptrdiff_t offset) const;
    bool HasChanged() const; // On the disk, since the last time that somebody asked.
};
using XmlFilePtr = std::shared_ptr<XmlFile const>;

}
