// What a component's .cpp needs so that templates can use it:
//
//     #include "Stage/Templates/ComponentType.h"
//
//     MemberTable const& StrokesRow::Members()
//     {
//         static auto const table = MemberTable::Of<StrokesRow>({
//             Field<&StrokesRow::_strokesLabel>(),     // Handle<Label>: <StrokesRow _strokesLabel="Strokes"/>
//             Field<&StrokesRow::_badge>().Optional(), // A reference that a template may leave out.
//             Field<&StrokesRow::OnChosen>(),          // ControlEvent<int>: OnChosen="OnClick_Choose"
//             Handler<&StrokesRow::OnClick_Plus>(),
//         });
//         return table;
//     }
//     static ComponentType const Registered = ComponentType::Add<StrokesRow>("StrokesRow");
//
// Fields may be whatever a record may have, besides references (Handle<Node>, Handle<SomeComponent>, vectors of them),
// events of controls, Color, Vec2, Vec3, Edges, Shadow and SpritePtr. A base with a table is named after the type:
// MemberTable::Of<ScoreButton, Button>({...}). Names are unique in the program; two features that both have a Row call
// theirs "Chat.Row" and "Game.Row".
//
// A reference is required unless it is marked Optional, so code uses it without testing it: the test that loads every
// template fails where one is missing. A vector of references may be empty.
#pragma once

#include "Core/MemberTable.h"
#include "Core/Variant.h"
#include "Stage/Component.h"
#include "Stage/ControlEvent.h"
#include "Stage/Templates/TextForms.h"

#include <functional>
#include <memory>
#include <string_view>
#include <typeinfo>

namespace Lark::Stage {

class ComponentType {
public:
    template<typename T>
    static ComponentType Add(std::string_view name)
    {
        ComponentType type;
        type._name = name;
        type._make = [] { return std::unique_ptr<Component>(std::make_unique<T>()); };
        type._is = [](Component* component) { return static_cast<void*>(dynamic_cast<T*>(component)); };
        if constexpr (requires { T::Members(); })
            type._members = &T::Members;
        Register(type);
        return type;
    }

    // Null when there is no such type.
    static ComponentType const* Find(std::string_view name);
    static ComponentType const* Of(Component const& component); // By its exact type.

    std::string_view Name() const { return _name; }
    std::unique_ptr<Component> Make() const { return _make(); }
    MemberTable const* Members() const { return _members ? &_members() : nullptr; }
    // The object that the member table works on; null when the component is of another type.
    void* ObjectOf(Component* component) const { return _is(component); }

private:
    static void Register(ComponentType const& type);

    std::string_view _name;
    std::unique_ptr<Component> (*_make)() = nullptr;
    void* (*_is)(Component*) = nullptr;
    MemberTable const& (*_members)() = nullptr;
};

// ---- Fields that only templates know

struct TemplateFieldType : ValueType {
    enum class Sort { Reference, Event };
    Sort What;
};

struct ReferenceType : TemplateFieldType {
    // Points the field to the node, or to its component of the wanted type. False when there is none.
    bool (*Assign)(void* field, Node* node);
};

struct EventType : TemplateFieldType {
    // The callback gets the event's first value, if it has one that a handler can take.
    void (*Bind)(void* field, Trackable const* owner, std::function<void(Variant const&)> callback);
    void (*Unbind)(void* field);
};

}

namespace Lark {

template<typename T>
struct ValueTypeOf<Handle<T>> {
    static bool Assign(void* field, Stage::Node* node)
    {
        auto& handle = *static_cast<Handle<T>*>(field);
        if constexpr (std::is_same_v<T, Stage::Node>) {
            handle = node;
        } else {
            auto const found = node->GetComponent<T>();
            if (!found)
                return false;
            handle = found;
        }
        return true;
    }
    static constexpr Stage::ReferenceType Type{
        {{ValueKind::Foreign}, Stage::TemplateFieldType::Sort::Reference}, Assign};
};

template<typename... Args>
struct ValueTypeOf<Stage::ControlEvent<Args...>> {
    static Variant First() { return {}; }
    template<typename T, typename... Rest>
    static Variant First(T const& value, Rest const&...)
    {
        if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, int> || std::is_same_v<T, int64_t>
            || std::is_same_v<T, std::string>)
            return value;
        else if constexpr (std::is_floating_point_v<T>)
            return double(value);
        else if constexpr (std::is_enum_v<T>)
            return int(value);
        else
            return {};
    }
    static void Bind(void* field, Trackable const* owner, std::function<void(Variant const&)> callback)
    {
        static_cast<Stage::ControlEvent<Args...>*>(field)->BindFromTemplate(
            owner, [callback = std::move(callback)](Args... args) { callback(First(args...)); });
    }
    static void Unbind(void* field) { static_cast<Stage::ControlEvent<Args...>*>(field)->UnbindTemplate(); }
    static constexpr Stage::EventType Type{{{ValueKind::Foreign}, Stage::TemplateFieldType::Sort::Event}, Bind, Unbind};
};

}
