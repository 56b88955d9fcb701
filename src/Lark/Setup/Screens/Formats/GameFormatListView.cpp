#include <string>
#include <vector>

#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Play/Screens/GameView.h"
#include "Lark/Setup/Model/GameFormat.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using Shell::Router;
using Texts::ScriptLocalization::Get;
namespace PoolingSystem = Stage::PoolingSystem;

namespace {

// Of the first running challenge that the user has joined and that asks for the format.
std::string GetChallengeBadge(int64_t formatId)
{
    using namespace Achievements::ChallengeExtensions;
    for (auto const& challenge : Joined(Active(All(Services::Need<Achievements::ChallengesAPI>().Challenges())))) {
        for (auto const& format : challenge->Details.GameFormats) {
            if (format.Id == formatId)
                return format.BadgeImageURL;
        }
    }
    return {};
}

}

// The formats that can be the round's primary game or its side game, for singles, pairs and teams.
class GameFormatListView final : public Play::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameFormatListView, GameView>({
            Field<&GameFormatListView::_scrollRect>(),
            Field<&GameFormatListView::_title>(),
            Field<&GameFormatListView::_subTitle>(),
            Field<&GameFormatListView::_noSideGameContainer>(),
            Field<&GameFormatListView::_containers>(),
            Field<&GameFormatListView::_gameFormatTemplate>(),
            Field<&GameFormatListView::_noSideFormatTemplate>(),
            Handler<&GameFormatListView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override
    {
        _isPrimary = context.GetParamOrDefault("modeslot") == "primary";
        _title->SetTerm(_isPrimary ? "PrimaryGame" : "SideGame");
        _subTitle->SetText(Get("GameFormatListView_SubTitle", "Select your {0} game format",
            Get(_isPrimary ? "GameFormatListView_Primary" : "GameFormatListView_Side")));
        if (!isPrevious)
            _scrollRect->SetNormalizedPosition({0, 1});
        OnCurrentGameChanged(game, round, group);
    }

    void OnCurrentGameChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        if (!game || !round) {
            Router::Default();
            return;
        }
        auto const selectedId = _isPrimary ? round->PrimaryGame() : round->SecondaryGame();
        if (selectedId == GameFormat::Undefined) {
            Router::PreviousOrDefault();
            return;
        }
        // Rows stay where they are while the same formats are offered: one may be under the finger.
        if (auto offered = FormatChoice::GetOffered(game, round, _isPrimary); offered != _formats) {
            _formats = std::move(offered);
            MakeRows();
        }
        for (size_t index = 0; index < _formats.size(); ++index) {
            auto const id = _formats[index];
            _instantiated[index]->PopulateWithGameFormat(
                game, round, id, _isPrimary, id == selectedId, GetChallengeBadge(id));
        }
    }

    void MakeRows()
    {
        PoolingSystem::Release(_instantiated, /*clearList=*/true);
        for (auto const id : _formats) {
            bool const isNoSide = id == GameFormat::NoSide;
            // A match of two has the places of a pair, but is no team game.
            auto const mode =
                GameFormatSettings::IsTeamGame({id}) ? GameFormatSettings::GetPlayersMode(id) : PlayersMode::Individual;
            auto const container = isNoSide ? _noSideGameContainer : _containers.at(size_t(mode));
            auto const model = isNoSide ? _noSideFormatTemplate : _gameFormatTemplate;
            _instantiated.emplace_back(Stage::PoolingExtensions::AddChildren(container.Get(), model.Get())
                    ->GetComponent<GameFormatListElement>());
        }
        _noSideGameContainer->SetActive(_noSideGameContainer->ChildCount() > 0);
        for (auto const& container : _containers)
            container->Parent()->SetActive(container->ChildCount() > 0);
    }

    void OnClick_Previous() { Router::PreviousOrDefault(); }

    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    Handle<Stage::Node> _noSideGameContainer;
    std::vector<Handle<Stage::Node>> _containers; // By PlayersMode, each inside its section.
    Handle<Stage::Node> _gameFormatTemplate;
    Handle<Stage::Node> _noSideFormatTemplate;
    std::vector<int64_t> _formats;
    std::vector<Handle<GameFormatListElement>> _instantiated;
    bool _isPrimary = true;
};

static auto const Registered = Stage::ComponentType::Add<GameFormatListView>("GameFormatListView");

}
