/*
 * Offers a single call, Open, that brings up the popup for a subject. The rest is private and is
 * run by Open, by the popup itself or through its handlers.
 */
#pragma once

#include "Lark/Controls/Overlays/FadeInPopup.h"
#include "Stage/TweenSlot.h"

#include <string>
#include <vector>

namespace Lark::Controls {
class UIPagingComponent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

enum class StatsInfo { Basic = 0, Advanced = 1, Group = 2 };

// Explains which statistics can be collected, with a page for each.
class StatisticsInfoPopup final : public Controls::FadeInPopup {
public:
    static MemberTable const& Members();

    static void Open(StatsInfo statsInfo);

private:
    void Setup(StatsInfo statsInfo);
    void UpdatePageName();
    void Close();

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _text;
    Handle<Controls::UIPagingComponent> _pagingComponent;
    // Setup leaves the nodes of one of these three lists on and those of the other two off.
    std::vector<Handle<Stage::Node>> _basicPages;
    std::vector<Handle<Stage::Node>> _advancedPages;
    std::vector<Handle<Stage::Node>> _groupElements;
    // Matched to the pages by position: the first name is for page 0. A page past the end of the
    // list shows no name.
    std::vector<std::string> _basicPageNames; // Terms, like the next.
    std::vector<std::string> _advancedPageNames;
    Handle<Stage::Label> _pageName;
    Handle<Stage::Node> _pageNameRect;
    float _nameAnimTime = 0.24f;

    StatsInfo _statsType = StatsInfo::Basic;
    Stage::TweenSlot _resizing;
};

}
