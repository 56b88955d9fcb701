#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeElementSmall.h"

#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengeElementSmall::Setup(Challenge const& challenge)
{
    ShowPicture(*_icon, challenge.LogoImageUrl);
    _progressElement->SetActive(challenge.HasJoined);
    _progressText->GetNode()->SetActive(challenge.HasJoined);
    _newBadge->SetActive(!challenge.HasJoined);
    _joinText->SetActive(!challenge.HasJoined);
    _progressBar->SetFillAmount(challenge.ProgressPercentage / 100);
    _progressText->SetText(challenge.GetProgressText(/*boldScore=*/true, /*boldTarget=*/true));
    GetNode()->SetActive(true);
}

MemberTable const& ChallengeElementSmall::Members()
{
    static auto const table = MemberTable::Of<ChallengeElementSmall>({
        Field<&ChallengeElementSmall::_icon>(),
        Field<&ChallengeElementSmall::_progressBar>(),
        Field<&ChallengeElementSmall::_progressElement>(),
        Field<&ChallengeElementSmall::_newBadge>(),
        Field<&ChallengeElementSmall::_progressText>(),
        Field<&ChallengeElementSmall::_joinText>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeElementSmall>("ChallengeElementSmall");

}
