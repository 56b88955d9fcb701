#pragma once

#include "Core/Result.h"
#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Lark::Controls {
class ItemList;
class UIListObject;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// Lies over the filter while a course, a number of rounds or a season is chosen. A choice hides it.
class StatsOptionList final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Option {
        std::string Text;
        bool IsSelected = false;
        std::function<void()> Choose;
        std::string Subtitle = {};
    };
    using Options = std::vector<Option>;
    using Source = std::function<Task<Result<Options>>()>;

    void Open(std::string_view titleTerm, Options const& options);
    void Open(std::string_view titleTerm, Source source); // For options that have to be fetched.
    void Close();
    bool IsOpen() const;

private:
    void Begin(std::string_view titleTerm);
    Task<> Load();
    void Show(Options const& options);

    Handle<Stage::Label> _title;
    Handle<Controls::ItemList> _list;
    Handle<Controls::UIListObject> _listElement;
    Source _source;
    Stage::LatestLoad _load{this};
};

}
