#include <string>

#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/Setup/Screens/Formats/GameFormatListPage.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using Shell::Router;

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
class GameFormatListView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameFormatListView, GameView>({
            Field<&GameFormatListView::_page>(),
            Handler<&GameFormatListView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override
    {
        _page->Open(context.GetParamOrDefault("modeslot") == "primary", /*keepsPosition=*/isPrevious);
        OnCurrentGameChanged(game, round, group);
    }

    void OnCurrentGameChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        if (!game || !round)
            Router::Default();
        else if (_page->SelectedFormat(*round) == Game::GameFormat::Undefined)
            Router::PreviousOrDefault();
        else
            _page->Show(game, round, Game::EventType::None, GetChallengeBadge);
    }

    void OnClick_Previous() { Router::PreviousOrDefault(); }

    Handle<GameFormatListPage> _page;
};

static auto const Registered = Stage::ComponentType::Add<GameFormatListView>("GameFormatListView");

}
