/*
 * Shows one card for each newly completed challenge, in a view opened through the app canvas. Open
 * loads the view and hands it the list, SetChallenges rebuilds the cards, and each card gets a
 * callback to Close, so opening the details from a card also releases the view.
 */
#include "Lark/Achievements/Screens/Challenges/List/ChallengeCompletedView.h"

#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengeHighlightElement.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengeCompletedView::Open(ChallengeList const& challenges)
{
    if (challenges.empty())
        return;
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<ChallengeCompletedView>("UI/Views/ChallengeCompleted", /*ignoreStatusBarAndSafeArea=*/true)
        ->SetChallenges(challenges);
}

void ChallengeCompletedView::SetChallenges(ChallengeList const& challenges)
{
    // The view is released to a pool and can come back with its old cards, so they go first.
    PoolingSystem::ReleaseChildren(content.Get());
    for (auto const& challenge : challenges)
        AddCopy(content, challengeElement)->SetData(*challenge, [this] { Close(); });
}

void ChallengeCompletedView::Close() { PoolingSystem::Release(this); }

MemberTable const& ChallengeCompletedView::Members()
{
    static auto const table = MemberTable::Of<ChallengeCompletedView>({
        Field<&ChallengeCompletedView::challengeElement>(),
        Field<&ChallengeCompletedView::content>(),
        Handler<&ChallengeCompletedView::Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeCompletedView>("ChallengeCompletedView");

}
