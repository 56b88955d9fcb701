#pragma once

#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;
class InputField;

}

namespace Lark::Controls {

// Colours an image when the text of the field on its node is too short, or differs from that of a second field. Nothing
// is marked while the user is typing.
class VerifiedInputField : public Stage::Component {
public:
    static MemberTable const& Members();

    Handle<Stage::InputField> OtherInputField;
    Handle<Stage::Graphic> TargetImage;
    Stage::Color ValidColor = Stage::Color::White();
    Stage::Color InvalidColor{1, 0, 0, 1};
    int MinInputLength = 0; // Characters.

protected:
    void OnUpdate() override;

private:
    bool IsValid(Stage::InputField const& field) const;
};

}
