#include "Lark/Play/Screens/Entry/ScoreSheet.h"

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Play/Screens/Entry/HoleScoresController.h"
#include "Lark/Play/Screens/Entry/PooledParts.h"
#include "Lark/Play/Screens/Entry/ScoreEntryMatchPlayRow.h"
#include "Lark/Setup/Model/GameFormatUtils.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

void ScoreSheet::Show(ScoreRowContext const& context)
{
    _context = context;
    _blocks = ArrangeGroup(*context.Event, *context.Round, *context.Group);
    bool const isMatchPlay = Game::GameFormatSettings::IsMatchPlayFormat({context.Round->PrimaryGame()});
    size_t rowCount = 0;
    for (auto const& block : _blocks)
        rowCount += block.Lines.size();
    ResizeParts(_rows, rowCount, _scoreEntryRow, _playersTransform.Get());
    ResizeParts(_matches, isMatchPlay ? _blocks.size() : 0, _matchPlayScoreEntryRow, _matchesTransform.Get());
    _toParTitle->SetActive(!isMatchPlay && !context.HidesResults);
    _noPlayers->SetActive(rowCount == 0);
    _noGroup->SetActive(false);
    SetupFormats();
    ShowRows();
}

void ScoreSheet::ShowHole(int hole)
{
    _context.Hole = hole;
    if (_context.Event)
        ShowRows();
}

void ScoreSheet::Clear(bool waitsForOrganizer)
{
    _context = {};
    _blocks.clear();
    Stage::PoolingSystem::Release(_rows, /*clearList=*/true);
    Stage::PoolingSystem::Release(_matches, /*clearList=*/true);
    _holeScoresController->SetScores({}, /*playingRudev=*/false);
    _gameFormatMain->SetText({});
    _gameFormatSecond->SetText({});
    _toParTitle->SetActive(false);
    _noPlayers->SetActive(!waitsForOrganizer);
    _noGroup->SetActive(waitsForOrganizer);
    _contentHeight = 0;
}

Stage::Node* ScoreSheet::FirstTile() const { return _rows.empty() ? nullptr : _rows.front()->Tile(); }

void ScoreSheet::EnterFirstScore()
{
    if (!_rows.empty())
        _rows.front()->OnClick_EnterScore();
}

void ScoreSheet::SetupFormats()
{
    Game::GameFormatLocalizer const localizer;
    auto const format = _context.Round->PrimaryGame();
    bool const isSingles =
        format == Game::GameFormat::MatchPlayIndividual && Game::TournamentUtils::IsRvBTournament(_context.Event.get());
    _gameFormatMain->SetText(
        isSingles ? Texts::ScriptLocalization::Get("RvB_Formats_Singles") : localizer.GetTitle(format));
    auto const subtitle = localizer.GetSubTitle(format);
    std::string const scoring = _context.Round->PrimaryConfig.UseHandicaps ? "NET" : "SCR";
    _gameFormatSecond->SetText(subtitle.empty() ? scoring : subtitle + " " + scoring);
}

void ScoreSheet::ShowRows()
{
    std::vector<ScoreCells> cells;
    float top = 0;
    for (size_t index = 0; index < _blocks.size(); ++index) {
        auto const& block = _blocks[index];
        auto const match = _matches.empty() ? nullptr : _matches[index].Get();
        auto const blockTop = top;
        if (match)
            top += match->SetHeader(block.Header);

        std::vector<float> middles;
        for (auto const& line : block.Lines) {
            auto const& row = _rows[cells.size()];
            auto const height = row->Setup(line, _context);
            row->GetNode()->SetAnchoredY(-top);
            row->GetNode()->SetHeight(height);
            cells.push_back({line.Scores, top, height});
            middles.push_back(top - blockTop + height / 2);
            top += height;
        }
        if (match) {
            match->GetNode()->SetAnchoredY(-blockTop);
            match->SetMatchScore(*_context.Event, block, middles);
        }
    }
    _holeScoresController->SetScores(cells, Setup::GameFormatUtils::IsRudev(_context.Round.get()));
    _contentHeight = top - _playersTransform->OffsetMax().Y;
}

MemberTable const& ScoreSheet::Members()
{
    static auto const table = MemberTable::Of<ScoreSheet>({
        Field<&ScoreSheet::_gameFormatMain>(),
        Field<&ScoreSheet::_gameFormatSecond>(),
        Field<&ScoreSheet::_toParTitle>(),
        Field<&ScoreSheet::_playersTransform>(),
        Field<&ScoreSheet::_matchesTransform>(),
        Field<&ScoreSheet::_noPlayers>(),
        Field<&ScoreSheet::_noGroup>(),
        Field<&ScoreSheet::_scoreEntryRow>(),
        Field<&ScoreSheet::_matchPlayScoreEntryRow>(),
        Field<&ScoreSheet::_holeScoresController>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ScoreSheet>("ScoreSheet");

}
