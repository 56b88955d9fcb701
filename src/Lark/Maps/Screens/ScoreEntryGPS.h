#pragma once

#include <optional>

#include "Lark/Maps/Services/LocationListener.h"
#include "Stage/Component.h"

namespace Lark::Game {

class EventRound;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Maps {

// The distance in score entry: from the golfer to the green while the position is known, else the length of the hole.
// With it goes the way to the map, or the reason why there is none.
class ScoreEntryGPS final : public Stage::Component {
public:
    static MemberTable const& Members();

    void UpdateGPSIndicators(Game::EventRound const& round); // For the current hole. It follows the golfer until Close.
    void Close();

    Stage::Node* MapButton() const; // Null while the hole has no map.
    void OnClick_OpenGPSView();

private:
    void ShowDistance();
    void OnClick_OpenSupport();

    Handle<Stage::Node> _viewMapButton;
    Handle<Stage::Node> _locSettingsOff;
    Handle<Stage::Node> _noGpsAvailable;
    Handle<Stage::Label> _caption;
    Handle<Stage::Label> _distance;
    Handle<Stage::Label> _shortDistance; // On one line, for when there is little room. Else the hole.
    float _unitTextFontSize = 38;

    bool _isAllowed = false; // By the round, while the page is open.
    std::optional<LocationListener> _locations;
};

}
