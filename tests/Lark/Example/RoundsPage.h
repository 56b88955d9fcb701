#pragma once

#include "Core/DateTime.h"
#include "Lark/Controls/Lists/IContentFiller.h"
#include "Stage/Component.h"

#include <string>
#include <vector>

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

class BottomSheet;
class ListScrollRect;
class SlidingTabIndicator;

}

namespace Lark::Play {

struct Round {
    std::string Course;
    DateTime Day;
    int Holes = 18;
};

class RoundsPage : public Stage::Component, public Controls::IContentFiller {
public:
    static MemberTable const& Members();

    void Setup(std::vector<Round> rounds); // The latest one first.

    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;
    int GetItemCount() override { return int(_rows.size()); }
    int GetItemType(int index) override { return _rows[std::size_t(index)].Month.empty() ? 0 : 1; }

private:
    // A round, or the head of a month.
    struct Row {
        Round const* Shown = nullptr;
        std::string Month;
    };

    void ShowRounds();
    void OnClick_Filter();
    void OnClick_From();
    void OnDatePicked(DateTime day);

    Handle<Controls::SlidingTabIndicator> _tabs;
    Handle<Controls::ListScrollRect> _list;
    Handle<Controls::BottomSheet> _filter;
    Handle<Stage::Label> _from;
    std::vector<Round> _rounds;
    std::vector<Row> _rows;
    DateTime _firstDay;
};

}
