/*
 * Shows a list of options for the user to search and pick from, and returns the choice to whoever
 * opened it. OnOpen takes the options from the memory cache, FilterList narrows them into
 * _filteredData, and ShowFiltered turns that into rows. A choice can be stored under a key, passed
 * to a callback, or both, before the view navigates away. OnClose resets the list, the options and
 * the search for the next opening.
 */
#include "Lark/Account/Screens/Choosing/ListSelectView.h"

#include <algorithm>

#include "Core/Collation.h"
#include "Core/Folding.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Account/Screens/Registration/RegistrationProgressOverlay.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using namespace Stage;
using Controls::Direction;
using Shell::ColorManager;
using Shell::Router;
using Storage::MemoryCache::Consume;

void ListSelectView::OnOpen(Shell::ViewContext const& context, bool)
{
    auto options = Consume<std::optional<Options>>(context.GetParamOrDefault("datakey"));
    // Without options there is nothing to choose from, so the view goes straight back.
    if (!options) {
        Router::Previous();
        return;
    }
    _options = std::move(*options);
    _saveDataKey = context.GetParamOrDefault("savekey");
    if (_slideAnimationComponent)
        _slideAnimationComponent->Open(false, _options.SlideAnimDir.value_or(Direction::Left));
    if (!_options.Title.empty())
        _title->SetText(_options.Title);
    if (_setColorTheme)
        SetColorTheme();
    if (_options.RegistrationProgress)
        RegistrationProgressOverlay::Display(true, *_options.RegistrationProgress, [this] { OnClick_Previous(); });
    SceneNodeExtensions::SetActiveIfNeeded(_searchHolder, _options.Search);
    // A copy, so that _options.Data stays complete and each search starts from all items.
    _filteredData = _options.Data;
    // Swedish order puts Å, Ä and Ö after Z. Data marked as ordered keeps the order it came in.
    if (!_options.IsOrderedData)
        std::ranges::stable_sort(_filteredData, Collation("sv"), &ListItem::Name);
    ShowFiltered();
    _list->ScrollToStart();
}

void ListSelectView::SetColorTheme()
{
    auto const statusBar = Shell::AppCanvas::Instance()->GetStatusBar();
    // Remembered before the change below, for OnClose to put back.
    _lastStatusBarColor = statusBar->StatusBarColor();
    // Without a base colour the light theme applies, and TitleColor is ignored.
    bool const isLight = _options.BaseColor.empty();
    auto const base = ColorManager::GetColor(isLight ? "SCORE_ENTRY_WHITE" : _options.BaseColor);
    auto const title = ColorManager::GetColor(isLight ? "CV_TEXT_DARK_GRAY" : _options.TitleColor);
    _topBarImage->SetColor(base);
    _backArrow->SetColor(title);
    _title->SetColor(title);
    statusBar->SetStatusBarColor(base);
}

void ListSelectView::FilterList()
{
    if (_options.Data.empty())
        return;
    // Folded once here; a custom SearchFilter therefore receives the folded and trimmed text, not
    // what was typed.
    auto const search = Text::Fold(Text::Trim(_searchInput->Text()));
    _filteredData.clear();
    std::ranges::copy_if(_options.Data, std::back_inserter(_filteredData), [&](ListItem const& item) {
        if (search.empty())
            return true;
        // With a custom filter, items without data are never found.
        return _options.SearchFilter ? item.Data.has_value() && _options.SearchFilter(search, item.Data)
                                     : Text::IsFoundBy(item.Name, search);
    });
    // Names that begin with the search come first: for "en", England stands before Denmark,
    // although D precedes E. An empty search begins every name, which leaves plain order by name.
    auto const isFirst = [&](ListItem const& item) { return Text::Fold(item.Name).starts_with(search); };
    std::ranges::stable_sort(_filteredData, [&, order = Collation()](ListItem const& left, ListItem const& right) {
        return isFirst(left) != isFirst(right) ? isFirst(left) : order(left.Name, right.Name);
    });
    ShowFiltered();
    _list->ScrollToStart();
}

void ListSelectView::ShowFiltered()
{
    Controls::RowList rows;
    for (auto const& item : _filteredData) {
        // The item is captured by value, because the next search refills _filteredData.
        rows.AddWith(_listObject, [this, item](Controls::UIListObject& row) {
            auto const select = [this, item] { TaskUtils::Forget(OnElementSelected(item)); };
            // The selection is known by name, so items of the same name are marked together.
            row.SetData(item.Name, item.Subtitle, select, item.Name == _selectedElementName, item.Icon);
        });
    }
    _list->Show(std::move(rows));
}

Task<> ListSelectView::OnElementSelected(ListItem item)
{
    // Ignores further taps while the delay after a choice is running.
    if (_selection.IsWaiting() || !ShouldUpdate())
        co_return;
    // Stored before the callback and the navigation, so that both can already find it.
    if (!_saveDataKey.empty())
        Storage::MemoryCache::Set(_saveDataKey, item.Data);
    _selectedElementName = item.Name;
    // Only in registration is the mark shown for a moment; otherwise the view leaves at once.
    if (_options.RegistrationProgress) {
        _list->UpdateRows();
        co_await _selection.Only(TaskUtils::SafeDelay(RoutingDelay));
    }
    // Calls a copy, since a callback that closes this view makes OnClose reset _options, which
    // would destroy the function while it runs.
    if (auto const answer = _options.CallBack)
        answer(item.Data);
    ReturnToPreviousRoute();
}

void ListSelectView::OnClick_Previous()
{
    if (auto const goBack = _options.CallBackPrevious)
        goBack();
    ReturnToPreviousRoute();
}

void ListSelectView::ReturnToPreviousRoute()
{
    // Copied for the same reason: navigating may close the view and empty the options.
    if (auto const route = _options.ReturnRoute; !route.empty())
        Router::Next(route);
    else
        Router::Previous();
}

void ListSelectView::OnClose(bool)
{
    if (_setColorTheme)
        Shell::AppCanvas::Instance()->GetStatusBar()->SetStatusBarColor(_lastStatusBarColor);
    _list->Show({});
    _options = {};
    _filteredData.clear();
    // Comes after the options are emptied, so if the change of text runs FilterList, that finds no
    // data and returns without filling the list again.
    _searchInput->SetText("");
}

MemberTable const& ListSelectView::Members()
{
    static auto const table = MemberTable::Of<ListSelectView, ViewBase>({
        Field<&ListSelectView::_topBarImage>().Optional(), // Used only with _setColorTheme.
        Field<&ListSelectView::_backArrow>().Optional(), // Used only with _setColorTheme.
        Field<&ListSelectView::_title>(),
        Field<&ListSelectView::_listObject>(),
        Field<&ListSelectView::_searchHolder>(),
        Field<&ListSelectView::_searchInput>(),
        Field<&ListSelectView::_list>(),
        Field<&ListSelectView::_slideAnimationComponent>().Optional(),
        Field<&ListSelectView::_setColorTheme>(),
        Handler<&ListSelectView::FilterList>(),
        Handler<&ListSelectView::OnClick_Previous>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ListSelectView>("ListSelectView");

}
