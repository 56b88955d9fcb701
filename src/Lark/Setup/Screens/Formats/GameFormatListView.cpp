#include <string>

#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Play/Screens/GameView.h"
#include "Lark/Setup/Model/GameFormat.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Screens/Formats/GameFormatSections.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using Shell::Router;
using Texts::ScriptLocalization::Get;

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
            Field<&GameFormatListView::_title>(),
            Field<&GameFormatListView::_subTitle>(),
            Field<&GameFormatListView::_sections>(),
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
            _sections->ScrollToStart();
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
        _sections->Show(FormatChoice::GetOffered(game, round, _isPrimary), [&](GameFormatListElement& row, int64_t id) {
            row.PopulateWithGameFormat(game, round, id, _isPrimary, id == selectedId, GetChallengeBadge(id));
        });
    }

    void OnClick_Previous() { Router::PreviousOrDefault(); }

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    Handle<GameFormatSections> _sections;
    bool _isPrimary = true;
};

static auto const Registered = Stage::ComponentType::Add<GameFormatListView>("GameFormatListView");

}
