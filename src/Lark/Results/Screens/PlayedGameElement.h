#pragma once

#include "Core/Task.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;
class Image;
class Label;

}

namespace Lark::Results {

// One round of a golfer's history, which a tap opens: UI/Results/RoundCard.
class PlayedGameElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    static std::string GetInfo(LegacyRoundObject const& round); // Where and with whom: "Almdala - with Ekberg".

    void SetData(LegacyRoundPtr round, int64_t userId); // The user whose history it is.
    Task<> OnClick_OpenGame();

private:
    void ShowResult();

    Handle<Stage::Image> _picture;
    Handle<Stage::Label> _gameNameLabel;
    Handle<Stage::Label> _roundNumberLabel;
    Handle<Stage::Label> _infoLabel;
    Handle<Stage::Label> _roundDate;
    Handle<Stage::Label> _resultLabel;
    Handle<Stage::Label> _toParLabel;
    Handle<Stage::Graphic> _scoreBackgroundImage;
    Handle<Stage::Node> _arrowObject;
    Handle<Stage::Node> _privateBadge;
    Handle<Stage::Node> _HCPBadge;
    Handle<Stage::Node> _simulatorBadge;
    LegacyRoundPtr _round;
    int64_t _userId = 0;
};

}
