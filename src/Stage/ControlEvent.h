#pragma once

#include "Core/Event.h"
#include "Core/Handle.h"

#include <array>
#include <cstring>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

namespace Lark::Stage {

// An event of a control, such as a click or a new value. Unlike Event it has two kinds of listeners: those bound in the
// template are permanent; those added by code can be removed, all at once or by owner and method:
//
//     _button->OnClick.Add(this, &StrokesRow::OnClick_Plus);
//
// A listener is removed when its owner is destroyed, so there is no Subscription to keep.
template<typename... Args>
class ControlEvent {
public:
    using Callback = std::function<void(Args...)>;

    // The method takes the event's values, or nothing. Added twice it is called twice.
    template<typename T, typename C, typename... Params>
    void Add(T* owner, void (C::*method)(Params...))
    {
        Listener listener;
        listener.Owner = Watch(*owner);
        listener.Object = owner;
        listener.Method = MethodKey(method);
        listener.Function = [owner, method](Args... args) {
            if constexpr (sizeof...(Params) == 0)
                (owner->*method)();
            else
                (owner->*method)(args...);
        };
        Insert(std::move(listener));
    }
    // Removes what was added with the same owner and method, as often as it was added.
    template<typename T, typename C, typename... Params>
    void Remove(T* owner, void (C::*method)(Params...))
    {
        auto const key = MethodKey(method);
        RemoveIf([&](Listener const& listener) {
            return !listener.IsFromTemplate && listener.Object == owner && listener.Method == key;
        });
    }

    // Called as long as the owner lives.
    void Add(Trackable const* owner, Callback callback)
    {
        Listener listener;
        listener.Owner = Watch(*owner);
        listener.Object = owner;
        listener.Function = std::move(callback);
        Insert(std::move(listener));
    }
    void Remove(Trackable const* owner)
    {
        RemoveIf([&](Listener const& listener) { return !listener.IsFromTemplate && listener.Object == owner; });
    }

    // Leaves what the template has bound.
    void RemoveAll()
    {
        RemoveIf([](Listener const& listener) { return !listener.IsFromTemplate; });
    }

    void BindFromTemplate(Trackable const* owner, Callback callback)
    {
        Listener listener;
        listener.Owner = Watch(*owner);
        listener.Object = owner;
        listener.Function = std::move(callback);
        listener.IsFromTemplate = true;
        Insert(std::move(listener));
    }
    void UnbindTemplate()
    {
        RemoveIf([](Listener const& listener) { return listener.IsFromTemplate; });
    }
    int TemplateListenerCount() const { return Count(true); }
    int CodeListenerCount() const { return Count(false); }

    // Calls the template's listeners first, then the others in the order in which they were added. Listeners added or
    // removed during the call are not called.
    void operator()(Args... args) const
    {
        if (!_list)
            return;
        auto const list = _list; // A listener may destroy the control.
        ++list->Calls;
        struct End {
            List& Listeners;
            ~End()
            {
                if (--Listeners.Calls == 0)
                    std::erase_if(Listeners.Items,
                        [](Listener const& listener) { return !listener.Function || !listener.Owner.IsAlive(); });
            }
        } const end{*list};
        auto const count = list->Items.size();
        for (int round = 0; round < 2; ++round) {
            for (std::size_t i = 0; i < count; ++i) {
                if (list->Items[i].IsFromTemplate != (round == 0) || !list->Items[i].Function
                    || !list->Items[i].Owner.IsAlive())
                    continue;
                auto const function = list->Items[i].Function;
                function(args...);
            }
        }
    }

private:
    using Key = std::array<char, 16>;

    struct Listener {
        Watch Owner;
        void const* Object = nullptr;
        Key Method{};
        Callback Function; // None once removed during a call.
        bool IsFromTemplate = false;
    };
    struct List {
        std::vector<Listener> Items;
        int Calls = 0;
    };

    template<typename M>
    static Key MethodKey(M method)
    {
        Key key{};
        static_assert(sizeof(method) <= sizeof(key));
        std::memcpy(key.data(), &method, sizeof(method));
        return key;
    }
    void Insert(Listener listener)
    {
        if (!_list)
            _list = std::make_shared<List>();
        if (_list->Calls == 0)
            std::erase_if(_list->Items, [](Listener const& other) { return !other.Owner.IsAlive(); });
        _list->Items.push_back(std::move(listener));
    }
    template<typename Test>
    void RemoveIf(Test test)
    {
        if (!_list)
            return;
        if (_list->Calls == 0) {
            std::erase_if(_list->Items, test);
            return;
        }
        for (auto& listener : _list->Items) {
            if (test(listener))
                listener.Function = nullptr;
        }
    }
    int Count(bool isFromTemplate) const
    {
        int count = 0;
        if (_list) {
            for (auto const& listener : _list->Items)
                count += listener.Function && listener.Owner.IsAlive() && listener.IsFromTemplate == isFromTemplate;
        }
        return count;
    }

    std::shared_ptr<List> _list;
};

}
