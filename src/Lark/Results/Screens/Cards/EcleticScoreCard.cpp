/*
 * Lays out the best scores by hole in two grids of up to nine holes. Each SetData ends up in
 * ResetCard, which drops the work in progress, then fills _holes, has PopulateCard build the rows,
 * and puts the scores in, at once or one by one. PopulateCard also collects the empty score cells
 * in _scoreCells, which must match _holes index by index, as SetScore uses one index for both. If
 * only the course is known, a challenge's card stays without scores.
 */
#include "Lark/Results/Screens/Cards/EcleticScoreCard.h"

#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Base/Services.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/GameSession/Screens/ScoreStickerUtils.h"
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

#include <span>

namespace Lark::Results {

using namespace Stage;
using Game::EclecticHole;
using StringExtensions::AsInt;
using Texts::ScriptLocalization::Get;

namespace {

constexpr char EclecticCourse[] = "eclectic_course";
constexpr std::size_t MaxHoles = 18;

int SumOf(std::span<EclecticHole const> holes, auto valueOf)
{
    int sum = 0;
    for (auto const& hole : holes)
        sum += valueOf(hole);
    return sum;
}

int ParOf(EclecticHole const& hole) { return hole.Par; }
// Strokes are kept as text, unlike the par, and have to be converted before they are summed.
int StrokesOf(EclecticHole const& hole) { return AsInt(hole.Strokes); }

// The holes of the course, without scores.
std::vector<EclecticHole> HolesOf(Courses::Course const& course)
{
    if (!course.Scorecard)
        return {};
    auto const& courseHoles = course.Scorecard->Holes;
    // Too many holes are only reported here; the size chosen below cuts them off, so 27 become 18.
    if (courseHoles.size() > MaxHoles)
        Log::Warning(
            Format::Text("Course {0} had {1} holes, 18 or less expected", course.CourseId, int(courseHoles.size())));

    auto const user = Services::Need<Shell::CurrentUser>().User();
    // The stroke index of a hole depends on the gender, which is unknown if nobody is signed in.
    auto const gender = user ? user->Gender : Gender::unknown;
    std::vector<EclecticHole> holes(std::min(courseHoles.size(), MaxHoles));
    for (std::size_t index = 0; index < holes.size(); ++index) {
        auto const& hole = courseHoles[index];
        holes[index].Par = hole.Par;
        holes[index].Handicap = std::to_string(hole.GetStrokeIndex(gender));
    }
    return holes;
}

// Puts the text back to a dash as well, so that no figure of an earlier card remains while a
// course is being fetched.
void ShowFigure(Label& value, bool isShown, std::string_view text = "-")
{
    value.SetText(text);
    value.GetNode()->Parent()->SetActive(isShown);
}

}

void EcleticScoreCard::SetData(std::vector<EclecticHole> eclecticHoles, Courses::GameCourse const& course,
    bool showTrendAndDelta, bool useAnimatedScores)
{
    // The holes are moved into the task, which goes on after this call has returned, and of the
    // course only the id is needed.
    TaskUtils::Forget(FetchCourse(std::move(eclecticHoles), course.Id, showTrendAndDelta, useAnimatedScores));
}

Task<> EcleticScoreCard::FetchCourse(
    std::vector<EclecticHole> eclecticHoles, int64_t courseId, bool showTrend, bool isAnimated)
{
    auto const course = co_await _load.Only(Services::Need<Courses::CourseAPI>().FetchById(courseId));
    if (course.HasError())
        course.Error()->Log();
    else
        SetData(eclecticHoles, *course.Value(), showTrend, isAnimated);
}

void EcleticScoreCard::SetData(std::vector<EclecticHole> const& eclecticHoles, Courses::Course const& course,
    bool showTrendAndDelta, bool useAnimatedScores)
{
    ResetCard(CardType::Regular);
    _holes = HolesOf(course);
    for (auto const& best : eclecticHoles) {
        // Hole numbers count from 1, so hole 1 goes to index 0. A number the course does not have
        // is skipped, and if one comes twice the later entry wins.
        if (best.HoleNumber < 1 || best.HoleNumber > int(_holes.size()))
            continue;
        auto& hole = _holes[std::size_t(best.HoleNumber - 1)];
        hole.Strokes = best.Strokes;
        hole.ToPar = best.ToPar;
        // Only improvements are kept: -2 stays -2, while +1 becomes 0. Without the trend each
        // delta is 0, so nothing is marked or animated as improved.
        hole.RoundDelta = showTrendAndDelta ? std::min(best.RoundDelta, 0) : 0;
    }
    PopulateCard();

    // The deltas are zero or negative, so the sign is turned: -1 and -2 give a gain of 3.
    int const gained = -SumOf(_holes, [](auto const& hole) { return hole.RoundDelta; });
    _trend->SetActive(gained > 0);
    _trendValue->SetText(std::to_string(gained));
    _scoreValue->SetText(std::to_string(SumOf(_holes, StrokesOf)));
    // The totals are already on the card at this point; only the cells wait for the animation.
    if (useAnimatedScores)
        TaskUtils::Forget(AnimateScores());
    else
        SetScores();
}

void EcleticScoreCard::SetData(Achievements::Challenge const& challengeData)
{
    ResetCard(challengeData.Unit.StatValue == EclecticCourse ? CardType::ChallengeCourse : CardType::ChallengeOwn);
    auto const& target = challengeData.TargetCourse;
    // Without a target the card stays as ResetCard has left it, with dashes for figures.
    if (!target)
        return;
    if (_type == CardType::ChallengeCourse) {
        _title->SetText(Texts::Outside(target->ClubName));
        _subtitle->SetText(Texts::Outside(target->CourseName));
        _subtitle->GetNode()->SetActive(true);
    }
    // With no scores yet, the course is fetched just to lay out its holes, and the figures keep
    // their dashes.
    if (target->Eclectic.empty()) {
        TaskUtils::Forget(FetchChallengeCourse(target->CourseId));
        return;
    }

    // These holes are taken in the order they come, without a look at their HoleNumber.
    _holes = target->Eclectic;
    _holes.resize(std::min(_holes.size(), MaxHoles));
    PopulateCard();
    SetScores();
    int const toPar = SumOf(_holes, [](auto const& hole) { return AsInt(hole.ToPar); });
    _scoreValue->SetText(std::to_string(SumOf(_holes, StrokesOf)));
    // Level par reads E, 3 over reads +3 and 2 under reads -2. The colour below is worked out from
    // this text, so it has to be set first.
    _toParValue->SetText(toPar == 0 ? "E" : (toPar > 0 ? "+" : "") + std::to_string(toPar));
    _toParValue->SetColor(Game::ScoreUtils::ToParStringToColor(_toParValue->Text()));
    _roundsValue->SetText(std::to_string(challengeData.RoundCount));
}

Task<> EcleticScoreCard::FetchChallengeCourse(int64_t courseId)
{
    auto const course = co_await _load.Only(Services::Need<Courses::CourseAPI>().FetchById(courseId));
    if (course.HasError()) {
        course.Error()->Log("eclectic challenge fetch course");
        co_return;
    }
    _holes = HolesOf(*course.Value());
    PopulateCard();
}

void EcleticScoreCard::ResetCard(CardType type)
{
    // An older fetch or reveal must not write into the card that is about to be filled.
    _load.Cancel();
    // Completing the pop leaves its cell at the normal scale instead of somewhere between 2 and 1.
    // This comes before the cells are cleared.
    if (_pop)
        std::exchange(_pop, nullptr)->Complete();
    _type = type;
    _holes.clear();
    _scoreCells.clear();
    _front->Clear();
    _back->Clear();

    _title->SetText(Get("Eclectic_Title"));
    _subtitle->GetNode()->SetActive(false);
    _trend->SetActive(false);
    ShowFigure(*_parValue, type != CardType::ChallengeOwn);
    ShowFigure(*_scoreValue, type != CardType::ChallengeOwn);
    ShowFigure(*_toParValue, type != CardType::Regular);
    ShowFigure(*_roundsValue, type == CardType::ChallengeOwn);
    // A challenge may have coloured this figure, so it takes the neutral colour of the par again.
    _toParValue->SetColor(_parValue->Color());
}

void EcleticScoreCard::PopulateCard()
{
    // The front nine must come first: both calls append to _scoreCells, and index 9 has to be the
    // tenth hole.
    PopulateNine(*_front, 0);
    PopulateNine(*_back, 9);
    _parValue->SetText(std::to_string(SumOf(_holes, ParOf)));
}

void EcleticScoreCard::PopulateNine(ScorecardBuilder& grid, std::size_t first)
{
    // A course of 9 holes hides the back grid, and one of 12 gives it the last three.
    grid.GetNode()->SetActive(first < _holes.size());
    if (first >= _holes.size())
        return;

    auto const holes =
        std::span<EclecticHole const>(_holes).subspan(first, std::min<std::size_t>(9, _holes.size() - first));
    // The golfer's own challenge has no sums, stroke indexes or pars, and gets a row with the
    // running score to par instead.
    bool const hasSums = _type != CardType::ChallengeOwn;
    auto const addRow = [&](std::string_view title, ScorecardRowStyle const& style, std::string_view sum,
                            auto addCell) {
        grid.AddRow(title, style);
        for (auto const& hole : holes)
            addCell(hole);
        if (hasSums)
            grid.AddCell(sum, /*isLast=*/true);
    };
    auto const plain = ScorecardRowStyle::Plain();

    // Raised before it is written, so the back nine, which starts from 9, begins with hole 10.
    auto number = first;
    addRow(Get("LeaderboardScoreCardScript_6"), ScorecardRowStyle::Header(),
        first == 0 ? Get("CourseView_106") : Get("CourseView_114"),
        [&](auto const&) { grid.AddCell(std::to_string(++number)); });
    if (hasSums) {
        addRow(Get("Scorecard_StrokeIndex"), plain, "",
            [&](auto const& hole) { grid.AddCell(Texts::Outside(hole.Handicap)); });
        addRow(Get("Scorecard_Par"), plain, std::to_string(SumOf(holes, ParOf)),
            [&](auto const& hole) { grid.AddCell(std::to_string(hole.Par)); });
    }
    // The cells are left empty here and get their stickers from SetScore.
    addRow(Get("Scorecard_Score"), ScorecardRowStyle::Score(), std::to_string(SumOf(holes, StrokesOf)),
        [&](auto const&) { _scoreCells.emplace_back(grid.AddCell("")); });
    if (!hasSums) {
        addRow(Get("Leaderboard_ToPar"), ScorecardRowStyle::Net(), "", [&](auto const& hole) {
            grid.AddCell(Texts::Outside(hole.ToParCumulative))
                ->SetTextColor(Game::ScoreUtils::ToParStringToColor(hole.ToParCumulative));
        });
    }
}

void EcleticScoreCard::SetScore(std::size_t index, bool useFadingParSticker)
{
    auto const& hole = _holes[index];
    // The golfer's own challenge shows Score, the other types show Strokes. A blank or a dash
    // means there is nothing to show, and the cell stays empty.
    auto const& text = _type == CardType::ChallengeOwn ? hole.Score : hole.Strokes;
    if (Text::IsBlank(text) || text == "-")
        return;

    auto& cell = *_scoreCells[index];
    // The sticker is chosen by ToPar on a regular card and by Score in a challenge, even where the
    // text shown is the strokes.
    int const goodness = AsInt(_type == CardType::Regular ? hole.ToPar : hole.Score);
    cell.SetSticker(GameSession::ScoreStickerUtils::GetStickerByGoodness(goodness, cell.GetNode(), Texts::Outside(text),
        {.UseFadingParSticker = useFadingParSticker, .FontSize = ScorecardRowStyle::Score().FontSize}));
    if (_type == CardType::Regular && hole.RoundDelta < 0)
        cell.SetSticker(PoolingSystem::Get("UI/Results/Cards/ImprovementMark"));
}

void EcleticScoreCard::SetScores()
{
    for (std::size_t index = 0; index < _holes.size(); ++index)
        SetScore(index, /*useFadingParSticker=*/false);
}

Task<> EcleticScoreCard::AnimateScores()
{
    // Waits before the first look as well, and then looks again after each delay until the card is
    // in view.
    do
        co_await _load.Only(TaskUtils::SafeDelay(150));
    while (!IsInView());

    for (std::size_t index = 0; index < _holes.size(); ++index) {
        bool const isImproved = _holes[index].RoundDelta < 0;
        SetScore(index, /*useFadingParSticker=*/isImproved);
        if (isImproved) {
            auto const cell = _scoreCells[index]->GetNode();
            // The cell starts at double size and shrinks to normal in 0.45 seconds; the longer
            // wait of 450 below lets that finish before the next score appears.
            cell->SetLocalScale(2);
            _pop = Tweens::Scale(cell, 1, 0.45f);
        }
        co_await _load.Only(TaskUtils::SafeDelay(isImproved ? 450 : 250));
    }
}

bool EcleticScoreCard::IsInView() const
{
    auto const node = GetNode();
    // The centre of the card decides: a card that shows only an edge is not yet in view.
    return node->IsActiveInHierarchy()
        && Shell::AppCanvas::Instance()->GetNode()->ContainsWorldPoint(node->ToWorld(node->LocalRect().Center()));
}

MemberTable const& EcleticScoreCard::Members()
{
    static auto const table = MemberTable::Of<EcleticScoreCard>({
        Field<&EcleticScoreCard::_front>(),
        Field<&EcleticScoreCard::_back>(),
        Field<&EcleticScoreCard::_title>(),
        Field<&EcleticScoreCard::_subtitle>(),
        Field<&EcleticScoreCard::_trend>(),
        Field<&EcleticScoreCard::_trendValue>(),
        Field<&EcleticScoreCard::_parValue>(),
        Field<&EcleticScoreCard::_scoreValue>(),
        Field<&EcleticScoreCard::_toParValue>(),
        Field<&EcleticScoreCard::_roundsValue>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<EcleticScoreCard>("EcleticScoreCard");

}
