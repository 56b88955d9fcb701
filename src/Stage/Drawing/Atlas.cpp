#include "Stage/Drawing/Atlas.h"

#include <utility>
#include <vector>

namespace Lark::Stage::Atlas {

namespace {

constexpr int PageSize = 2048;
constexpr int MaxEntrySize = 1000;

// Rows of entries of about the same height, filled from left to right.
struct Shelf {
    int Y = 0;
    int Height = 0;
    int NextX = 0;
};

struct Page {
    TexturePtr Texture;
    std::vector<Shelf> Shelves;
    int NextY = 0;
};

std::vector<Page>& GetPages()
{
    static std::vector<Page> pages;
    return pages;
}

Entry Place(Page& page, int x, int y, int width, int height, uint32_t const* pixels)
{
    page.Texture->Update(x, y, width, height, pixels);
    constexpr auto size = float(PageSize);
    return {page.Texture, {float(x) / size, float(y) / size, float(x + width) / size, float(y + height) / size}};
}

}

Entry Add(int width, int height, uint32_t const* pixels)
{
    if (width <= 0 || height <= 0)
        return White();
    if (width > MaxEntrySize || height > MaxEntrySize)
        return {std::make_shared<Texture>(
                    width, height, std::vector<uint32_t>(pixels, pixels + std::size_t(width) * std::size_t(height))),
            {}};

    int const neededWidth = width + 1;
    int const neededHeight = height + 1;
    auto& pages = GetPages();
    for (auto& page : pages) {
        for (auto& shelf : page.Shelves) {
            // At most a quarter of a shelf's height is wasted.
            if (neededHeight > shelf.Height || neededHeight * 4 < shelf.Height * 3
                || shelf.NextX + neededWidth > PageSize)
                continue;
            auto const x = std::exchange(shelf.NextX, shelf.NextX + neededWidth);
            return Place(page, x, shelf.Y, width, height, pixels);
        }
        if (page.NextY + neededHeight <= PageSize) {
            page.Shelves.push_back({page.NextY, neededHeight, 1 + neededWidth});
            page.NextY += neededHeight;
            return Place(page, 1, page.Shelves.back().Y, width, height, pixels);
        }
    }
    auto& page = pages.emplace_back();
    page.Texture = std::make_shared<Texture>(
        PageSize, PageSize, std::vector<uint32_t>(std::size_t(PageSize) * PageSize), /*isReadable=*/true);
    page.NextY = 1;
    return Add(width, height, pixels);
}

Entry const& White()
{
    static Entry const white = [] {
        std::vector<uint32_t> const pixels(8 * 8, 0xFFFFFFFF);
        auto entry = Add(8, 8, pixels.data());
        // The middle of it, far from the clear border.
        auto const x = (entry.Part.Left + entry.Part.Right) / 2;
        auto const y = (entry.Part.Top + entry.Part.Bottom) / 2;
        entry.Part = {x, y, x, y};
        return entry;
    }();
    return white;
}

}
