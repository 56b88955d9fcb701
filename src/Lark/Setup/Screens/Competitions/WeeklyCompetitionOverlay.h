#pragma once

#include <vector>

#include "Core/DateTime.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Model/CompetitionInfo.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {
class Button;
class Label;
}

namespace Lark::Setup {

class WeeklyCompetitionListElement;

// Offers the competitions on the course of a new round, and starts an attempt in place of that round.
class WeeklyCompetitionOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    // False, and nothing opens, unless one of them has attempts left.
    static bool TryOpen(std::vector<CompetitionInfo> competitions, Courses::GameCoursePtr const& course);

private:
    void Setup(std::vector<CompetitionInfo> competitions, Courses::GameCoursePtr const& course);
    void Select(int64_t competitionId);
    void ShowPage(bool isStartPage);
    void OnClick_Participate();
    void OnClick_Back() { ShowPage(/*isStartPage=*/false); }
    void OnClick_Skip();
    Task<> OnClick_Start();
    Task<Result<Game::GameEventPtr>> FetchNewGame();

    Handle<Stage::Label> _titleText;
    Handle<Stage::Label> _descriptionText;
    Handle<Stage::Button> _participateButton;
    Handle<Stage::Node> _selectCompetitionElements;
    Handle<Stage::Node> _selectGameOptionsElement;
    Handle<Stage::Label> _summary;
    Handle<Stage::Node> _content;
    Handle<Stage::Node> _weeklyCompetitionListElement;
    std::vector<Handle<WeeklyCompetitionListElement>> _rows;
    std::vector<CompetitionInfo> _competitions;
    Courses::GameCoursePtr _course;
    DateTime _startTime; // The same for a second try, which the server knows by it as a repetition.
    int64_t _selectedId = 0;
    Stage::LatestLoad _start{this};
};

}
