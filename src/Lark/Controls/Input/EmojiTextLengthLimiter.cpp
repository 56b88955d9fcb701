/*
 * Keeps the text of a field within a number of characters and shows a counter such as 3/10. Each
 * change goes through OnTextChanged, which either remembers the text as the last good one or puts
 * the last good one back. OnEnable and OnDisable add and remove the same listeners.
 */
#include "Lark/Controls/Input/EmojiTextLengthLimiter.h"

#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/TextBoundaries.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// Counts steps between character boundaries, not bytes: a letter followed by an emoji of four
// bytes is five bytes long but gives 2. An empty text gives 0.
int CountOf(std::string const& text)
{
    int count = 0;
    for (int position = 0; position < int(text.size()); position = TextBoundaries::NextCharacter(text, position))
        ++count;
    return count;
}

}

void EmojiTextLengthLimiter::OnEnable()
{
    auto const field = GetComponent<EditableText>();
    if (!field)
        return;
    field->OnValueChanged.Add(this, &EmojiTextLengthLimiter::OnTextChanged);
    if (auto const input = GetComponent<InputField>())
        input->OnBeginEdit.Add(this, &EmojiTextLengthLimiter::ResetCounter);
    // Fills _cachedText and the counter from the text already there, so that a first refusal has
    // something to go back to.
    OnTextChanged(field->Text());
}

void EmojiTextLengthLimiter::OnDisable()
{
    if (auto const field = GetComponent<EditableText>())
        field->OnValueChanged.Remove(this, &EmojiTextLengthLimiter::OnTextChanged);
    if (auto const input = GetComponent<InputField>())
        input->OnBeginEdit.Remove(this, &EmojiTextLengthLimiter::ResetCounter);
}

// Needs no null test, as OnEnable adds this listener only where there is an InputField. It
// replaces the count of a refused text once editing begins again.
void EmojiTextLengthLimiter::ResetCounter() { ShowCount(GetComponent<InputField>()->Text()); }

void EmojiTextLengthLimiter::OnTextChanged(std::string text)
{
    if (_characterLimit < 1)
        return;
    if (CountOf(text) > _characterLimit) {
        auto const field = GetComponent<EditableText>();
        // A notification here would call this method again with the old text. With a limit of 5, a
        // sixth character is taken back while the counter shows 6/5.
        field->SetTextWithoutNotify(_cachedText);
        field->MoveCaretToEnd();
    } else {
        _cachedText = text;
    }
    ShowCount(text); // Also of a refused text, so that one sees why nothing happens.
}

void EmojiTextLengthLimiter::ShowCount(std::string const& text)
{
    if (_charLimitText && _characterLimit > 0)
        _charLimitText->SetText(std::to_string(CountOf(text)) + "/" + std::to_string(_characterLimit));
}

MemberTable const& EmojiTextLengthLimiter::Members()
{
    static auto const table = MemberTable::Of<EmojiTextLengthLimiter>({
        Field<&EmojiTextLengthLimiter::_characterLimit>(),
        Field<&EmojiTextLengthLimiter::_charLimitText>().Optional(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<EmojiTextLengthLimiter>("EmojiTextLengthLimiter");

}
