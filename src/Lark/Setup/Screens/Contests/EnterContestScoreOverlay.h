#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Setup/Model/ContestDraft.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Setup {

class ContestLeaderComponent;
class DistancePicker;
class EnterContestScorePlayerElem;

// Takes a group's results in the contest of a hole, and saves them when it is closed.
class EnterContestScoreOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Nothing opens while the round is closed for scoring. The callback follows the saving.
    static void Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        int hole, std::function<void()> onClose = {});

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Close(); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Setup(Game::GameEventPtr const& game, Game::EventRound const& round, Game::RoundGroup const& group, int hole);
    void UpdateViewContent();
    void OnPlayerTapped(Game::Player const& player);
    void OnClick_Close();

    Handle<Stage::Label> _title;
    Handle<ContestLeaderComponent> _leaderComponent;
    Handle<Stage::Node> _noResultsElement;
    Handle<Stage::Node> _rows;
    Handle<Stage::Node> _rowTemplate;
    Handle<Stage::Label> _closeButtonText;
    std::vector<Handle<EnterContestScorePlayerElem>> _playerElements;
    Game::GameEventPtr _game;
    Game::Contest _contest;
    std::optional<ContestDraft> _draft;
    std::function<void()> _onClose;
    Subscription _synced;
};

}
