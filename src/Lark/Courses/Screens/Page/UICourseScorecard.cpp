/*
 * Shows a course's scorecard: names, region, par, the ratings of its tees and the table of holes.
 * OnOpen decides which course is meant, and Load fetches it, fills the labels, builds the tee rows
 * and hands the course to the holes table. The page state is set to loading at the start and to
 * content or failure at the end, so each opening runs through the whole path again.
 */
#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Courses/Screens/Page/CourseHolesTable.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

using Texts::Outside;

// A course's tees and holes. Without an id in the route, the course of the current round.
class UICourseScorecard final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UICourseScorecard, ViewBase>({
            Field<&UICourseScorecard::_state>(),
            Field<&UICourseScorecard::_courseName>(),
            Field<&UICourseScorecard::_clubName>(),
            Field<&UICourseScorecard::_region>(),
            Field<&UICourseScorecard::_parAndHoles>(),
            Field<&UICourseScorecard::_teeboxRow>(),
            Field<&UICourseScorecard::_teeboxList>(),
            Field<&UICourseScorecard::_teeboxCard>(),
            Field<&UICourseScorecard::_holes>(),
            Handler<&UICourseScorecard::OnClick_OpenSupport>(),
            Handler<&UICourseScorecard::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool) override
    {
        auto const round = GameSession::GameManager::CurrentRound();
        // Stays 0 when no round is being played and the route names no course; Load then asks for
        // id 0.
        auto courseId = round ? round->CourseId() : 0;
        // An id in the route wins over the current round, so another course's card can be opened
        // while playing.
        if (context.RouteParams.contains("courseid"))
            courseId = StringExtensions::AsLong(context.GetParam("courseid"));
        TaskUtils::Forget(Load(courseId));
    }

    Task<> Load(int64_t courseId)
    {
        _state->ShowLoading();
        auto const fetched = co_await _load.Only(Services::Need<CourseAPI>().FetchById(courseId));
        // Returns before any label is touched; these keep what an earlier load wrote.
        if (fetched.HasError())
            co_return _state->ShowFailed(fetched.Error());
        // Refers into what fetched holds, a local that lives in the coroutine until it ends.
        auto const& course = *fetched.Value();
        _courseName->SetText(Outside(course.CourseName));
        _clubName->SetText(Outside(course.ClubName));
        _region->SetText(Outside(course.GetLocationString(/*includeState=*/true)));
        // Par goes in before the number of holes; the term's text relies on that order.
        _parAndHoles->SetText(
            Texts::ScriptLocalization::Get("CourseView_ParAndHoles", "", Outside(course.Par), Outside(course.Holes)));
        // A course without a scorecard passes an empty list, which hides the tee card. Otherwise
        // the list is copied into a temporary that lasts for the call.
        ShowTeeboxes(course.Scorecard ? course.Scorecard->Teeboxes : std::vector<Teebox>());
        _holes->Setup(course);
        // Comes last, so the content is uncovered when all its parts are filled.
        _state->ShowContent();
    }

    // Replaces all rows, which makes it fit to call again for another course.
    void ShowTeeboxes(std::vector<Teebox> const& teeboxes)
    {
        Stage::PoolingSystem::ReleaseChildren(_teeboxList.Get());
        _teeboxCard->SetActive(!teeboxes.empty());
        bool isStriped = true;
        for (auto const& tee : teeboxes) {
            auto const row = Stage::PoolingExtensions::AddChildren(_teeboxList.Get(), _teeboxRow.Get());
            // Finds a cell by its node's name, so the row template must have nodes called
            // "Teebox", "Men" and "Ladies", each with a label.
            auto const setCell = [row](char const* name, std::string const& text) {
                row->Find(name)->GetComponent<Stage::Label>()->SetText(text);
            };
            setCell("Teebox", Outside(TeeName(tee.Name)));
            setCell("Men", RatingAndSlope(tee, Gender::male));
            setCell("Ladies", RatingAndSlope(tee, Gender::female));
            // Written for every row, on or off, since a reused row may come from another position.
            // Rows 1, 3 and 5 have the graphic, rows 2 and 4 do not.
            row->GetComponent<Stage::Graphic>()->SetEnabled(isStriped);
            isStriped = !isStriped;
        }
    }

    // A rating of 71.5 and a slope of 128 give "71.5 / 128". A tee that is not valid for the
    // gender gives a dash, so each row keeps both cells filled.
    static std::string RatingAndSlope(Teebox const& tee, Gender gender)
    {
        return tee.IsValid(gender) ? Format::Text("{0} / {1}", tee.GetRating(gender), tee.GetSlope(gender)) : "-";
    }

    void OnClick_OpenSupport() { Shell::Support::OpenSupport(); }
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::PageState> _state;
    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _region;
    Handle<Stage::Label> _parAndHoles;
    // The template that ShowTeeboxes adds to _teeboxList for each tee.
    Handle<Stage::Node> _teeboxRow;
    Handle<Stage::Node> _teeboxList;
    Handle<Stage::Node> _teeboxCard;
    Handle<CourseHolesTable> _holes;
    Stage::LatestLoad _load{this};
};

static auto const Registered = Stage::ComponentType::Add<UICourseScorecard>("UICourseScorecard");

}
