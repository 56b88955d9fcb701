#include "Lark/Statistics/Screens/StatisticsInfoPopup.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

void StatisticsInfoPopup::Open(StatsInfo statsInfo)
{
    Shell::AppCanvas::Instance()->OpenResourceToView<StatisticsInfoPopup>("UI/Statistics/Info/Popup")->Setup(statsInfo);
}

void StatisticsInfoPopup::Setup(StatsInfo statsInfo)
{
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
    _pagingComponent->RefreshPageCount();
    _pagingComponent->SetPage(0);
    TaskUtils::Forget(FadeIn());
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
        Handler<&StatisticsInfoPopup::Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsInfoPopup>("StatisticsInfoPopup");

}
