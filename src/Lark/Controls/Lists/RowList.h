#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <vector>

#include "Stage/Component.h"

namespace Lark::Controls {

// What an ItemList is to show: for each row its template, and how to fill it once it scrolls into view. A template is a
// field of the screen: `Handle<RoundRow> _rowTemplate`, with _rowTemplate="UI/Results/RoundRow". Rows of any types can be
// mixed.
class RowList {
public:
    // A row that gets `Setup(arguments...)`. The arguments are copied.
    template<std::derived_from<Stage::Component> Row, typename... Arguments>
    void Add(Handle<Row> const& rowTemplate, Arguments... arguments)
    {
        AddWith(rowTemplate, [... arguments = std::move(arguments)](Row& row) { row.Setup(arguments...); });
    }

    // A row that needs more than that: `fill` is called with it. Rows are reused, so it sets everything that they show.
    template<std::derived_from<Stage::Component> Row, std::invocable<Row&> Fill>
    void AddWith(Handle<Row> const& rowTemplate, Fill fill)
    {
        _entries.push_back(
            {rowTemplate->GetNode(), [fill = std::move(fill)](Stage::Node& node) { fill(*node.GetComponent<Row>()); }});
    }

    // A row that is always the same, such as a divider.
    void Add(Handle<Stage::Node> const& rowTemplate) { _entries.push_back({rowTemplate, {}}); }

    // The list's header with this title, unless the current section has it already: call it before every row.
    void AddHeader(std::string title);

    int Count() const { return int(_entries.size()); }
    bool IsEmpty() const { return _entries.empty(); }

private:
    friend class ItemList;

    struct Entry {
        Handle<Stage::Node> Template; // None for a header.
        std::function<void(Stage::Node&)> Fill;
    };

    std::vector<Entry> _entries;
    std::string _section;
};

}
