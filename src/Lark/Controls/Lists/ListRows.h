#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Lark/Courses/Model/CountryObject.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/Input/Pointer.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class EditableText;
class Image;
class Label;
class ScrollView;

}

// Rows that many lists share. For those that are swiped aside see ListElementSidewaysSwipeComponent.h.
namespace Lark::Controls {

// A row whose own scroll view snaps open or closed. It closes when something else is selected.
class UISlideableListElement : public Stage::Component, public Stage::EndDragHandler, public Stage::DeselectHandler {
public:
    void Open();
    void Close();

    void OnEndDrag(Stage::PointerEvent& event) override;
    void OnDeselect() override { Close(); }

protected:
    void OnStart() override;
    void OnDisable() override;

private:
    void ScrollTo(float position);

    Handle<Stage::ScrollView> _rect;
    bool _isAnimating = false;
    Stage::TweenSlot _movement;
};

// A row to choose: title, second line, icon and mark.
class UIListObject : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(std::string_view text, std::string_view subtitle, std::function<void()> callback, bool selected,
        Stage::SpritePtr sprite = {});
    void OnClick_Select(); // Handles only one tap after each SetData.

private:
    Handle<Stage::Label> titleText;
    Handle<Stage::Label> subtitleText;
    Handle<Stage::Node> _selectedIcon;
    Handle<Stage::Node> _iconParent;
    Handle<Stage::Image> _icon;
    std::function<void()> _callback;
};

// A state or region to choose.
class UIStateListObject : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(std::function<void(Courses::State const&)> select, Courses::State const& state);
    void OnClick();

private:
    Handle<Stage::Label> titleText;
    Courses::State _state;
    std::function<void(Courses::State const&)> _select;
};

// A line of a settings page that leads to a page below it.
class UIListButton : public Stage::Component {
public:
    static MemberTable const& Members();

    std::string targetId;
    std::function<void(std::string const&)> SettingsViewReference;

    void SetTitle(std::string_view term);
    void ChangeSubView();

private:
    Handle<Stage::Label> _title;
};

// The end of a search's results. A tap goes on with the search.
class EndofListElement : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(Stage::EditableText* searchBox);
    void OnClickThis();

private:
    Handle<Stage::EditableText> _searchBox;
};

// A section header with a button that shows the whole section.
class ListHeader : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view text, std::string viewAllRoute = {}, bool forceUppercase = false);
    void OnClick_ViewAll();

private:
    Handle<Stage::Label> _text;
    Handle<Stage::Node> _viewAllButton;
    std::string _viewAllRoute;
};

}
