/*
 * Appends XML to a string that belongs to the caller and must outlive the writer. Start leaves its
 * tag open so that attributes can follow; the next Start, non-empty Content or End then closes it.
 * The caller keeps this order and gives End the name that it gave Start.
 */
#pragma once

#include <charconv>
#include <cstdint>
#include <string>
#include <string_view>

namespace Lark::Scoring::Document {

// Writes elements one after another, without any space between them.
class XmlWriter {
public:
    explicit XmlWriter(std::string& text) : _text(text) {}

    void Start(std::string_view name)
    {
        CloseTag();
        _text.append("<").append(name);
        _isTagOpen = true;
    }

    void Attribute(std::string_view name, std::string_view value)
    {
        _text.append(" ").append(name).append("=\"");
        Escape(value);
        _text += '"';
    }
    void Attribute(std::string_view name, int value) { AttributeOf(name, value); }
    void Attribute(std::string_view name, int64_t value) { AttributeOf(name, value); }
    void Attribute(std::string_view name, double value) { AttributeOf(name, value); }
    void AttributeIfAny(std::string_view name, std::string_view value)
    {
        if (!value.empty())
            Attribute(name, value);
    }

    void Content(std::string_view text)
    {
        // Returning before CloseTag leaves the tag open, so an element with empty text still gets
        // the short form from End.
        if (text.empty())
            return;
        CloseTag();
        Escape(text);
    }

    void End(std::string_view name)
    {
        if (_isTagOpen)
            _text += "/>";
        else
            _text.append("</").append(name).append(">");
        _isTagOpen = false;
    }

private:
    // With as many digits as a number needs to be read back.
    void AttributeOf(std::string_view name, auto value)
    {
        // An int64_t takes at most 20 characters and the shortest exact form of a double at most
        // 24, so the conversion can't run out of room.
        char digits[32];
        auto const end = std::to_chars(digits, digits + sizeof(digits), value).ptr;
        _text.append(" ").append(name).append("=\"").append(digits, end);
        _text += '"';
    }

    void CloseTag()
    {
        if (_isTagOpen)
            _text += '>';
        _isTagOpen = false;
    }

    void Escape(std::string_view text)
    {
        // Goes byte by byte. The cast to uint8_t in the last test keeps the bytes of multi-byte
        // UTF-8 characters, which are negative where char is signed and would otherwise be dropped
        // like control characters.
        for (char const character : text) {
            if (character == '&')
                _text += "&amp;";
            else if (character == '<')
                _text += "&lt;";
            else if (character == '>')
                _text += "&gt;";
            else if (character == '"')
                _text += "&quot;";
            else if (character == '\t' || character == '\n' || character == '\r') // Readers make blanks of them.
                _text.append("&#").append(std::to_string(int(character))).append(";");
            else if (uint8_t(character) >= ' ') // XML has no way to write the others.
                _text += character;
        }
    }

    std::string& _text;
    bool _isTagOpen = false;
};

}
