/*
 * Declares a page that keeps its scroll view, its card prefab and its page state as template
 * fields, and runs its request through _load.
 */
#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Stage/Component.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/LatestLoad.h"

namespace Lark::Social {

// All featured players, two in a row.
class StarsSuggestionGridView final : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> Setup();

private:
    Handle<Controls::PageState> _state;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Node> _prefab;
    Stage::LatestLoad _load{this};
};

}
