/*
 * Declares a search view that reports its result through a static event instead of a return value.
 * Choosing a club and cancelling both end in SelectClub, the latter with null, so a listener gets
 * an answer either way.
 */
#pragma once

#include <string>

#include "Core/Debouncer.h"
#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Courses/Model/ClubObject.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class EndofListElement;
class ItemList;

}

namespace Lark::Stage {

class InputField;

}

namespace Lark::Account {

class ClubListElement;

// Lets the user search for a home club in the country given in the route.
class SelectGolfClub final : public Shell::ViewBase, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Shared by all instances, so a screen can subscribe before this view has been created.
    static inline Event<Courses::ClubObjectPtr const&> OnListElementClicked; // Null when nothing was chosen.

    // The view refuses to be closed by the back key itself, which is turned into a cancel so that
    // listeners still hear null.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Cancel(); }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    // Drops a search that is still waiting in the debouncer, so that none starts after closing.
    void OnClose(bool /*isRoutingBack*/) override { _searchDebouncer.Cancel(); }

    void FilterList();
    Task<> Search();
    void SelectClub(Courses::ClubObjectPtr club);
    void OnClick_Cancel() { SelectClub(nullptr); }

    Handle<Controls::ItemList> _list;
    Handle<Stage::InputField> SearchBox;
    Handle<ClubListElement> clubListObject;
    Handle<Controls::EndofListElement> _endOfList;

    std::string _country;
    Debouncer _searchDebouncer{250};
    Stage::LatestLoad _search{this};
};

}
