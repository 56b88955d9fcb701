/*
 * Declares a page that keeps the rounds it is given and shows those that pass its filters. The
 * controls are only declared ahead, so that whoever includes this doesn't need their headers.
 */
#pragma once

#include "Core/DateTime.h"
#include "Stage/Component.h"

#include <string>
#include <vector>

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

class BottomSheet;
class ItemList;
class SlidingTabIndicator;
class UIListObject;

}

namespace Lark::Play {

struct Round {
    std::string Course;
    DateTime Day;
    // A round that is given without a number of holes counts as a full one.
    int Holes = 18;
};

class RoundsPage : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::vector<Round> rounds); // The latest one first.

private:
    void ShowRounds();
    void OnClick_Filter();
    void OnClick_From();
    void OnDatePicked(DateTime day);

    Handle<Controls::SlidingTabIndicator> _tabs;
    Handle<Controls::ItemList> _list;
    Handle<Controls::UIListObject> _rowTemplate;
    Handle<Controls::BottomSheet> _filter;
    Handle<Stage::Label> _from;
    std::vector<Round> _rounds;
    DateTime _firstDay;
};

}
