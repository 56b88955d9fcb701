#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Results/Model/GameStats.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

// How many courses a golfer has played, and the flags of their countries: UI/Results/History/PlayedCountries.
class PlayedCountriesWidget final : public Stage::Component,
                                    public Controls::IWidget,
                                    public Controls::IHomeWidget,
                                    public Controls::IProfileWidget {
public:
    static MemberTable const& Members();

    void ShowProfile(Controls::ShownProfile const& profile) override; // Hides it for a private or a business profile.
    void Load(int64_t userId, bool forceRefresh) override;
    void Reset() override;

private:
    Task<> Fill();
    void ShowCountries(std::vector<std::string> const& codes);
    void OnClick_PlayedCoursesAndCountries();

    Handle<Stage::Label> _playedCoursesCountObject;
    Handle<Stage::Label> _playedCountriesCountObject;
    Handle<Stage::Node> _noDataObject;
    Handle<Stage::Node> _flagsContainer;
    Handle<Stage::Node> _flagElement;
    int _flagsShown = 4;
    bool _alwaysOpensList = false; // Else the golfer's own leads to the front page of the courses.
    int64_t _userId = 0;
    GameStats _userStats;
    Stage::LatestLoad _load{this, Stage::LatestLoad::Until::Released};
};

}
