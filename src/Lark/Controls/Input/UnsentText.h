#pragma once

#include <string>

#include "Core/Debouncer.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"

namespace Lark::Stage {

class InputField;

}

namespace Lark::Controls {

// Keeps what is typed into a field until it has been sent, also after leaving the page, a restart or a sign-out:
//
//     _unsent.Open(*_inputField, UnsentText::KeyOf("Comments/" + post->Id));
//     auto const error = co_await _sending.Only(UnsentText::DropOnceSent(_unsent.Key(), Send(_inputField->Text())));
class UnsentText final : public Trackable {
public:
    UnsentText() = default;
    UnsentText(UnsentText const&) = delete;
    UnsentText& operator=(UnsentText const&) = delete;
    ~UnsentText();

    static std::string KeyOf(std::string const& place); // Each golfer has a text of his own at each place.

    void Open(Stage::InputField& field, std::string key); // The field shows what wasn't sent.
    void Close(); // Keeps the text. The field may show something else from now on.
    void Save(); // Happens by itself when the typing pauses.
    std::string const& Key() const { return _key; } // Empty while it is closed.

    // These also change the field that is open for the key.
    static Task<ErrorPtr> DropOnceSent(std::string key, Task<ErrorPtr> sending); // Whatever becomes of the page.
    static void PutBack(std::string const& from, std::string const& to); // Before what has been typed since.

    static std::string Load(std::string const& key);
    static void Store(std::string const& key, std::string const& text);
    // In one write, so that a kill neither loses the text nor leaves it at both places.
    static void Move(std::string const& from, std::string const& to, std::string const& text);

private:
    static constexpr int PauseInMs = 500;

    void OnTyped();
    static void Replace(std::string const& key, std::string const& text);

    Handle<Stage::InputField> _field;
    std::string _key;
    Subscription _leavingApp;
    Debouncer _saving{PauseInMs};
};

}
