/*
 * Declares a page that is filled by Show and covered again by Close, with static helpers for
 * removing and closing the current round. The only state kept between calls is the course whose
 * location was last asked for and the load that fetches it.
 */
#pragma once

#include <cstdint>

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::GameSession {
class ShareEventMenu;
}

namespace Lark::Setup {
class RoundDateComponent;
}

namespace Lark::Stage {
class Button;
class CanvasGroup;
class Label;
}

namespace Lark::Tournaments {

class RoundGroupingsButton;
struct RoundGroupings;

// The organiser's page of the current round, in a tournament and in a Red-vs-Blue event alike. See
// resources/UI/Tournaments/RoundPages/Management.xml.
class RoundManagementPage final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Can be called repeatedly while the page is open; the location is fetched again only when the
    // course changes.
    void Show(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, RoundGroupings const& groupings);
    void Close(); // Until the next Show, a skeleton covers the page.
    void Share();

    // Resolves to false when the user declines; the removal itself is left to the caller.
    static Task<bool> ConfirmRemoval();
    static Task<bool> ConfirmToggle(bool close); // Only closing asks.
    // Does not ask first: ConfirmToggle is a separate step.
    static Task<> ToggleRoundClosed(bool close);
    static bool CameFromGameView();

private:
    Task<> SetCourseLocation(int64_t courseId);

    Handle<Stage::Node> _loading;
    Handle<Stage::Label> _roundName;
    Handle<Setup::RoundDateComponent> _roundDate;
    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _holesType;
    Handle<Stage::Label> _courseLocationText;
    Handle<Stage::CanvasGroup> _roundDateCanvas;
    Handle<Stage::CanvasGroup> _courseSettingsCanvas;
    Handle<RoundGroupingsButton> _groupingsButton;
    Handle<Stage::Button> _endRoundButton;
    Handle<Stage::Node> _endRoundHint;
    Handle<Stage::Node> _openRoundButton;
    Handle<GameSession::ShareEventMenu> _shareMenu;

    // Zero means that no location has been asked for since the last Close.
    int64_t _locatedCourseId = 0;
    Stage::LatestLoad _load{this};
};

}
