/*
 * Fills a row with pooled text buttons and carries out what a tapped one asks for: opening a
 * widget on the page, a route or a link. Setup releases the old row, checks each entry with
 * Validate and gives each button taken from the pool a click action of its own. A tap runs from
 * the button's OnClick into Open, and from there to SetSelectedLine, which slides the line and
 * restyles the buttons. Indexes count only the buttons that were made, so a refused entry takes
 * none.
 */
#include "Lark/Controls/Tabs/NavigationWidget.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/PoolingSystem.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::ColorManager;

// ---- NavigationButton

bool NavigationButton::Validate(IWidgetController const* controller) const
{
    // A widget needs a controller that supports it, and a route must be known to the router; Setup
    // makes no button for an entry that fails here.
    switch (Action) {
    case ButtonActionType::None:
        return false;
    case ButtonActionType::Widget:
        return controller && controller->IsWidgetSupported(Parameter);
    case ButtonActionType::View:
        return Shell::Router::IsValidRoute(Parameter);
    case ButtonActionType::Url: {
        // A link needs text on both sides of its first colon and no blank, tab or newline: "a:b"
        // passes, while ":b", "a:" and "a b:c" do not.
        auto const scheme = Parameter.find(':');
        return scheme != std::string::npos && scheme > 0 && scheme + 1 < Parameter.size()
            && Parameter.find_first_of(" \t\n") == std::string::npos;
    }
    case ButtonActionType::Telephone:
        return true;
    }
    return false;
}

EnumNames const& NamesOf(ButtonActionType)
{
    using enum ButtonActionType;
    static EnumNames const names{
        {"None", None}, {"Widget", Widget}, {"View", View}, {"Url", Url}, {"Telephone", Telephone}};
    return names;
}

// ---- NavigationWidgetButton

void NavigationWidgetButton::Setup(std::function<void()> clickAction, std::string_view text, bool isLast)
{
    _clickAction = std::move(clickAction);
    _text->SetText(text);
    SceneNodeExtensions::SetActive(_divider, !isLast);
}

void NavigationWidgetButton::SetTextColor(Color const& color) { _text->SetColor(color); }

void NavigationWidgetButton::SetIsChosen(bool isChosen)
{
    SetTextColor(ColorManager::GetColor(isChosen ? "CVGREEN" : "SCORE_ENTRY_GRAY"));
    _text->ChangeStyle([=](TextStyle& style) { style.Weight = isChosen ? 700 : 500; });
}

void NavigationWidgetButton::OnClick()
{
    // Runs a copy, because the action may lead to a new Setup of this button, which replaces
    // _clickAction during the call. The copy also keeps alive the entry that Open reads by
    // reference.
    if (auto const action = _clickAction)
        action();
}

MemberTable const& NavigationWidgetButton::Members()
{
    static auto const table = MemberTable::Of<NavigationWidgetButton>({
        Field<&NavigationWidgetButton::_text>(),
        Field<&NavigationWidgetButton::_divider>(),
        Handler<&NavigationWidgetButton::OnClick>(),
    });
    return table;
}

// ---- NavigationWidget

void NavigationWidget::Reset()
{
    _navigationController = nullptr;
    PoolingSystem::Release(_instantiatedButtons, /*clearList=*/true);
}

void NavigationWidget::Setup(IWidgetController* controller, std::vector<NavigationButton> const& buttons,
    int currentButtonIndex, bool showSelectedLine)
{
    // Has to come first: it clears the controller that is set next, and empties the list whose
    // size gives each new button its index.
    Reset();
    _navigationController = controller;
    _showSelection = showSelectedLine;
    // The width depends on the number of entries passed in and stays between 300 and 1040: two
    // give 520, three about 347, and four would give 260 but get 300. Counting at least one avoids
    // a division by zero.
    _buttonWidth = std::clamp(1040.f / float(std::max<std::size_t>(buttons.size(), 1)), 300.f, 1040.f);
    if (showSelectedLine && _selectionLine)
        _selectionLine->SetWidth(0.8f * _buttonWidth);

    for (auto const& button : buttons) {
        auto const shown = button.Validate(controller) ? PoolingSystem::Get(_buttonTemplate) : nullptr;
        if (!shown)
            continue;
        auto const index = int(_instantiatedButtons.size());
        auto title = Texts::ScriptLocalization::Get(button.TitleTerm);
        // A term that comes back unchanged counts as untranslated; the default text takes its
        // place, or a dash if that is empty too.
        if (button.TitleTerm.empty() || title == button.TitleTerm)
            title = button.TitleDefaultText.empty() ? "-" : button.TitleDefaultText;
        shown->GetNode()->SetParent(_buttonHolder.Get());
        if (showSelectedLine)
            shown->GetNode()->SetWidth(_buttonWidth);
        // Capturing by value copies the entry, so a tap still works after the caller's list is
        // gone.
        shown->Setup([=, this] { Open(button, index); }, title, &button == &buttons.back());
        shown->SetIsChosen(false);
        shown->GetNode()->SetActive(true);
        _instantiatedButtons.emplace_back(shown);
    }
    SceneNodeExtensions::SetActiveIfNeeded(_selectionLine, showSelectedLine);
    GetNode()->SetActive(!_instantiatedButtons.empty());
    SetSelectedLine(currentButtonIndex);
}

void NavigationWidget::Open(NavigationButton const& button, int index)
{
    Handle<NavigationWidget> const alive(this); // What opens may take this page away.
    if (button.Action == ButtonActionType::Widget && _navigationController)
        _navigationController->OpenWidget(button.Parameter);
    else if (button.Action == ButtonActionType::View)
        Shell::Router::Next(button.Parameter);
    else if (button.Action == ButtonActionType::Url || button.Action == ButtonActionType::Telephone)
        Shell::URL::Open(button.Parameter);
    if (alive)
        SetSelectedLine(index);
}

void NavigationWidget::SetSelectedLine(int buttonIndex)
{
    // Without a line to show, the buttons keep the look they had as well.
    if (!_showSelection || !_selectionLine)
        return;
    // The second button of the home page leaves it.
    if (buttonIndex == 1 && Shell::Router::History().GetLatestEntry().Uri.starts_with("/landingpage"))
        return;
    // The target is the middle of the button's slot: with a width of 520, index 1 gives 520 * 1.5
    // = 780, plus the left padding.
    auto const padding = _horizontalLayoutGroup->Padding().Left;
    TweenHelpers::To(
        _selectionLine->AnchoredPosition().X, _buttonWidth * (0.5f + float(buttonIndex)) + padding,
        _selectionLineAnimationDuration, _selectionLineAnimationDelay,
        [line = _selectionLine](float x, bool) {
            if (line)
                line->SetAnchoredPosition({x, 0});
        },
        _selectionLine.Get());
    for (int i = 0; i < int(_instantiatedButtons.size()); ++i) {
        if (auto const& button = _instantiatedButtons[std::size_t(i)])
            button->SetIsChosen(i == buttonIndex);
    }
}

MemberTable const& NavigationWidget::Members()
{
    static auto const table = MemberTable::Of<NavigationWidget>({
        Field<&NavigationWidget::_buttonTemplate>(),
        Field<&NavigationWidget::_buttonHolder>(),
        Field<&NavigationWidget::_horizontalLayoutGroup>(),
        Field<&NavigationWidget::_selectionLine>().Optional(),
        Field<&NavigationWidget::_selectionLineAnimationDuration>(),
        Field<&NavigationWidget::_selectionLineAnimationDelay>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<NavigationWidgetButton>("NavigationWidgetButton"),
    ComponentType::Add<NavigationWidget>("NavigationWidget"),
};

}
