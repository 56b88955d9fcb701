/*
 * Implements small rows that many lists share: they are filled with texts and a function to call,
 * and a tap then calls it. Rows are used again for other items, so filling one must replace what
 * the former item left behind, and switching off a slideable row stops its movement. That row
 * snaps its own scroll view to 0 (closed) or 1 (open) and relies on the selection to learn when to
 * close. The header and the settings button lead to other pages by a route or an id.
 */
#include "Lark/Controls/Lists/ListRows.h"

#include "Core/Text.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/EditableText.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

// ---- UISlideableListElement

void UISlideableListElement::OnStart() { _rect = Handle<ScrollView>(GetComponent<ScrollView>()); }

// Rows are used again.
void UISlideableListElement::OnDisable()
{
    // The flag is cleared here as well as in OnComplete, which a killed tween need not reach. Left
    // set, it would make OnEndDrag ignore the drags that follow.
    _movement.Kill();
    _isAnimating = false;
    if (_rect)
        _rect->SetHorizontalPosition(0);
}

void UISlideableListElement::ScrollTo(float position)
{
    if (!_rect)
        return;
    // The scroll view's own momentum would otherwise work against the tween.
    _rect->StopMovement();
    _movement = Tweens::Value(_rect->HorizontalPosition(), position, 0.2f,
        [this](float value) {
            if (_rect)
                _rect->SetHorizontalPosition(value);
        })
                    ->SetEase(Ease::Linear)
                    ->SetOwner(this)
                    ->OnComplete([this] { _isAnimating = false; });
}

void UISlideableListElement::Open()
{
    ScrollTo(1);
    // Selected, the row hears through OnDeselect when something else is chosen, and closes.
    GetScene().GetInput().Select(GetNode());
}

void UISlideableListElement::Close() { ScrollTo(0); }

void UISlideableListElement::OnEndDrag(PointerEvent&)
{
    // A drag that ends while the row is still snapping is ignored. The flag is set only if there
    // is a scroll view, since without one no tween would clear it.
    if (!_rect || std::exchange(_isAnimating, true))
        return;
    // Released at 0.6 the row opens fully, at 0.4 it closes.
    if (_rect->HorizontalPosition() >= 0.5f)
        Open();
    else
        Close();
}

// ---- UIListObject

void UIListObject::SetData(
    std::string_view text, std::string_view subtitle, std::function<void()> callback, bool selected, SpritePtr sprite)
{
    titleText->SetText(text);
    _callback = std::move(callback);
    SceneNodeExtensions::SetActiveIfNeeded(_selectedIcon, selected);
    // Without a sprite the icon's surroundings are hidden too, so a reused row shows no empty
    // frame.
    SceneNodeExtensions::SetActiveIfNeeded(_iconParent, sprite != nullptr);
    if (_icon)
        _icon->SetSprite(std::move(sprite));
    SceneNodeExtensions::SetActive(subtitleText, !subtitle.empty());
    if (subtitleText)
        subtitleText->SetText(subtitle);
}

void UIListObject::OnClick_Select()
{
    // The function is taken out before it is called, so a second tap finds nothing. If the call
    // fills this row again, the new function stays.
    if (auto const callback = std::exchange(_callback, {}))
        callback();
}

MemberTable const& UIListObject::Members()
{
    static auto const table = MemberTable::Of<UIListObject>({
        Field<&UIListObject::titleText>(),
        Field<&UIListObject::subtitleText>().Optional(),
        Field<&UIListObject::_selectedIcon>(),
        Field<&UIListObject::_iconParent>(),
        Field<&UIListObject::_icon>().Optional(),
        Handler<&UIListObject::OnClick_Select>(),
    });
    return table;
}

// ---- UIStateListObject

void UIStateListObject::Init(std::function<void(Courses::State const&)> select, Courses::State const& state)
{
    _select = std::move(select);
    _state = state;
    // A state without a name still gets a title that can be read and tapped.
    titleText->SetText(state.StateName.empty() ? "State" : state.StateName);
}

void UIStateListObject::OnClick()
{
    // A copy, because the call may lead to Init and replace the function while it runs. Unlike
    // UIListObject, this row can be tapped again without being refilled.
    if (auto const select = _select)
        select(_state);
}

MemberTable const& UIStateListObject::Members()
{
    static auto const table = MemberTable::Of<UIStateListObject>({
        Field<&UIStateListObject::titleText>(),
        Handler<&UIStateListObject::OnClick>(),
    });
    return table;
}

// ---- UIListButton

void UIListButton::SetTitle(std::string_view term) { _title->SetTerm(term); }

void UIListButton::ChangeSubView()
{
    if (SettingsViewReference)
        SettingsViewReference(targetId);
}

MemberTable const& UIListButton::Members()
{
    // The title is listed under a name of its own, so renaming the member does not change it.
    static auto const table = MemberTable::Of<UIListButton>({
        Field<&UIListButton::_title>("listButtonTitleObjectLocalize"),
        Field<&UIListButton::targetId>(),
        Handler<&UIListButton::ChangeSubView>(),
    });
    return table;
}

// ---- EndofListElement

void EndofListElement::SetData(EditableText* searchBox) { _searchBox = Handle<EditableText>(searchBox); }

void EndofListElement::OnClickThis()
{
    // Selecting the box again while the golfer is already typing in it would gain nothing.
    if (_searchBox && !_searchBox->IsSelected())
        _searchBox->Select();
}

MemberTable const& EndofListElement::Members()
{
    static auto const table = MemberTable::Of<EndofListElement>({Handler<&EndofListElement::OnClickThis>()});
    return table;
}

// ---- ListHeader

void ListHeader::Setup(std::string_view text, std::string viewAllRoute, bool forceUppercase)
{
    _text->SetText(forceUppercase ? Text::ToUpper(text) : std::string(text));
    _viewAllRoute = std::move(viewAllRoute);
    // Reads the member, as the parameter has been moved from. The button shows only for a route
    // the router knows, which is why OnClick_ViewAll does not check again.
    SceneNodeExtensions::SetActiveIfNeeded(
        _viewAllButton, !_viewAllRoute.empty() && Shell::Router::IsValidRoute(_viewAllRoute));
}

void ListHeader::OnClick_ViewAll() { Shell::Router::Next(_viewAllRoute); }

MemberTable const& ListHeader::Members()
{
    static auto const table = MemberTable::Of<ListHeader>({
        Field<&ListHeader::_text>(),
        Field<&ListHeader::_viewAllButton>(),
        Handler<&ListHeader::OnClick_ViewAll>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<UISlideableListElement>("UISlideableListElement"),
    ComponentType::Add<UIListObject>("UIListObject"),
    ComponentType::Add<UIStateListObject>("UIStateListObject"),
    ComponentType::Add<UIListButton>("UIListButton"),
    ComponentType::Add<EndofListElement>("EndofListElement"),
    ComponentType::Add<ListHeader>("ListHeader"),
};

}
