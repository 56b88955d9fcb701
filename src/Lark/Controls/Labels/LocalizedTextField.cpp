/*
 * Rebuilds a label's text from its translation, putting each marked part into the next of the text
 * blocks. This is done on enabling and at each change of language, always from the term that was
 * read at creation.
 */
#include "Lark/Controls/Labels/LocalizedTextField.h"

#include "Core/Text.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Text/Terms.h"

namespace Lark::Controls {

using namespace Stage;

void LocalizedTextField::OnCreate()
{
    if (auto const label = GetComponent<Label>())
        _term = label->Term();
}

void LocalizedTextField::OnEnable()
{
    Localize();
    // Ends in OnDisable. Localize runs above because the language may have changed in between.
    _languageChange = Terms::OnLanguageChanged.Add([this] { Localize(); });
}

void LocalizedTextField::Localize()
{
    auto const label = GetComponent<Label>();
    auto const text = Terms::Get(_term);
    if (!label || text.empty())
        return;
    std::string result;
    std::size_t end = 0;
    for (std::size_t i = 0; i < textBlocks.size(); ++i) {
        auto const start = text.find("[_", end);
        auto const last = start == text.npos ? start : text.find("_]", start + 2);
        // Either mark is missing. What is left is added unchanged after the loop.
        if (last == text.npos)
            break;
        result += text.substr(end, start - end);
        for (auto const character : textBlocks[i]) {
            if (character == '*')
                result += text.substr(start + 2, last - start - 2);
            else
                result += character;
        }
        end = last + 2;
    }
    label->SetText(result + text.substr(end));
}

MemberTable const& LocalizedTextField::Members()
{
    static auto const table = MemberTable::Of<LocalizedTextField>({
        Field<&LocalizedTextField::textBlocks>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<LocalizedTextField>("LocalizedTextField");

}
