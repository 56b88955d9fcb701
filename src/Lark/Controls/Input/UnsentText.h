#pragma once

#include <string>

#include "Core/Event.h"
#include "Core/Handle.h"

namespace Lark::Stage {

class InputField;

}

namespace Lark::Controls {

// Ties a field to a draft (Storage/Drafts.h), also after leaving the page, a restart or a sign-out: the field shows what
// wasn't sent, and the draft has what is typed.
//
//     _unsent.Open(*_inputField, Drafts::PlaceOf("Comments/" + post->Id));
class UnsentText final : public Trackable {
public:
    // `stored` is what the field shows without a draft: the text that is edited.
    void Open(Stage::InputField& field, std::string place, std::string stored = {});
    void Close(); // The field may show something else from now on.
    std::string const& Place() const { return _place; } // Empty while it is closed.

private:
    void Show();
    void OnTyped();

    Handle<Stage::InputField> _field;
    std::string _place;
    std::string _stored;
    Subscriptions _changes;
};

}
