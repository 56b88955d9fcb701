/*
 * Parses XML from a string or a file, and keeps the source text beside the document so that byte
 * offsets can be turned into line numbers for messages.
 */
#include "Stage/Templates/XmlFile.h"

#include "Stage/Resources.h"

#include <algorithm>

namespace Lark::Stage {

XmlFilePtr XmlFile::Parse(std::string name, std::string text, std::vector<std::string>& errors)
{
    auto const file = std::make_shared<XmlFile>();
    file->Name = std::move(name);
    file->Text = std::move(text);
    // pugixml parses a copy of this buffer, so Text stays as it was for counting lines.
    auto const result = file->Document.load_buffer(file->Text.data(), file->Text.size());
    if (!result) {
        errors.push_back(file->PlaceAt(result.offset) + ": " + result.description());
        return nullptr;
    }
    return file;
}

XmlFilePtr XmlFile::Load(std::string name, std::string const& path, std::vector<std::string>& errors)
{
    std::error_code error;
    // Taken before reading: a write that comes in between then shows up as a change later.
    auto const time = std::filesystem::last_write_time(path, error);
    auto const file = std::const_pointer_cast<XmlFile>(Parse(std::move(name), Resources::Read(path), errors));
    if (file) {
        file->Path = path;
        file->Time = time;
    }
    return file;
}

std::string XmlFile::Place(pugi::xml_node const& element) const { return PlaceAt(element.offset_debug()); }

std::string XmlFile::PlaceAt(std::ptrdiff_t offset) const
{
    auto const end = std::clamp(offset, std::ptrdiff_t(0), std::ptrdiff_t(Text.size()));
    return Name + ":" + std::to_string(1 + std::count(Text.begin(), Text.begin() + end, '\n'));
}

bool XmlFile::HasChanged() const
{
    std::error_code error;
    auto const time = Path.empty() ? Time : std::filesystem::last_write_time(Path, error);
    // The exchange stores the new time, so one change is reported once. On an error it is skipped
    // and the old time stays.
    return !error && std::exchange(Time, time) != time;
}

}
