#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class ItemList;
class UIListObject;

}

namespace Lark::Stage {

class Graphic;
class InputField;
class Label;

}

namespace Lark::Account {

// Lets somebody choose from a list of anything. Whoever opens it says what, and hears the answer:
//
//     ListSelectView::Options options{.Title = "Language"};
//     options.Data.push_back({.Name = "Deutsch", .Data = std::string("de")});
//     options.CallBack = [this](std::any const& data) { SetLanguage(std::any_cast<std::string>(data)); };
//     MemoryCache::Set("settingslanguage", std::optional(options));
//     Router::Next("/listselect/settingslanguage");
//
// On the route "/listselect/rw/KEY/SAVEKEY" the chosen item's data is also put into the memory cache under SAVEKEY.
class ListSelectView final : public Shell::ViewBase {
public:
    struct ListItem {
        std::string Name;
        std::string Subtitle;
        Stage::SpritePtr Icon;
        std::any Data;
    };
    struct Options {
        std::vector<ListItem> Data;
        std::string Title;
        bool IsOrderedData = false; // Else the items are sorted by name.
        std::function<void(std::any const& data)> CallBack;
        std::function<void()> CallBackPrevious; // Somebody went back without a choice.
        std::string ReturnRoute; // Instead of going back.
        bool Search = true;
        std::function<bool(std::string const& search, std::any const& data)> SearchFilter; // Else by name.
        std::string BaseColor; // Of the theme. The light look unless it is set.
        std::string TitleColor;
        std::optional<Controls::Direction> SlideAnimDir;
        std::optional<float> RegistrationProgress; // A step of a registration shows its progress.
    };

    void FilterList();
    void OnClick_Previous();

    static MemberTable const& Members();

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;
    void OnLanguageChanged() override {} // Its options can be read only once; and the choice may be the language.

private:
    static constexpr int RoutingDelay = 150; // Milliseconds for which the choice is seen.

    void SetColorTheme();
    void ShowFiltered();
    Task<> OnElementSelected(ListItem item);
    void ReturnToPreviousRoute();

    Handle<Stage::Graphic> _topBarImage;
    Handle<Stage::Graphic> _backArrow;
    Handle<Stage::Label> _title;
    Handle<Controls::UIListObject> _listObject;
    Handle<Stage::Node> _searchHolder;
    Handle<Stage::InputField> _searchInput;
    Handle<Controls::ItemList> _list;
    Handle<Controls::SlideAnimationComponent> _slideAnimationComponent;
    bool _setColorTheme = true;

    Options _options;
    std::vector<ListItem> _filteredData;
    std::string _saveDataKey;
    std::string _selectedElementName; // Of the last choice; it stays marked.
    Stage::LatestLoad _selection{this};
    Stage::Color _lastStatusBarColor;
};

}
