#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Courses/Model/CountryObject.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Stage {

class InputField;

}

namespace Lark::Account {

// Lets the user choose a state or region of the country given in the route.
class SelectStateViewController final : public Shell::ViewBase, public IAndroidBackButtonOverride {
public:
    static inline Event<std::optional<Courses::State> const&> OnListElementClicked; // None when nothing was chosen.

    void CancelSelection();
    void FilterList();

    // The back key counts as choosing nothing.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { CancelSelection(); }

    static MemberTable const& Members();

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

private:
    void SelectState(std::optional<Courses::State> const& state);
    void RouteToPrevious();
    void InitializeList(Courses::CountryObject const& country);

    Handle<Stage::Node> stateListObject;
    Handle<Stage::Node> contentTransform;
    Handle<Stage::InputField> searchInput;
    Handle<Stage::Node> _noSearchResults;

    std::vector<Handle<Stage::Node>> _instantiated;
    std::string _returnRoute;
};

}
