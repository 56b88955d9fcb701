/*
 * Fills one popup for the chosen subject and fades it in. Setup switches the pages of the subjects
 * on or off before the paging component counts them, and then names the first page; UpdatePageName
 * is also a handler, for the page changes that follow. As the popup goes back to the pool on
 * closing, Setup can't count on a fresh object and sets each part anew.
 */
#include "Lark/Statistics/Screens/StatisticsInfoPopup.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Statistics {

using namespace Stage;

void StatisticsInfoPopup::Open(StatsInfo statsInfo)
{
    Shell::AppCanvas::Instance()->OpenResourceToView<StatisticsInfoPopup>("UI/Statistics/Info/Popup")->Setup(statsInfo);
}

void StatisticsInfoPopup::Setup(StatsInfo statsInfo)
{
    // Kept for UpdatePageName, which is needed again after Setup has returned.
    _statsType = statsInfo;
    // Called for all three subjects, because pages that an earlier use left on have to go off. The
    // title and the text change only for the chosen one.
    auto const show = [&](StatsInfo subject, std::vector<Handle<Node>> const& pages, char const* title,
                          char const* text) {
        for (auto const& page : pages)
            page->SetActive(subject == statsInfo);
        if (subject == statsInfo) {
            _title->SetTerm(title);
            _text->SetTerm(text);
        }
    };
    show(StatsInfo::Basic, _basicPages, "StatisticsSettingsInfo_Basic_Title", "StatisticsSettingsInfo_Basic_Text");
    show(StatsInfo::Advanced, _advancedPages, "StatisticsSettingsInfo_Advanced_Title",
        "StatisticsSettingsInfo_Advanced_Text");
    show(StatsInfo::Group, _groupElements, "StatisticsSettingsInfo_Group_Title", "StatisticsSettingsInfo_Group_Text");
    // The order matters: the count depends on which pages are active, the first page is chosen
    // within that count, and the name is read from the current page.
    _pagingComponent->RefreshPageCount();
    _pagingComponent->SetPage(0);
    UpdatePageName();
    TaskUtils::Forget(FadeIn());
}

void StatisticsInfoPopup::UpdatePageName()
{
    auto const& names = _statsType == StatsInfo::Advanced ? _advancedPageNames : _basicPageNames;
    auto const page = size_t(_pagingComponent->CurrentPage);
    // With three names, pages 0 to 2 have one and page 3 hides the name. The group subject gets
    // the basic names above, but never shows them.
    bool const hasName = _statsType != StatsInfo::Group && page < names.size();
    _pageNameRect->SetActive(hasName);
    if (!hasName)
        return;
    _pageName->SetTerm(names[page]);
    // The width is that of the term just set, so the text has to come first. The height stays.
    _resizing = Tweens::SizeDelta(
        _pageNameRect.Get(), {_pageName->PreferredWidth(), _pageNameRect->SizeDelta().Y}, _nameAnimTime);
}

void StatisticsInfoPopup::Close()
{
    FadeOut([this] { PoolingSystem::Release(this); });
}

MemberTable const& StatisticsInfoPopup::Members()
{
    static auto const table = MemberTable::Of<StatisticsInfoPopup, FadeInPopup>({
        Field<&StatisticsInfoPopup::_title>(),
        Field<&StatisticsInfoPopup::_text>(),
        Field<&StatisticsInfoPopup::_pagingComponent>(),
        Field<&StatisticsInfoPopup::_basicPages>(),
        Field<&StatisticsInfoPopup::_advancedPages>(),
        Field<&StatisticsInfoPopup::_groupElements>(),
        Field<&StatisticsInfoPopup::_basicPageNames>(),
        Field<&StatisticsInfoPopup::_advancedPageNames>(),
        Field<&StatisticsInfoPopup::_pageName>(),
        Field<&StatisticsInfoPopup::_pageNameRect>(),
        Handler<&StatisticsInfoPopup::UpdatePageName>(),
        Handler<&StatisticsInfoPopup::Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsInfoPopup>("StatisticsInfoPopup");

}
