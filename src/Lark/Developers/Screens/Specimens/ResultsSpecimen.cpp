// Fills resources/UI/Developers/SpecimenResults.xml.

#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Results/Screens/Share/ShareScorecardMatchPlay.h"
#include "Lark/Results/Screens/Summary/PostGameEditOverlay.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

namespace {

namespace GameManager = GameSession::GameManager;

class ResultsSpecimen : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ResultsSpecimen>(
            {Field<&ResultsSpecimen::_match>(), Handler<&ResultsSpecimen::OnClick_Edit>()});
        return table;
    }

private:
    void OnStart() override
    {
        // Needs a round in progress for its data. Without a round the leaderboard is not asked
        // for, and isMatch becomes false.
        auto const round = GameManager::CurrentRound();
        auto const leaderboard = round ? Game::GameEngineBridge::GetLeaderboard(/*primary=*/true) : nullptr;
        bool const isMatch = leaderboard && leaderboard->IsMatchplay();
        // The card is hidden unless the leaderboard is of match play, so it does not show an empty
        // scorecard. When it is, only the first match-up is displayed, however many there are.
        _match->GetNode()->SetActive(isMatch);
        if (isMatch)
            _match->SetData({GameManager::Current(), round}, *leaderboard->MatchUps.front());
    }

    // Looks up the game and round at the tap rather than keeping those of OnStart, so it follows a
    // change made in between.
    void OnClick_Edit() { Results::PostGameEditOverlay::Open(GameManager::Current(), GameManager::CurrentRound()); }

    Handle<Results::ShareScorecardMatchPlay> _match;
};

auto const Registered = Stage::ComponentType::Add<ResultsSpecimen>("ResultsSpecimen");

}

}
