/*
 * Fills the card of one completed challenge and opens its details on a tap. SetData copies the id
 * and keeps the callback, so a later tap needs nothing from the Challenge object itself.
 */
#include "Lark/Achievements/Screens/Challenges/List/ChallengeHighlightElement.h"

#include "Core/Format.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Texts::Outside;

void ChallengeHighlightElement::SetData(Challenge const& challenge, std::function<void()> onOpened)
{
    _challengeId = challenge.Id;
    _onOpened = std::move(onOpened);
    _subtitle->SetText(Outside(challenge.Subtitle));
    _info->SetText(Outside(challenge.Name));
    // A score of 0 leaves the line blank; a score of 12 gives "12" followed by the unit's
    // description.
    _subinfo->SetText(
        challenge.Score == 0 ? "" : Format::Text("{0} {1}", challenge.Score, Outside(challenge.Unit.Description)));
    // The highlight picture stands in when there is no logo. With neither, the logo's node is
    // switched off.
    auto const& logo = challenge.LogoImageUrl.empty() ? challenge.HighlightImageUrl : challenge.LogoImageUrl;
    _logoImage->GetNode()->SetActive(!logo.empty());
    ShowPicture(*_logoImage, logo);
    ShowPicture(*_backgroundImage, challenge.CoverImageUrl);
}

void ChallengeHighlightElement::OnClick_OpenChallenge()
{
    OpenChallengeDetails(_challengeId);
    // Comes last because the callback may release the view that holds this card.
    if (_onOpened)
        _onOpened();
}

MemberTable const& ChallengeHighlightElement::Members()
{
    static auto const table = MemberTable::Of<ChallengeHighlightElement>({
        Field<&ChallengeHighlightElement::_subtitle>(),
        Field<&ChallengeHighlightElement::_info>(),
        Field<&ChallengeHighlightElement::_subinfo>(),
        Field<&ChallengeHighlightElement::_logoImage>(),
        Field<&ChallengeHighlightElement::_backgroundImage>(),
        Handler<&ChallengeHighlightElement::OnClick_OpenChallenge>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeHighlightElement>("ChallengeHighlightElement");

}
