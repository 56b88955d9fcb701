#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <functional>
#include <vector>

namespace Lark::Play {

// For a profile: the golfer's latest three rounds, and the way to all of them. The template is UI/Play/Rounds/Recent.
class RecentGamesWidget final : public Stage::Component, public Controls::IWidget, public Controls::IProfileWidget {
public:
    static MemberTable const& Members();

    // It hides unless the viewer may see the profile and there are rounds. The callback comes whenever it shows rounds.
    Task<> Setup(Api::UserObjectPtr profile, bool isPublic, std::function<void()> updateAction);
    void ShowProfile(Controls::ShownProfile const& profile) override;
    void Reset() override;

private:
    bool ShowRounds(std::vector<Results::LegacyRoundPtr> const& rounds); // False if none of them has started.
    void OnClick_PlayedRounds();

    Handle<Stage::Node> _recentGames;
    Handle<Stage::Node> _playedGameElement;
    Handle<Stage::Node> _skeleton;
    int64_t _userId = 0;
    std::function<void()> _updateAction;
    Stage::LatestLoad _load{this};
};

}
