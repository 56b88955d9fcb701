/*
 * Builds a list of format rows, sorted into containers by section, and refills it on demand. Show
 * rebuilds the rows through MakeRows only if the offered formats differ from the last ones, then
 * lets the caller's function fill each row. The formats and their rows are kept in two lists with
 * matching indexes.
 */
#include "Lark/Setup/Screens/Formats/GameFormatSections.h"

#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

void GameFormatSections::Show(std::vector<int64_t> formats, FillRow const& fill)
{
    // Rows stay where they are while the same formats are offered: one may be under the finger.
    if (formats != _formats || formats.empty()) {
        // An empty list gets here even if nothing changed: before the first call _formats is empty
        // too, and only MakeRows turns on the notice that nothing is offered.
        _formats = std::move(formats);
        MakeRows();
    }
    // Rows that were kept are filled as well, so new data shows without a rebuild.
    for (size_t index = 0; index < _formats.size(); ++index)
        fill(*_instantiated[index], _formats[index]);
}

void GameFormatSections::ScrollToStart() { _scrollRect->SetNormalizedPosition({0, 1}); }

void GameFormatSections::MakeRows()
{
    // The list must be emptied too, as the loop below appends and row n has to belong to format n.
    Stage::PoolingSystem::Release(_instantiated, /*clearList=*/true);
    for (auto const id : _formats) {
        bool const isNoSide = id == Game::GameFormat::NoSide;
        // A section number without a container makes at() throw.
        auto const container = isNoSide ? _noSideGameContainer : _containers.at(size_t(FormatChoice::GetSection(id)));
        auto const model = isNoSide ? _noSideFormatTemplate : _gameFormatTemplate;
        _instantiated.emplace_back(
            Stage::PoolingExtensions::AddChildren(container.Get(), model.Get())->GetComponent<GameFormatListElement>());
    }
    _noSideGameContainer->SetActive(_noSideGameContainer->ChildCount() > 0);
    for (auto const& container : _containers)
        container->Parent()->SetActive(container->ChildCount() > 0);
    _nothingOffered->SetActive(_formats.empty());
}

MemberTable const& GameFormatSections::Members()
{
    static auto const table = MemberTable::Of<GameFormatSections>({
        Field<&GameFormatSections::_scrollRect>(),
        Field<&GameFormatSections::_noSideGameContainer>(),
        Field<&GameFormatSections::_containers>(),
        Field<&GameFormatSections::_gameFormatTemplate>(),
        Field<&GameFormatSections::_noSideFormatTemplate>(),
        Field<&GameFormatSections::_nothingOffered>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GameFormatSections>("GameFormatSections");

}
