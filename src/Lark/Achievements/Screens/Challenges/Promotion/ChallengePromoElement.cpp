/*
 * Fills one promotion page from a challenge and passes logo flips on to its ChallengeImage. Setup
 * has to run before FlipLogo, because it stores the action that the flip calls once the back is
 * showing.
 */
#include "Lark/Achievements/Screens/Challenges/Promotion/ChallengePromoElement.h"

#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Achievements/Screens/Challenges/Promotion/ChallengeImage.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Texts::Outside;

void ChallengePromoElement::Setup(Challenge const& challenge, std::function<void()> changePageAction)
{
    _changePageAction = std::move(changePageAction);
    _challengeImage->Init(challenge);
    _nameText->SetText(Outside(challenge.Name));
    _descriptionText->SetText(Outside(challenge.Subtitle));
    // One call fills both labels, the time left and its caption.
    ShowDaysLeft(challenge, *_timeLeft, *_daysCaption);
    _participants->SetText(std::to_string(challenge.ParticipantCount));
}

// Passes a copy of the action, so the page keeps its own for another flip.
void ChallengePromoElement::FlipLogo(bool backside) { _challengeImage->FlipLogo(backside, _changePageAction); }

MemberTable const& ChallengePromoElement::Members()
{
    static auto const table = MemberTable::Of<ChallengePromoElement>({
        Field<&ChallengePromoElement::_nameText>(),
        Field<&ChallengePromoElement::_descriptionText>(),
        Field<&ChallengePromoElement::_timeLeft>(),
        Field<&ChallengePromoElement::_daysCaption>(),
        Field<&ChallengePromoElement::_participants>(),
        Field<&ChallengePromoElement::_challengeImage>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengePromoElement>("ChallengePromoElement");

}
