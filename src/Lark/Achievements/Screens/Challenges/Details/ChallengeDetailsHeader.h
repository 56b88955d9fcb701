#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/GameSession/Model/Leaderboard.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class ActiveTabComponent;

}

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Results {

class EcleticScoreCard;

}

namespace Lark::Social {

class FriendAvatarList;

}

namespace Lark::Stage {

class HorizontalLayoutGroup;
class Label;
class LayoutElement;

}

namespace Lark::Achievements {

class ChallengeProgressComponent;

// All of a challenge's page that stands above its leaderboard: UI/Challenges/DetailsHeader.
class ChallengeDetailsHeader final : public Stage::Component {
public:
    static MemberTable const& Members();

    using Entries = std::vector<GameSession::Leaderboard::Entry>;

    struct Standing {
        std::string RankingPosition;
        Entries FriendEntries;
        bool FilterEveryone = true;
    };

    struct Callbacks {
        ChallengeCallback OnJoined;
        ChallengeCallback OnLeft;
        std::function<void(bool)> OnTabChanged; // True for everyone.
    };

    void Setup(ChallengePtr challenge, Standing const& standing, Callbacks callbacks);

private:
    void SetupMedia();
    void SetupFriends(Entries friends);
    void ShowProgress(std::string const& rankingPosition);
    void OnClick_ChangeTab(int tab) { _callbacks.OnTabChanged(tab == 0); }
    void OnClick_OpenChallengeInfo() { OpenChallengeInfo(_challenge->Id, "challengecallback", _callbacks.OnLeft); }
    void MoreInfoClicked() { OnClick_OpenChallengeInfo(); }
    Task<> JoinClicked();
    void PlayVideo();

    Handle<Media::MediaCacheImage> _icon;
    Handle<Media::MediaCacheImage> _cover;
    Handle<Stage::LayoutElement> _coverRoom;
    float _coverHeight = 358; // Below the status bar.
    Handle<Stage::Label> challengeTitle;
    Handle<Stage::Label> challengeDescription;
    Handle<Stage::Label> challengeInfo;
    Handle<Stage::Node> joinButton;
    Handle<Stage::Label> daysLeft;
    Handle<Stage::Label> prizeText;
    Handle<Stage::Node> prizeElement;
    Handle<Stage::Node> progressObject;
    Handle<Stage::Label> challengeProgressCount;
    Handle<Stage::Label> challengeProgressUnit;
    Handle<Stage::Label> challengeRanking;
    Handle<ChallengeProgressComponent> progress;
    Handle<Stage::Node> friendSection;
    Handle<Stage::Label> friendsJoinedCount;
    int friendMaxCount = 5;
    float friendMinSpacing = -16;
    float friendMaxSpacing = 8;
    Handle<Social::FriendAvatarList> _friendAvatars;
    Handle<Stage::HorizontalLayoutGroup> friendImageGroup;
    Handle<Stage::Node> mediaAndInfo;
    Handle<Media::MediaCacheImage> preview;
    Handle<Stage::Node> playButton;
    Handle<Stage::Label> mediaText;
    Handle<Results::EcleticScoreCard> _scorecard;
    Handle<Controls::ActiveTabComponent> _tabs;
    Handle<Stage::Label> leaderboardUnit;

    ChallengePtr _challenge;
    Callbacks _callbacks;
};

}
