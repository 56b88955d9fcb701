#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeElement.h"

#include "Core/NumericExtensions.h"
#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeProgressComponent.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Achievements/Screens/Challenges/Joining/JoinChallenge.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

void ChallengeElement::Setup(ChallengePtr challenge, ChallengeCardOptions options)
{
    _challenge = std::move(challenge);
    _options = std::move(options);
    ShowPicture(*_logo, _challenge->LogoImageUrl);
    ShowPicture(*_cover, _challenge->GetCoverUrl());
    if (_options.CustomWidth > 0)
        _elementRect->SetGiven(/*axis=*/0, _options.CustomWidth);
    ShowDaysLeft(*_challenge, *daysLeft, *_daysCaption);
    _prizeIcon->SetActive(_challenge->Details.PrizeInfo.has_value());
    challengeTitle->SetText(Outside(_challenge->Name));
    challengeSubTitle->SetText(Outside(_challenge->Subtitle));
    RefreshJoinStatus();
}

void ChallengeElement::RefreshJoinStatus()
{
    bool const isOffered = !_challenge->HasEnded() && _challenge->HasSeen && !_challenge->HasJoined;
    _newChallengeBadge->SetActive(isOffered && _challenge->IsConsideredNew());
    _joinChallengeBadge->SetActive(isOffered);
    participants->SetText(
        Get("ChallengesParticipantsCount", "{0}", NumericExtensions::FormatNumber(_challenge->ParticipantCount)));
    joinButton->SetActive(CanJoin(*_challenge));
    _progress->Show(*_challenge);
    challengeSubTitle->GetNode()->SetActive(!hideSubtitleOnProgress || !_progress->GetNode()->IsSelfActive());
}

void ChallengeElement::ViewChallenge()
{
    if (_options.OnOpenDetails)
        _options.OnOpenDetails(_challenge->Id);
    OpenChallengeDetails(_challenge->Id);
}

Task<> ChallengeElement::Join()
{
    return JoinChallenge(_challenge, [self = Handle<ChallengeElement>(this)](ChallengePtr const& joined) {
        if (self)
            self->OnJoined(joined);
    });
}

// The card may show another challenge by now, or a newer copy of this one.
void ChallengeElement::OnJoined(ChallengePtr const& challenge)
{
    if (challenge->Id != _challenge->Id)
        return;
    _challenge = challenge;
    RefreshJoinStatus();
    if (auto const callback = _options.OnJoined; callback && GetNode()->IsActiveInHierarchy())
        callback();
}

MemberTable const& ChallengeElement::Members()
{
    static auto const table = MemberTable::Of<ChallengeElement>({
        Field<&ChallengeElement::_elementRect>(),
        Field<&ChallengeElement::_progress>(),
        Field<&ChallengeElement::daysLeft>(),
        Field<&ChallengeElement::_daysCaption>(),
        Field<&ChallengeElement::participants>(),
        Field<&ChallengeElement::challengeTitle>(),
        Field<&ChallengeElement::challengeSubTitle>(),
        Field<&ChallengeElement::joinButton>(),
        Field<&ChallengeElement::_logo>(),
        Field<&ChallengeElement::_cover>(),
        Field<&ChallengeElement::_newChallengeBadge>(),
        Field<&ChallengeElement::_joinChallengeBadge>(),
        Field<&ChallengeElement::_prizeIcon>(),
        Field<&ChallengeElement::hideSubtitleOnProgress>(),
        Handler<&ChallengeElement::ViewChallenge>(),
        Handler<&ChallengeElement::Join>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeElement>("ChallengeElement");

}
