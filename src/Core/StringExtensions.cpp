#include "Core/StringExtensions.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <limits>
#include <optional>
#include <stdexcept>
#include <vector>

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <unicode/uchar.h>

#include "Core/Text.h"

namespace Lark::StringExtensions {

namespace {

bool IsAsciiSpace(char character) { return character == ' ' || (character >= '\t' && character <= '\r'); }
bool IsAsciiDigit(char character) { return character >= '0' && character <= '9'; }

// A number as written: the digits times 10 to the power of the exponent.
struct Decimal {
    bool IsNegative = false;
    std::string Digits; // Without leading zeros, so empty for 0.
    int Exponent = 0;
};

class DecimalReader {
public:
    explicit DecimalReader(std::string_view text) : _text(text) {}

    std::optional<Decimal> Read()
    {
        while (SkipSpace() || SkipSign() || SkipCurrency() || SkipOpening()) {}
        if (!ReadDigits())
            return {};
        ReadExponent();
        while (SkipSpace() || SkipSign() || SkipCurrency() || SkipClosing()) {}
        return _text.empty() && !_isInParentheses ? std::optional(_number) : std::nullopt;
    }

private:
    bool Skip(std::string_view token)
    {
        if (!_text.starts_with(token))
            return false;
        _text.remove_prefix(token.size());
        return true;
    }

    bool SkipSpace()
    {
        if (_text.empty() || !IsAsciiSpace(_text.front()))
            return false;
        _text.remove_prefix(1);
        return true;
    }

    bool SkipSign()
    {
        if (_hasSign)
            return false;
        _number.IsNegative = _text.starts_with('-');
        return _hasSign = Skip("-") || Skip("+");
    }

    bool SkipOpening()
    {
        if (_hasSign || !Skip("("))
            return false;
        return _hasSign = _isInParentheses = _number.IsNegative = true;
    }

    bool SkipClosing()
    {
        if (!_isInParentheses || !Skip(")"))
            return false;
        _isInParentheses = false;
        return true;
    }

    bool SkipCurrency() { return !_hasCurrency && (_hasCurrency = Skip("¤")); }

    bool ReadDigits()
    {
        bool hasDigits = false;
        bool hasPoint = false;
        for (; !_text.empty(); _text.remove_prefix(1)) {
            char const character = _text.front();
            if (IsAsciiDigit(character)) {
                hasDigits = true;
                if (character != '0' || !_number.Digits.empty())
                    _number.Digits += character;
                _number.Exponent -= hasPoint;
            } else if (character == '.' && !hasPoint) {
                hasPoint = true;
            } else if (character != ',' || !hasDigits || hasPoint) {
                break;
            }
        }
        return hasDigits;
    }

    void ReadExponent()
    {
        if (!_text.starts_with('e') && !_text.starts_with('E'))
            return;
        auto digits = _text.substr(1);
        bool const isNegative = digits.starts_with('-');
        if (isNegative || digits.starts_with('+'))
            digits.remove_prefix(1);
        if (digits.empty() || !IsAsciiDigit(digits.front()))
            return;
        int exponent = 0;
        for (; !digits.empty() && IsAsciiDigit(digits.front()); digits.remove_prefix(1))
            exponent = std::min(exponent * 10 + digits.front() - '0', 99999);
        _number.Exponent += isNegative ? -exponent : exponent;
        _text = digits;
    }

