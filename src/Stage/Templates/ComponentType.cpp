#include "Stage/Templates/ComponentType.h"

#include "Core/Log.h"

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

ComponentType const* ComponentType::Of(Component const& component)
{
    static auto const byClass = [] {
        std::unordered_map<std::type_info const*, ComponentType const*> types;
        for (auto const& [name, type] : GetTypes()) {
            auto const made = type.Make();
            auto const& sample = *made;
            types[&typeid(sample)] = &type;
        }
        return types;
    }();
    auto const found = byClass.find(&typeid(component));
    return found == byClass.end() ? nullptr : found->second;
}

}
