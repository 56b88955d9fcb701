/*
 * Switches tabs inside a screen for four components that differ in how they mark the chosen tab.
 * Three of them take an index in SetActiveTab, store it and repaint their lists through TabLooks,
 * where an entry's position ties it to its tab. TabIndicatorComponent instead paints itself on or
 * off, and a static handle shared by its instances lets a newly active one switch off its
 * predecessor. Its OnCreate must run before the first SetActiveState, which dereferences the
 * colours filled there.
 */
#include "Lark/Controls/Tabs/TabComponents.h"

#include "Lark/Controls/Tabs/TabLooks.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::ColorManager;

namespace {

// With 3 entries, 0 to 2 pass, while -1 and 3 fail. An empty list refuses every index.
template<typename T>
bool IsIndexOf(std::vector<T> const& list, int index)
{
    return index >= 0 && index < int(list.size());
}

}

// ---- TabComponent

void TabComponent::SetActiveTab(int tabIndex)
{
    // The indicator list sets the valid range, so without indicators every selection is ignored,
    // even if there are subViews.
    if (!IsIndexOf(activeTabIndicators, tabIndex))
        return;
    // Stored before the callback runs, so ActiveTabIndex() already gives the new tab there, while
    // the looks and subViews are still the old ones. Choosing the current tab again also calls it,
    // with both arguments equal.
    auto const previous = std::exchange(activeTabIndex, tabIndex);
    if (_callback)
        _callback(tabIndex, previous);
    if (_useColorSwitch)
        TabLooks::Colour(activeTabIndicators, tabIndex, _activeColor, _deactiveColor);
    if (_useSpriteSwap)
        TabLooks::SwapSprites(activeTabIndicators, tabIndex, _activeSprite, _inactiveSprite);
    // Colours and sprites can be combined. Enabling one indicator is for templates that use
    // neither, as it would disable the indicators that carry the inactive look.
    if (!_useColorSwitch && !_useSpriteSwap)
        TabLooks::EnableOnly(activeTabIndicators, tabIndex);
    if (_useTextColorChange)
        TabLooks::Colour(_tabTextElements, tabIndex, _activeTextColor, _inactiveTextColor);
    TabLooks::ShowOnly(subViews, tabIndex);
}

MemberTable const& TabComponent::Members()
{
    static auto const table = MemberTable::Of<TabComponent>({
        Field<&TabComponent::subViews>(),
        Field<&TabComponent::activeTabIndicators>(),
        Field<&TabComponent::activeTabIndex>(),
        Field<&TabComponent::_useColorSwitch>(),
        Field<&TabComponent::_activeColor>(),
        Field<&TabComponent::_deactiveColor>(),
        Field<&TabComponent::_useSpriteSwap>(),
        Field<&TabComponent::_activeSprite>(),
        Field<&TabComponent::_inactiveSprite>(),
        Field<&TabComponent::_useTextColorChange>(),
        Field<&TabComponent::_tabTextElements>(),
        Field<&TabComponent::_activeTextColor>(),
        Field<&TabComponent::_inactiveTextColor>(),
        Handler<&TabComponent::SetActiveTab>(),
    });
    return table;
}

// ---- ActiveTabComponent

void ActiveTabComponent::SetActiveTab(int tabIndex)
{
    // A click alone doesn't lead here: OnTabClicked just raises OnTabChanged, and the tab stays as
    // it is until a listener calls this.
    if (!IsIndexOf(activeTabIndicators, tabIndex))
        return;
    activeTabIndex = tabIndex;
    TabLooks::EnableOnly(activeTabIndicators, tabIndex);
    TabLooks::Colour(
        TextElements, tabIndex, ColorManager::GetColor("CVGREEN"), ColorManager::GetColor("SCORE_ENTRY_GRAY"));
    TabLooks::SetWeights(TextElements, tabIndex, 700, 500);
    TabLooks::ShowOnly(subViews, tabIndex);
}

MemberTable const& ActiveTabComponent::Members()
{
    static auto const table = MemberTable::Of<ActiveTabComponent>({
        Field<&ActiveTabComponent::subViews>(),
        Field<&ActiveTabComponent::activeTabIndicators>(),
        Field<&ActiveTabComponent::TextElements>(),
        Field<&ActiveTabComponent::activeTabIndex>(),
        Field<&ActiveTabComponent::OnTabChanged>(),
        Handler<&ActiveTabComponent::SetActiveTab>(),
        Handler<&ActiveTabComponent::OnTabClicked>(),
    });
    return table;
}

