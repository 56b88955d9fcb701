#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Results/Screens/History/PlayedCountriesWidget.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

// The way into the course list, the map, the bucket list and the played courses.
class CoursesLandingView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CoursesLandingView, ViewBase>({
            Field<&CoursesLandingView::_adBannerListElement>(),
            Field<&CoursesLandingView::_playedCountriesWidget>(),
            Handler<&CoursesLandingView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool) override
    {
        _adBannerListElement->TryShow(Ads::PlacementLark::CoursesView);
        _playedCountriesWidget->Load(Shell::SignedInUserId(), /*forceRefresh=*/false);
    }

    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Ads::AdBannerListElement> _adBannerListElement;
    Handle<Results::PlayedCountriesWidget> _playedCountriesWidget;
};

static auto const Registered = Stage::ComponentType::Add<CoursesLandingView>("CoursesLandingView");

}
