/*
 * Reads theme.xml into one map for each kind of value and answers lookups by name from these maps.
 * The first lookup loads the file through GetLoaded, which logs the errors, while a direct call of
 * Load hands them to its caller. A file that is missing or can't be parsed leaves the former
 * values in place. OnChanged follows each load that got past parsing, so its handlers may run
 * inside somebody's first lookup.
 */
#include "Stage/Templates/Theme.h"

#include "Core/Log.h"
#include "Stage/Resources.h"
#include "Stage/Templates/TextForms.h"
#include "Stage/Templates/XmlFile.h"

#include <algorithm>
#include <charconv>
#include <map>

namespace Lark::Stage::Theme {

Event<> OnChanged;

namespace {

struct Values {
    // Keeps the document alive for Styles, whose nodes are bare handles into it and own nothing.
    XmlFilePtr File;
    // The transparent std::less<> lets find take a string_view without building a string.
    std::map<std::string, Color, std::less<>> Colors;
    std::map<std::string, Shadow, std::less<>> Shadows;
    std::map<std::string, float, std::less<>> Numbers;
    std::map<std::string, std::string, std::less<>> Icons;
    std::map<std::string, pugi::xml_node, std::less<>> Styles; // By "Label t3".
};

Values& GetValues()
{
    static Values values;
    return values;
}

bool s_wasLoaded = false;

Values& GetLoaded()
{
    if (!s_wasLoaded) {
        for (auto const& error : Load())
            Log::Error(error);
    }
    return GetValues();
}

template<typename T>
std::optional<T> Find(std::map<std::string, T, std::less<>> const& values, std::string_view name)
{
    auto const found = values.find(name);
    // The value is copied, so it survives the next Load. A style is the exception: its copy is
    // still a handle into the document.
    return found == values.end() ? std::nullopt : std::optional<T>(found->second);
}

std::string ToUtf8(unsigned code)
{
    if (code < 0x80)
        return std::string(1, char(code));
    if (code < 0x800)
        return {char(0xC0 | code >> 6), char(0x80 | (code & 63))};
    // Three bytes reach up to the code 0xFFFF. For example 0xF015 gives EF 80 95: the upper 4
    // bits, the middle 6 and the lower 6.
    return {char(0xE0 | code >> 12), char(0x80 | (code >> 6 & 63)), char(0x80 | (code & 63))};
}

}

std::vector<std::string> Load()
{
    // Set before anything can fail, so a missing file isn't searched for again at each lookup, and
    // a lookup made during the load doesn't start another one.
    s_wasLoaded = true;
    std::vector<std::string> errors;
    auto const path = Resources::Find("theme.xml");
    if (path.empty())
        return {"theme.xml is missing"};
    auto const file = XmlFile::Load("theme.xml", path, errors);
    if (!file)
        return errors; // The former values stay.

    auto& values = GetValues();
    // Clears everything first, so names that were taken out of the file disappear. Nodes from an
    // earlier FindStyle end with the old document unless somebody else holds it.
    values = {};
    values.File = file;
    for (auto const& element : file->Document.child("Theme").children()) {
        std::string_view const kind = element.name();
        std::string const name = element.attribute("Name").value();
        std::string_view const value = element.attribute("Value").value();
        bool isGood = !name.empty();
        if (kind == "Color") {
            isGood = isGood && FromText(value, values.Colors[name]);
        } else if (kind == "Shadow") {
            isGood = isGood && FromText(value, values.Shadows[name]);
        } else if (kind == "Number") {
            // The number must reach to the end of the value: "12px" stops at the p and is
            // reported.
            isGood = isGood
                && std::from_chars(value.data(), value.data() + value.size(), values.Numbers[name]).ptr
                    == value.data() + value.size();
        } else if (kind == "Icon") {
            // Hexadecimal without a prefix: "0xF015" would stop at the x and be refused.
            unsigned code = 0;
            isGood = isGood
                && std::from_chars(value.data(), value.data() + value.size(), code, 16).ptr
                    == value.data() + value.size()
                && code > 0;
            values.Icons[name] = ToUtf8(code);
        } else if (kind == "Style") {
            // One name may stand for several kinds of component.
            for (auto const& component : element.children())
                values.Styles[std::string(component.name()) + " " + name] = component;
        } else {
            errors.push_back(file->Place(element) + ": there is nothing called " + std::string(kind));
            continue;
        }
        if (!isGood)
            errors.push_back(file->Place(element) + ": " + std::string(kind) + " " + name + " has no good value");
    }
    OnChanged();
    return errors;
}

std::optional<Color> FindColor(std::string_view name) { return Find(GetLoaded().Colors, name); }
std::optional<Shadow> FindShadow(std::string_view name) { return Find(GetLoaded().Shadows, name); }
std::optional<float> FindNumber(std::string_view name) { return Find(GetLoaded().Numbers, name); }
std::string FindIcon(std::string_view name) { return Find(GetLoaded().Icons, name).value_or(""); }

std::string FindIconName(std::string_view character)
{
    auto const& icons = GetLoaded().Icons;
    // A linear search in the order of names, so of two icons with the same character the
    // alphabetically first one wins.
    auto const found =
        std::find_if(icons.begin(), icons.end(), [&](auto const& icon) { return icon.second == character; });
    return found == icons.end() ? std::string() : found->first;
}

pugi::xml_node FindStyle(std::string_view component, std::string_view name)
{
    // The key is joined just as in Load, with one space.
    return Find(GetLoaded().Styles, std::string(component) + " " + std::string(name)).value_or(pugi::xml_node());
}

bool HasChanged()
{
    auto const& file = GetLoaded().File;
    return file && file->HasChanged();
}

}
