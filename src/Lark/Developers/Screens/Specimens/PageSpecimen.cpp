// What the page resources/UI/Developers/SpecimenPage.xml does.

#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Lists/FloatingHeader.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Lists/SkeletonLoader.h"
#include "Stage/ComponentExtensions.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

using namespace Controls;

using namespace Stage;

namespace {

class PageSpecimen : public Component, public IRefreshableWithAction {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<PageSpecimen>({
            Field<&PageSpecimen::_floating>(),
            Field<&PageSpecimen::_heads>(),
            Field<&PageSpecimen::_page>(),
            Field<&PageSpecimen::_skeleton>(),
            Field<&PageSpecimen::_courses>(),
        });
        return table;
    }

    // Loads nothing: the skeleton is shown for 1.2 seconds and then the caller is told that the
    // refresh is over.
    void Refresh(std::function<void()> whenDone) override
    {
        _skeleton->Show();
        // whenDone is captured by value because the lambda runs after Refresh has returned. The
        // skeleton is hidden first, so the caller carries on with the page already uncovered.
        ComponentExtensions::RunActionAfter(this, TimeSpan::FromSeconds(1.2), [this, whenDone] {
            _skeleton->Hide();
            whenDone();
        });
    }

protected:
    void OnStart() override
    {
        // Gives the header its headings and the scroll view once; after that OnLateUpdate only has
        // to drive it, frame by frame.
        _floating->Setup(_heads, _page.Get());
        _courses->Setup("This season", "/template/UI.Developers.Specimen");
    }
    void OnLateUpdate() override { _floating->UpdateElement(); }

private:
    Handle<FloatingHeader> _floating;
    std::vector<Handle<TextElement>> _heads;
    Handle<ScrollView> _page;
    Handle<SkeletonLoader> _skeleton;
    Handle<ListHeader> _courses;
};

ComponentType const Registered = ComponentType::Add<PageSpecimen>("PageSpecimen");

}

}
