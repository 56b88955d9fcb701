#include "Stage/Templates/ComponentType.h"

#include "Core/Log.h"
#include "Core/TypeName.h"

#include <algorithm>
#include <unordered_map>

namespace Lark::Stage {

namespace {

// Filled before main, by components in whatever order their files are linked.
std::unordered_map<std::string_view, ComponentType>& GetTypes()
{
    static std::unordered_map<std::string_view, ComponentType> types;
    return types;
}

}

void ComponentType::Register(ComponentType const& type)
{
    if (!GetTypes().emplace(type.Name(), type).second)
        Log::Error("Two components are called " + std::string(type.Name()));
}

ComponentType const* ComponentType::Find(std::string_view name)
{
    auto const found = GetTypes().find(name);
    return found == GetTypes().end() ? nullptr : &found->second;
}

// A type is called what its class is, perhaps after the feature: "Chat.Row". One of each Row tells whose it is. To make one
// of every type would read most of the program from the disk at the start.
ComponentType const* ComponentType::Of(Component const& component)
{
    static auto const namesakes = [] {
        std::unordered_multimap<std::string_view, ComponentType const*> types;
        for (auto const& [name, type] : GetTypes())
            types.emplace(name.substr(name.rfind('.') + 1), &type);
        return types;
    }();
    static std::unordered_map<std::type_info const*, ComponentType const*> byClass;
    auto const [place, isNew] = byClass.try_emplace(&typeid(component));
    auto& type = place->second;
    if (!isNew)
        return type;
    auto const className = TypeName(typeid(component));
    auto const [first, last] = namesakes.equal_range(std::string_view(className).substr(className.rfind(':') + 1));
    auto const found = std::find_if(first, last, [&](auto const& namesake) {
        auto const made = namesake.second->Make();
        auto const& sample = *made;
        return typeid(sample) == typeid(component);
    });
    return type = found == last ? nullptr : found->second;
}

}
