/*
 * Shows a challenge's terms with a join button and closes once the join has succeeded. Open turns
 * away challenges without terms, obtains the view from the canvas and passes the rest to Setup,
 * which connects the join button. Closing releases the view to a pool, so a join that finishes
 * late may find it closed or showing another challenge.
 */
#include "Lark/Achievements/Screens/Challenges/Joining/ChallengeOptIn.h"

#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Achievements/Screens/Challenges/Joining/ChallengeJoinButton.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengeOptIn::Open(ChallengePtr const& challenge, std::function<void()> callback)
{
    if (!challenge || !challenge->OptIn)
        return;
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<ChallengeOptIn>("UI/Elements/ChallengeOptIn", /*ignoreStatusBarAndSafeArea=*/true)
        ->Setup(challenge, std::move(callback));
}

void ChallengeOptIn::Setup(ChallengePtr const& challenge, std::function<void()> callback)
{
    _challenge = challenge;
    // The lambda keeps its own copy of the challenge, to compare with the one the view shows by
    // the time the request ends.
    _challengeJoinButton->Init(challenge, [this, challenge, callback = std::move(callback)] {
        if (callback)
            callback();
        // The caller's callback has run by now in either case. The view closes only if it is still
        // active and still shows the joined challenge; otherwise a late answer would close terms
        // that were opened afterwards.
        if (_challenge == challenge && GetNode()->IsSelfActive())
            OnClick_Close();
    });
    _text->SetText(challenge->OptIn->Text);
    // Without a logo the whole node is switched off, so a picture from an earlier use does not
    // show.
    _image->GetNode()->SetActive(!challenge->OptIn->LogoImageUrl.empty());
    ShowPicture(*_image, challenge->OptIn->LogoImageUrl);
}

void ChallengeOptIn::OnClick_Close() { PoolingSystem::Release(this); }

MemberTable const& ChallengeOptIn::Members()
{
    static auto const table = MemberTable::Of<ChallengeOptIn>({
        Field<&ChallengeOptIn::_image>(),
        Field<&ChallengeOptIn::_text>(),
        Field<&ChallengeOptIn::_challengeJoinButton>(),
        Handler<&ChallengeOptIn::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeOptIn>("ChallengeOptIn");

}