// ---- TabTextComponent

void TabTextComponent::SetActiveTab(int tabIndex)
{
    // Unlike in the two components above, the index isn't checked. One outside the lists is stored
    // and selects nothing.
    ActiveTabIndex = tabIndex;
    TabLooks::ShowOnly(subViews, tabIndex);
    TabLooks::ShowOnly(activeTabIndicatorLabels, tabIndex);
    TabLooks::EnableOnly(_activeTabTextElements, tabIndex);
}

void TabTextComponent::Reset()
{
    // -1 matches no entry, so all of them are hidden. ActiveTabIndex keeps its value and can then
    // name a tab that isn't showing.
    TabLooks::ShowOnly(subViews, -1);
    TabLooks::ShowOnly(activeTabIndicatorLabels, -1);
}

void TabTextComponent::SetTabText(int index, std::string_view text)
{
    // The plain and the active label get the same text, whichever is showing. They are checked
    // separately, as the lists can differ in length or lack an entry.
    for (auto const texts : {&_tabTextElements, &_activeTabTextElements}) {
        if (IsIndexOf(*texts, index) && (*texts)[std::size_t(index)])
            (*texts)[std::size_t(index)]->SetText(text);
    }
}

MemberTable const& TabTextComponent::Members()
{
    static auto const table = MemberTable::Of<TabTextComponent>({
        Field<&TabTextComponent::subViews>(),
        Field<&TabTextComponent::activeTabIndicatorLabels>(),
        Field<&TabTextComponent::_tabTextElements>(),
        Field<&TabTextComponent::_activeTabTextElements>(),
        Field<&TabTextComponent::ActiveTabIndex>(),
        Handler<&TabTextComponent::SetActiveTab>(),
    });
    return table;
}

// ---- TabIndicatorComponent

void TabIndicatorComponent::OnCreate()
{
    // A colour from the template wins; the default fills in for an empty one.
    if (!_activeColor)
        _activeColor = ColorManager::GetColor("CVGREEN");
    if (!_defaultColor)
        _defaultColor = ColorManager::GetColor("CV_TEXT_GRAY");
}

void TabIndicatorComponent::SetActiveState(bool isActive)
{
    if (isActive) {
        // The nested call passes false and skips this block, so it goes no deeper. The test
        // against this keeps a tab that is activated twice from being switched off first.
        if (_activeIndicator && _activeIndicator != this)
            _activeIndicator->SetActiveState(false);
        _activeIndicator = Handle<TabIndicatorComponent>(this);
    }
    auto const& color = isActive ? *_activeColor : *_defaultColor;
    if (_textObject)
        _textObject->SetColor(color);
    if (_imageObject)
        _imageObject->SetColor(color);
    // The sprite changes if both are set and the graphic really is an Image. Another kind of
    // Graphic just gets the colour above.
    if (auto const image = dynamic_cast<Image*>(_imageObject.Get()); image && _activeSprite && _defaultSprite)
        image->SetSprite(isActive ? _activeSprite : _defaultSprite);
    if (!_selectedLine)
        return;
    // Either the line is switched on and off, or its enabled state is left alone and it turns
    // clear while inactive.
    if (_toggleSelectedLine)
        _selectedLine->SetEnabled(isActive);
    else
        _selectedLine->SetColor(isActive ? color : Color::Clear());
}

MemberTable const& TabIndicatorComponent::Members()
{
    static auto const table = MemberTable::Of<TabIndicatorComponent>({
        Field<&TabIndicatorComponent::_activeColor>(),
        Field<&TabIndicatorComponent::_activeSprite>(),
        Field<&TabIndicatorComponent::_defaultColor>(),
        Field<&TabIndicatorComponent::_defaultSprite>(),
        Field<&TabIndicatorComponent::_textObject>().Optional(),
        Field<&TabIndicatorComponent::_imageObject>().Optional(),
        Field<&TabIndicatorComponent::_selectedLine>().Optional(),
        Field<&TabIndicatorComponent::_toggleSelectedLine>(),
    });
    return table;
}

// Filled during static initialisation, which registers the types under these names. Being static,
// the array doesn't clash with the Registered of another file in this namespace.
static ComponentType const Registered[] = {
    ComponentType::Add<TabComponent>("TabComponent"),
    ComponentType::Add<ActiveTabComponent>("ActiveTabComponent"),
    ComponentType::Add<TabTextComponent>("TabTextComponent"),
    ComponentType::Add<TabIndicatorComponent>("TabIndicatorComponent"),
};

}
