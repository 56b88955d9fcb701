#pragma once

#include <functional>
#include <string_view>

#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Overlays/SlideOverlay.h"
#include "Lark/Game/Model/Contest.h"
#include "Lark/Game/Model/Player.h"

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Setup {

// Who leads a contest: UI/Setup/Contests/Leader. Hidden without a player.
class ContestLeaderComponent final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(Game::PlayerPtr const& player, std::string_view leadingResult);

private:
    Handle<Media::UserAvatar> _leaderAvatar;
    Handle<Stage::Label> _leaderName;
    Handle<Stage::Label> _leadingResult;
};

// Asks, after the last score of a hole, whether to enter the results of its contest.
class ContestCallToActionOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();
    void Setup(Game::PlayerPtr const& leader, Game::ContestType type, std::function<void(bool)> callback,
        std::string_view leadingResult);

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_EnterContestResults(/*shouldEnterResults=*/false); }

private:
    void OnClick_EnterContestResults(bool shouldEnterResults);

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _icon;
    Handle<ContestLeaderComponent> _leaderComponent;
    std::function<void(bool)> _callback;
};

// Tells that the next hole has a contest.
class ContestHeadsUpOverlay final : public Controls::SlideOverlay {
public:
    static MemberTable const& Members();
    static void Open(Game::ContestType type, std::function<void()> callback = {});

private:
    void OnClick_Close();

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _icon;
    std::function<void()> _callback;
};

}
