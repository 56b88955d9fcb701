#pragma once

#include <cstdint>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Social {

// A golfer's latest post on their profile, or the latest three of a business: UI/Social/RecentPosts. Hidden without any.
class RecentPostsWidget final : public Stage::Component, public Controls::IWidget, public Controls::IProfileWidget {
public:
    static MemberTable const& Members();

    void ShowProfile(Controls::ShownProfile const& profile) override;
    void Reset() override;

private:
    void OnEnable() override;
    void OnDisable() override { _changes.Clear(); }
    Task<> Load();
    void OnClick_Posts();

    Handle<Stage::Node> _container;
    int64_t _userId = 0;
    int _postCount = 1;
    Subscriptions _changes;
    Stage::LatestLoad _load{this};
};

}
