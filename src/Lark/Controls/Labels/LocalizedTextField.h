#pragma once

#include <string>
#include <vector>

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Controls {

// Puts mark-up around the marked parts of a translated text, in their order. With the text "I accept the [_terms_]" and
// the block <link="url:terms">*</link> the word becomes a link. See TextLinkHandler.
class LocalizedTextField : public Stage::Component {
public:
    static MemberTable const& Members();

    void Localize();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _languageChange.End(); }

private:
    std::vector<std::string> textBlocks; // A star stands for the part itself.
    std::string _term; // The label's original term, which the marked-up text replaces.
    Subscription _languageChange;
};

}