    std::string_view _text;
    Decimal _number;
    bool _hasSign = false;
    bool _hasCurrency = false;
    bool _isInParentheses = false;
};

template<typename T>
T AsInteger(std::string_view text, T defaultValue)
{
    auto const number = DecimalReader(text).Read();
    if (!number)
        return defaultValue;
    auto digits = number->Digits;
    if (digits.empty())
        return 0;

    for (int i = number->Exponent; i < 0; ++i) {
        if (digits.empty() || digits.back() != '0')
            return defaultValue; // Not a whole number.
        digits.pop_back();
    }
    if (number->Exponent > std::numeric_limits<T>::digits10)
        return defaultValue;
    if (number->Exponent > 0)
        digits.append(std::size_t(number->Exponent), '0');
    if (number->IsNegative)
        digits.insert(0, 1, '-');

    T value = 0;
    auto const error = std::from_chars(digits.data(), digits.data() + digits.size(), value).ec;
    return error == std::errc() ? value : defaultValue;
}

template<typename T>
T AsFloating(std::string_view text, T defaultValue)
{
    auto const number = DecimalReader(text).Read();
    if (!number)
        return defaultValue;
    if (number->Digits.empty())
        return 0;

    auto const plain = fmt::format("{}{}e{}", number->IsNegative ? "-" : "", number->Digits, number->Exponent);
    T value = 0;
    auto const error = std::from_chars(plain.data(), plain.data() + plain.size(), value).ec;
    if (error == std::errc())
        return value;
    bool const isTiny = int(number->Digits.size()) + number->Exponent < 0;
    return isTiny ? 0 : defaultValue;
}

bool IsEmailCharacter(char character, std::string_view others)
{
    return IsAsciiDigit(character) || (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z')
        || others.find(character) != std::string_view::npos;
}

bool IsMadeOf(std::string_view text, std::string_view others)
{
    return std::ranges::all_of(text, [others](char character) { return IsEmailCharacter(character, others); });
}

}

int AsInt(std::string_view text, int defaultValue) { return AsInteger(text, defaultValue); }
int64_t AsLong(std::string_view text, int64_t defaultValue) { return AsInteger(text, defaultValue); }
float AsFloat(std::string_view text, float defaultValue) { return AsFloating(text, defaultValue); }
double AsDouble(std::string_view text, double defaultValue) { return AsFloating(text, defaultValue); }

bool AsBool(std::string_view text, bool defaultValue)
{
    auto const word = Text::ToLower(Text::Trim(text));
    if (word == "true" || word == "false")
        return word == "true";
    auto const number = Text::ParseInt(text);
    return number == 0 || number == 1 ? number == 1 : defaultValue;
}

// letters@label.rest, where the rest has 2 to 99 characters and may hold more dots.
bool IsEmail(std::string_view text)
{
    if (text.ends_with('\n'))
        text.remove_suffix(1);
    auto const at = text.find('@');
    auto const dot = text.find('.', at);
    if (at == std::string_view::npos || dot == std::string_view::npos)
        return false;
    auto const name = text.substr(0, at);
    auto const label = text.substr(at + 1, dot - at - 1);
    auto const rest = text.substr(dot + 1);
    return !name.empty() && IsMadeOf(name, "._%+-") && !label.empty() && IsMadeOf(label, "-") && rest.size() >= 2
        && rest.size() <= 99 && IsMadeOf(rest, "-.");
}

std::string ToLowerStr(bool value) { return value ? "true" : "false"; }

std::string UppercaseFirst(std::string_view text)
{
    auto const first = Text::Left(text, 1);
    return Text::ToUpper(first).append(text.substr(first.size()));
}

std::string ToCapitalize(std::string_view text)
{
    auto sentences = Text::ToUtf16(Text::ToLower(text));
    enum { Inside, AfterMark, AtStart } state = Inside;
    for (auto& character : sentences) {
        if (state != Inside && u_isUWhiteSpace(character)) {
            state = AtStart;
        } else if (state == AtStart) {
            character = char16_t(u_toupper(character));
            state = Inside;
        } else {
            state = std::u16string_view(u"?!.:,;").find(character) == std::u16string_view::npos ? Inside : AfterMark;
        }
    }
    if (!sentences.empty() && sentences[0] >= 'a' && sentences[0] <= 'z')
        sentences[0] = char16_t(u_toupper(sentences[0]));
    return Text::ToUtf8(sentences);
}

std::string Truncate(std::string_view text, int maxLength, std::string_view suffix)
{
    if (maxLength <= 0 || Text::Length(text) <= maxLength)
        return std::string(text);
    auto const start = Text::Left(text, maxLength);
    auto const last = start.find_last_not_of(" !?;,.\t\n\r");
    return std::string(start.substr(0, last + 1)).append(suffix);
}

std::string Secure(std::string_view text) { return std::string(std::size_t(Text::Length(text)), '*'); }

std::string ObfuscateNumbers(std::string_view text, std::string_view replacement)
{
    std::u16string obfuscated;
    bool wasDigit = false;
    for (auto const character : Text::ToUtf16(text)) {
        bool const isDigit = u_isdigit(character);
        if (!isDigit)
            obfuscated += character;
        else if (!wasDigit)
            obfuscated += Text::ToUtf16(replacement);
        wasDigit = isDigit;
    }
    return Text::ToUtf8(obfuscated);
}

bool ContainsOrValueNull(std::string_view text, std::string_view value)
{
    return !Text::IsBlank(text) && Text::ContainsIgnoringCase(text, value);
}

int DamerauLevenshteinDistance(std::string_view source, std::string_view target, int threshold)
{
    auto shorter = Text::ToUtf16(Text::ToLower(source));
    auto longer = Text::ToUtf16(Text::ToLower(target));
    if (shorter.size() > longer.size())
        std::swap(shorter, longer);
    auto const width = int(shorter.size());
    if (int(longer.size()) - width > threshold)
        return TooDistant;

    std::vector<int> current(std::size_t(width) + 1);
    std::vector<int> previous(current.size());
    std::vector<int> beforePrevious(current.size());
    for (int i = 0; i <= width; ++i)
        current[i] = i;

    for (int j = 1; j <= int(longer.size()); ++j) {
        std::swap(beforePrevious, previous);
        std::swap(previous, current);
        current[0] = j;
        int rowMinimum = TooDistant;
        for (int i = 1; i <= width; ++i) {
            int const cost = shorter[i - 1] == longer[j - 1] ? 0 : 1;
            int distance = std::min({current[i - 1] + 1, previous[i] + 1, previous[i - 1] + cost});
            if (i > 1 && j > 1 && shorter[i - 2] == longer[j - 1] && shorter[i - 1] == longer[j - 2])
                distance = std::min(distance, beforePrevious[i - 2] + cost);
            current[i] = distance;
            rowMinimum = std::min(rowMinimum, distance);
        }
        if (rowMinimum > threshold)
            return TooDistant;
    }
    return current[width] <= threshold ? current[width] : TooDistant;
}

std::string CreateRandomString()
{
    std::array<unsigned char, 50> bytes;
    if (RAND_bytes(bytes.data(), int(bytes.size())) != 1)
        throw std::runtime_error("No secure random numbers");
    return ToURLSafeBase64({reinterpret_cast<char const*>(bytes.data()), bytes.size()});
}

std::string EncodeSHA256(std::string_view text)
{
    std::string digest(SHA256_DIGEST_LENGTH, '\0');
    SHA256(reinterpret_cast<unsigned char const*>(text.data()), text.size(),
        reinterpret_cast<unsigned char*>(digest.data()));
    return digest;
}

std::string ToURLSafeBase64(std::string_view bytes)
{
    std::string encoded((bytes.size() + 2) / 3 * 4 + 1, '\0'); // With room for a final zero.
    auto const length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(encoded.data()),
        reinterpret_cast<unsigned char const*>(bytes.data()), int(bytes.size()));
    encoded.resize(std::size_t(length));
    std::ranges::replace(encoded, '+', '-');
    std::ranges::replace(encoded, '/', '_');
    encoded.resize(encoded.find_last_not_of('=') + 1);
    return encoded;
}

}
