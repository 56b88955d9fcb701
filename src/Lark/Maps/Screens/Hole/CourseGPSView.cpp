#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/GameSession/Screens/Notes/HoleNotesReminder.h"
#include "Lark/Maps/Screens/Hole/HoleMap.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Screens/HoleStatsView.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Maps {

using namespace Stage;

// A course hole by hole, outside a round. It doesn't follow the device's position.
class CourseGPSView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseGPSView, ViewBase>({
            Field<&CourseGPSView::_holeMap>(),
            Field<&CourseGPSView::_titleText>(),
            Field<&CourseGPSView::_viewSubTitle>(),
            Field<&CourseGPSView::_loading>(),
            Field<&CourseGPSView::_holeStatsElement>(),
            Handler<&CourseGPSView::OnClick_UpdateHole>(),
            Handler<&CourseGPSView::OnClick_ResetMarkerPositions>(),
            Handler<&CourseGPSView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/) override
    {
        auto const courseId = StringExtensions::AsLong(context.GetParam("courseid"));
        if (std::exchange(_currentCourseId, courseId) != courseId)
            _currentHole = 1;
        TaskUtils::Forget(Load());
    }

    void OnClose(bool /*isRoutingBack*/) override
    {
        _holeMap->Close();
        _holeStatsElement->Hide();
        _holeStatsElement->Notes().Close();
    }

    Task<> Load()
    {
        _course = nullptr;
        _holeMap->Close();
        _titleText->SetText({});
        _viewSubTitle->SetText({});
        _loading->SetActive(true);
        auto const course = co_await _load.Only(Services::Need<Courses::CourseAPI>().FetchById(_currentCourseId));
        if (course.HasError())
            co_return Controls::FailedPage::Cover(*this, course.Error());
        _course = course.Value();
        _loading->SetActive(false);
        _holeMap->Open(_course->Geolocation);
        _holeStatsElement->Init(_currentCourseId);
        UpdateUI();
    }

    void UpdateUI()
    {
        auto const hole = _course->GetHole(_currentHole);
        _viewSubTitle->SetText(Texts::Outside(_course->CourseName));
        _titleText->SetText(Format::Text("{0} {1} | {2} | {3}", Texts::ScriptLocalization::Get("Hole"), _currentHole,
            hole.Par > 0 ? Format::Text("Par {0}", hole.Par) : "-", HoleLengthText(hole)));
        _holeMap->SetHole(hole);
        _holeMap->HideResetButton();
        _holeMap->ZoomToHole();
        _holeStatsElement->UpdateHole(_currentHole);
    }

    void OnClick_UpdateHole(bool isNextHole)
    {
        int const count = _course && _course->Scorecard ? int(_course->Scorecard->Holes.size()) : 0;
        if (count == 0)
            return;
        _currentHole = (_currentHole - 1 + (isNextHole ? 1 : count - 1)) % count + 1;
        UpdateUI();
    }

    void OnClick_ResetMarkerPositions() { UpdateUI(); }
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<HoleMap> _holeMap;
    Handle<Label> _titleText;
    Handle<Label> _viewSubTitle;
    Handle<Node> _loading;
    Handle<Statistics::HoleStatsView> _holeStatsElement;

    Courses::CoursePtr _course;
    int64_t _currentCourseId = 0;
    int _currentHole = 1;
    LatestLoad _load{this};
};

static auto const Registered = ComponentType::Add<CourseGPSView>("CourseGPSView");

}
