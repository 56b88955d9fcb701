/*
 * Builds XML text piece by piece for the element writers. Start leaves its tag open so that
 * attributes can be added, and whatever follows closes it: a child, content or End. Attributes
 * must therefore come right after Start, before any content or child.
 */
#include "Lark/Game/Model/Engine/XmlCacheList.h"

#include <charconv>

#include <fmt/format.h>

namespace Lark::Game {

void XmlWriter::Start(std::string_view name)
{
    CloseTag();
    _text.append("<").append(name);
    _isTagOpen = true;
}

void XmlWriter::Attribute(std::string_view name, std::string_view value)
{
    _text.append(" ").append(name).append("=\"");
    Escape(value);
    _text += '"';
}

void XmlWriter::Attribute(std::string_view name, int64_t value)
{
    char digits[24];
    auto const [end, error] = std::to_chars(digits, digits + sizeof(digits), value);
    _text.append(" ").append(name).append("=\"").append(digits, end);
    _text += '"';
}

void XmlWriter::Attribute(std::string_view name, double value) { Attribute(name, fmt::format("{}", value)); }

void XmlWriter::Content(std::string_view text)
{
    // Leaving the tag open here lets End write an element with empty content in the short form.
    if (text.empty())
        return;
    CloseTag();
    Escape(text);
}

// The name has to match that of Start, as no stack of open elements is kept.
void XmlWriter::End(std::string_view name)
{
    if (_isTagOpen)
        _text += "/>";
    else
        _text.append("</").append(name).append(">");
    _isTagOpen = false;
}

void XmlWriter::CloseTag()
{
    if (_isTagOpen)
        _text += '>';
    _isTagOpen = false;
}

void XmlWriter::Escape(std::string_view text)
{
    for (char const character : text) {
        switch (character) {
        case '&':
            _text += "&amp;";
            break;
        case '<':
            _text += "&lt;";
            break;
        case '>':
            _text += "&gt;";
            break;
        case '"':
            _text += "&quot;";
            break;
        case '\t':
        case '\n':
        case '\r':
            _text += fmt::format("&#{};", int(character)); // As they stand, readers make spaces of them.
            break;
        default:
            // Without the cast, the bytes of UTF-8 characters beyond ASCII would be negative where
            // char is signed, and would be dropped.
            if (uint8_t(character) >= ' ') // XML has no way to write the others.
                _text += character;
        }
    }
}

}
