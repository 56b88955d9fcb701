#include "Lark/Play/Screens/EditScores/ScoreRow.h"

#include <algorithm>
#include <utility>

#include "Core/Format.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace Stage;

void ScoreRow::Setup(
    Game::HoleScore const& score, Courses::CourseHole const& hole, Gender gender, std::function<void()> onEdit)
{
    _hole->SetText(std::to_string(hole.HoleNumber));
    _par->SetText(Format::Text("Par {0}", hole.Par));
    _hcp->SetText(
        Format::Text(Texts::ScriptLocalization::Get("Scorecard_StrokeIndex") + " {0}", hole.GetStrokeIndex(gender)));
    _score->SetText(Game::ScoreUtils::ToScoreString(std::max(score.Strokes, 0)));
    _rudev->SetActive(score.Rudev);
    _onEdit = std::move(onEdit);
}

MemberTable const& ScoreRow::Members()
{
    static auto const table = MemberTable::Of<ScoreRow>({
        Field<&ScoreRow::_hole>(),
        Field<&ScoreRow::_par>(),
        Field<&ScoreRow::_hcp>(),
        Field<&ScoreRow::_score>(),
        Field<&ScoreRow::_rudev>(),
        Handler<&ScoreRow::OnClick_EditScore>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ScoreRow>("ScoreRow");

}
