#include "Lark/Achievements/Screens/Challenges/Cards/ProfileChallengeCard.h"

#include "Core/Text.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Texts::Outside;

void ProfileChallengeCard::Setup(Challenge const& challenge)
{
    _challengeId = challenge.Id;
    _title->SetText(Outside(challenge.Name));
    _subTitle->SetText(Outside(challenge.Subtitle));
    ShowPicture(*_background, challenge.CoverImageUrl);
    ShowPicture(*_icon, challenge.LogoImageUrl);
}

void ProfileChallengeCard::OnClick_ViewChallenge()
{
    if (!Text::IsBlank(_challengeId))
        OpenChallengeDetails(_challengeId);
}

MemberTable const& ProfileChallengeCard::Members()
{
    static auto const table = MemberTable::Of<ProfileChallengeCard>({
        Field<&ProfileChallengeCard::_background>(),
        Field<&ProfileChallengeCard::_icon>(),
        Field<&ProfileChallengeCard::_title>(),
        Field<&ProfileChallengeCard::_subTitle>(),
        Handler<&ProfileChallengeCard::OnClick_ViewChallenge>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ProfileChallengeCard>("ProfileChallengeCard");

}
