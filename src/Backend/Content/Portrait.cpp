/*
 * Invents a face from a number and packs it as a PNG in memory. DrawPortrait seeds a generator
 * with the number, picks colours and features into a Person, asks Paint for four colours per pixel
 * and hands the averaged rows to ToPng. Paint works in fractions of the picture's side, so its
 * shapes keep their proportions if Size changes. Nothing is shared between calls.
 */
#include "Backend/Content/Portrait.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <random>
#include <stdexcept>

#include <zlib.h>

namespace Lark::Backend {

namespace {

constexpr int Size = 256;

struct Color {
    double Red, Green, Blue;
    Color operator*(double factor) const { return {Red * factor, Green * factor, Blue * factor}; }
    Color operator+(Color const& other) const { return {Red + other.Red, Green + other.Green, Blue + other.Blue}; }
};

constexpr std::array<Color, 6> Skies{{{0.55, 0.78, 0.92}, {0.98, 0.80, 0.58}, {0.70, 0.86, 0.70}, {0.80, 0.74, 0.92},
    {0.95, 0.72, 0.72}, {0.62, 0.84, 0.84}}};
constexpr std::array<Color, 5> Skins{
    {{0.98, 0.84, 0.74}, {0.93, 0.75, 0.61}, {0.80, 0.59, 0.44}, {0.60, 0.41, 0.29}, {0.42, 0.28, 0.20}}};
constexpr std::array<Color, 6> Hairs{{{0.16, 0.12, 0.10}, {0.36, 0.22, 0.13}, {0.60, 0.40, 0.20}, {0.88, 0.74, 0.45},
    {0.70, 0.30, 0.14}, {0.72, 0.72, 0.72}}};
constexpr std::array<Color, 6> Shirts{{{0.12, 0.32, 0.55}, {0.80, 0.22, 0.25}, {0.95, 0.95, 0.95}, {0.13, 0.45, 0.33},
    {0.95, 0.70, 0.18}, {0.30, 0.30, 0.36}}};

struct Person {
    Color Sky, Skin, Hair, Shirt, Cap;
    bool HasLongHair, HasCap, HasGlasses;
};

// The colour at a place of the unit square, Y growing downwards.
Color Paint(Person const& person, double x, double y)
{
    auto const isInside = [&](double centerX, double centerY, double radiusX, double radiusY) {
        return std::pow((x - centerX) / radiusX, 2) + std::pow((y - centerY) / radiusY, 2) < 1;
    };
    // Distance from the middle axis: one test draws both eyes, at x 0.425 and 0.575.
    double const side = std::abs(x - 0.5);
    auto const isEye = [&](double radius) { return std::hypot(side - 0.075, y - 0.44) < radius; };

    // The first shape that holds the point wins, so these tests run from front to back: the cap
    // hides the face, the face hides neck and back hair. Their order matters.
    if (person.HasCap && (isInside(0.5, 0.335, 0.2, 0.14) && y < 0.335))
        return person.Cap;
    if (person.HasCap && isInside(0.5, 0.34, 0.23, 0.035))
        return person.Cap * 0.8;
    if (isEye(0.016))
        return {0.15, 0.12, 0.12};
    if (person.HasGlasses && isEye(0.055) && !isEye(0.044))
        return {0.2, 0.2, 0.25};
    if (isInside(0.5, 0.55, 0.07, 0.035) && y > 0.555)
        return {0.78, 0.32, 0.32};
    if (isInside(0.5, 0.45, 0.165, 0.2))
        return y < 0.32 + side * 0.5 ? person.Hair : person.Skin;
    if (side < 0.065 && y > 0.55 && y < 0.76)
        return person.Skin * 0.9;
    if (isInside(0.5, 0.4, 0.2, 0.2) || (person.HasLongHair && isInside(0.5, 0.53, 0.22, 0.26) && y > 0.4))
        return person.Hair;
    // The centre lies below the picture, so only the shoulders show, from y 0.70 down. The neck,
    // tested before, covers the middle of the darker collar.
    if (isInside(0.5, 1.02, 0.36, 0.32))
        return side < 0.1 && y < 0.76 ? person.Shirt * 0.8 : person.Shirt;
    return person.Sky * (1.08 - 0.25 * y);
}

std::string ToPng(std::string const& rows)
{
    std::string png = "\x89PNG\r\n\x1a\n";
    auto const number = [](uint32_t value) {
        return std::string{char(value >> 24), char(value >> 16), char(value >> 8), char(value)};
    };
    // The length counts the data alone, while the checksum covers the type too.
    auto const add = [&](std::string const& type, std::string const& data) {
        std::string const content = type + data;
        png += number(uint32_t(data.size())) + content
            + number(uint32_t(crc32(0, reinterpret_cast<Bytef const*>(content.data()), uInt(content.size()))));
    };
    // Room for the worst case; compress then puts the real size into length.
    uLongf length = compressBound(uLong(rows.size()));
    std::string packed(length, '\0');
    if (compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<Bytef const*>(rows.data()),
            uLong(rows.size()))
        != Z_OK)
        throw std::runtime_error("Can't pack the picture");
    packed.resize(length);
    add("IHDR", number(Size) + number(Size) + std::string("\x08\x02\0\0\0", 5)); // 8 bits each for red, green and blue.
    add("IDAT", packed);
    add("IEND", "");
    return png;
}

}

std::string DrawPortrait(uint32_t number)
{
    std::minstd_rand random(number * 7919 + 17);
    random.discard(3);
    auto const pick = [&](auto const& items) { return items[random() % items.size()]; };
    // Braces evaluate from left to right, so the draws have a fixed order. Another draw in between
    // or a longer colour list would change the people that numbers already have.
    Person const person{pick(Skies), pick(Skins), pick(Hairs), pick(Shirts), pick(Shirts), random() % 2 == 0,
        random() % 3 == 0, random() % 5 == 0};

    std::string rows;
    for (int y = 0; y < Size; ++y) {
        rows += '\0'; // No filter.
        for (int x = 0; x < Size; ++x) {
            Color sum{};
            // Averaging points at 0.25 and 0.75 of the pixel both ways smooths the edges.
            for (int sample = 0; sample < 4; ++sample)
                sum = sum
                    + Paint(
                        person, (x + 0.25 + 0.5 * (sample % 2)) / Size, (y + 0.25 + 0.5 * double(sample / 2)) / Size);
            // The sky factor starts at 1.08, so 0.98 can become 1.06, which would overflow the
            // byte without the clamp.
            for (double const part : {sum.Red, sum.Green, sum.Blue})
                rows += char(std::lround(std::clamp(part / 4, 0.0, 1.0) * 255));
        }
    }
    return ToPng(rows);
}

}
