#pragma once

#include <string>
#include <string_view>

#include "Stage/Component.h"
#include "Stage/Text/InputField.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

// A row of a form for a challenge's terms: UI/Challenges/OptInRow. It has any of a text, a picture and an input.
class ChallengeOptInElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetupText(std::string_view localizationKey);
    void SetupImage(std::string const& textureUrl); // A pixel is a unit.
    Stage::InputField* SetupInputField(bool isNumeric, std::string_view placeholderLocalizationKey);
    std::string GetInputText() const;

private:
    void OnDisable() override;
    void FitImage();

    Handle<Stage::Label> _textField;
    Handle<Stage::InputField> _inputField;
    Handle<Stage::Label> _placeholder;
    Handle<Media::MediaCacheImage> _image;
};

}
