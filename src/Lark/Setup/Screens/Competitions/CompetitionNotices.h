#pragma once

#include <functional>
#include <string>

#include "Core/ViewInterfaces.h"
#include "Lark/Setup/Model/CompetitionInfo.h"
#include "Stage/Component.h"

namespace Lark::Media {
class MediaCacheImage;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Setup {

// Follows a competition's round, and links to its leaderboard.
class WeeklyCompetitionEndOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    enum class Played { AllHoles, SomeHoles }; // Only whole rounds are ranked.

    static MemberTable const& Members();
    static void Open(CompetitionInfo const& competition, Played played, std::function<void()> onClose);

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Close(); }

private:
    void OnClick_Confirm();
    void OnClick_Close();

    Handle<Stage::Label> _competitionNameText;
    Handle<Stage::Label> _message;
    Handle<Media::MediaCacheImage> _coverImage;
    Handle<Media::MediaCacheImage> _logoImage;
    Handle<Stage::Label> _confirmButtonText;
    Handle<Stage::Node> _closeButton;
    std::string _leaderboardUrl;
    std::function<void()> _onClose;
};

}
