#include "Lark/Achievements/Screens/Challenges/Details/ChallengeDetailsHeader.h"

#include <algorithm>

#include "Core/Format.h"
#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeProgressComponent.h"
#include "Lark/Achievements/Screens/Challenges/Joining/JoinChallenge.h"
#include "Lark/Controls/Tabs/TabComponents.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Results/Screens/Cards/EcleticScoreCard.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/FriendAvatarList.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::PopupManager;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

void ChallengeDetailsHeader::Setup(ChallengePtr challenge, Standing const& standing, Callbacks callbacks)
{
    constexpr float LeastTopInset = 72;
    _challenge = std::move(challenge);
    _callbacks = std::move(callbacks);
    ShowPicture(*_icon, _challenge->LogoImageUrl);
    ShowPicture(*_cover, _challenge->CoverImageUrl);
    _coverRoom->SetGiven(
        /*axis=*/1, _coverHeight + std::max(LeastTopInset, Shell::DisplayManager::GetSafeAreaOffset().Top));
    int const days = DaysLeft(*_challenge);
    daysLeft->SetText(
        Format::Text("{0} {1}", days, Get(days == 1 ? "Challenges_DayRemaining" : "Challenges_DaysRemaining")));
    challengeTitle->SetText(Outside(_challenge->Name));
    challengeDescription->SetText(Outside(_challenge->Subtitle));
    challengeInfo->SetText(Outside(_challenge->ShortDescription));

    auto const& prize = _challenge->Details.PrizeInfo;
    prizeElement->SetActive(prize.has_value());
    prizeText->SetText(prize ? Outside(prize->Text) : "");
    auto const& unit = _challenge->Unit;
    leaderboardUnit->SetText(
        Outside(unit.LeaderboardHeaderScore.empty() ? unit.Description : unit.LeaderboardHeaderScore));
    joinButton->SetActive(CanJoin(*_challenge) && !_challenge->HasEnded());

    bool const isEclectic = unit.StatValue == "eclectic_course" || unit.StatValue == "eclectic";
    _scorecard->GetNode()->SetActive(isEclectic);
    if (isEclectic)
        _scorecard->SetData(*_challenge);
    SetupMedia();
    SetupFriends(standing.FriendEntries);
    ShowProgress(standing.RankingPosition);
    _tabs->SetActiveTab(standing.FilterEveryone ? 0 : 1);
}

void ChallengeDetailsHeader::SetupMedia()
{
    mediaAndInfo->SetActive(_challenge->HasMedia());
    mediaText->SetText(_challenge->MediaDescription.empty() ? "" : Outside(Get(_challenge->MediaDescription)));
    preview->GetNode()->SetActive(!_challenge->VideoThumbnailUrl.empty());
    ShowPicture(*preview, _challenge->VideoThumbnailUrl);
    playButton->SetActive(!_challenge->VideoUrl.empty());
}

void ChallengeDetailsHeader::SetupFriends(Entries friends)
{
    std::erase_if(
        friends, [](auto const& entry) { return !entry.User || entry.User->UserId == Shell::SignedInUserId(); });
    int const count = int(friends.size());
    friendSection->SetActive(count > 0);
    if (count == 0)
        return;
    _friendAvatars->PopulateWithEntries(friends);
    float const crowding = std::min(1.f, float(count) / float(friendMaxCount));
    friendImageGroup->SetSpacing(friendMaxSpacing + crowding * (friendMinSpacing - friendMaxSpacing));
    friendsJoinedCount->SetText(Format::Text("{0} {1}", count, Get("ChallengeDetailsHeader_01")));
}

void ChallengeDetailsHeader::ShowProgress(std::string const& rankingPosition)
{
    progressObject->SetActive(_challenge->HasJoined);
    challengeProgressCount->SetText(_challenge->GetProgressText(/*boldScore=*/true, /*boldTarget=*/false));
    challengeProgressUnit->SetText(Outside(_challenge->Unit.Description));
    challengeRanking->SetText(Format::Text(
        "<b>{0}</b>/{1}", rankingPosition.empty() ? "-" : Outside(rankingPosition), _challenge->ParticipantCount));
    progress->Show(*_challenge);
}

Task<> ChallengeDetailsHeader::JoinClicked() { return JoinChallenge(_challenge, _callbacks.OnJoined); }

// The player also takes paths, and this one comes from the server.
void ChallengeDetailsHeader::PlayVideo()
{
    auto const& url = _challenge->VideoUrl;
    if (url.starts_with("https://") || url.starts_with("http://"))
        Media::MediaViewBridge::OpenVideoPlayer(url);
    else
        PopupManager::Error(Error::MediaUrlInvalid());
}

MemberTable const& ChallengeDetailsHeader::Members()
{
    static auto const table = MemberTable::Of<ChallengeDetailsHeader>({
        Field<&ChallengeDetailsHeader::_icon>(),
        Field<&ChallengeDetailsHeader::_cover>(),
        Field<&ChallengeDetailsHeader::_coverRoom>(),
        Field<&ChallengeDetailsHeader::_coverHeight>(),
        Field<&ChallengeDetailsHeader::challengeTitle>(),
        Field<&ChallengeDetailsHeader::challengeDescription>(),
        Field<&ChallengeDetailsHeader::challengeInfo>(),
        Field<&ChallengeDetailsHeader::joinButton>(),
        Field<&ChallengeDetailsHeader::daysLeft>(),
        Field<&ChallengeDetailsHeader::prizeText>(),
        Field<&ChallengeDetailsHeader::prizeElement>(),
        Field<&ChallengeDetailsHeader::progressObject>(),
        Field<&ChallengeDetailsHeader::challengeProgressCount>(),
        Field<&ChallengeDetailsHeader::challengeProgressUnit>(),
        Field<&ChallengeDetailsHeader::challengeRanking>(),
        Field<&ChallengeDetailsHeader::progress>(),
        Field<&ChallengeDetailsHeader::friendSection>(),
        Field<&ChallengeDetailsHeader::friendsJoinedCount>(),
        Field<&ChallengeDetailsHeader::friendMaxCount>(),
        Field<&ChallengeDetailsHeader::friendMinSpacing>(),
        Field<&ChallengeDetailsHeader::friendMaxSpacing>(),
        Field<&ChallengeDetailsHeader::_friendAvatars>(),
        Field<&ChallengeDetailsHeader::friendImageGroup>(),
        Field<&ChallengeDetailsHeader::mediaAndInfo>(),
        Field<&ChallengeDetailsHeader::preview>(),
        Field<&ChallengeDetailsHeader::playButton>(),
        Field<&ChallengeDetailsHeader::mediaText>(),
        Field<&ChallengeDetailsHeader::_scorecard>(),
        Field<&ChallengeDetailsHeader::_tabs>(),
        Field<&ChallengeDetailsHeader::leaderboardUnit>(),
        Handler<&ChallengeDetailsHeader::OnClick_ChangeTab>(),
        Handler<&ChallengeDetailsHeader::OnClick_OpenChallengeInfo>(),
        Handler<&ChallengeDetailsHeader::MoreInfoClicked>(),
        Handler<&ChallengeDetailsHeader::JoinClicked>(),
        Handler<&ChallengeDetailsHeader::PlayVideo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeDetailsHeader>("ChallengeDetailsHeader");

}
