#pragma once

#include <pugixml.hpp>

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace Lark::Stage {

// An XML file that keeps the line numbers of its elements.
struct XmlFile {
    std::string Name; // For messages.
    std::string Path; // Empty if it wasn't loaded from a file.
    std::string Text;
    pugi::xml_document Document;
    mutable std::filesystem::file_time_type Time;

    // Null when it can't be read; the errors say why.
    static std::shared_ptr<XmlFile const> Load(
        std::string name, std::string const& path, std::vector<std::string>& errors);
    static std::shared_ptr<XmlFile const> Parse(std::string name, std::string text, std::vector<std::string>& errors);

    std::string Place(pugi::xml_node const& element) const; // "UI/Row.xml:12"
    std::string PlaceAt(std::ptrdiff_t offset) const;
    bool HasChanged() const; // On disk, since the last call.
};
using XmlFilePtr = std::shared_ptr<XmlFile const>;

}
