/*
 * Packs small pictures onto shelves of 2048 pixel wide pages. An entry holds the page's Token and
 * coordinates measured against the full page size, while the pixels are in Rows, which Grow
 * replaces by a taller texture when needed. FindUsedRows leads from the token to the present rows,
 * so entries handed out earlier stay valid. Pages are kept in a static list and never removed.
 */
#include "Stage/Drawing/Atlas.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Lark::Stage::Atlas {

namespace {

constexpr int PageSize = 2048;
constexpr int RowsAtOnce = 256; // A page grows by so many.
constexpr int MaxEntrySize = 1000;

// Rows of entries of about the same height, filled from left to right.
struct Shelf {
    int Y = 0;
    int Height = 0;
    int NextX = 0;
};

struct Page {
    TexturePtr Token = std::make_shared<Texture>(1, 1, std::vector<uint32_t>());
    TexturePtr Rows;
    std::vector<Shelf> Shelves;
    // Row 0 stays clear as the border above the first shelf.
    int NextY = 1;
};

std::vector<Page>& GetPages()
{
    static std::vector<Page> pages;
    return pages;
}

void Grow(Page& page)
{
    // Rounds up to whole steps: a NextY of 300 gives 512 rows. The page size is the upper limit.
    auto const height = std::min((page.NextY + RowsAtOnce - 1) / RowsAtOnce * RowsAtOnce, PageSize);
    if (page.Rows && page.Rows->Height() >= height)
        return;
    std::vector<uint32_t> pixels; // The texture clears the new rows.
    pixels.reserve(std::size_t(PageSize) * std::size_t(height));
    if (page.Rows)
        pixels.assign(page.Rows->Pixels().begin(), page.Rows->Pixels().end());
    page.Rows = std::make_shared<Texture>(PageSize, height, std::move(pixels), /*isReadable=*/true);
}

Entry Place(Page& page, int x, int y, int width, int height, uint32_t const* pixels)
{
    page.Rows->Update(x, y, width, height, pixels);
    constexpr auto size = float(PageSize);
    // Divided by the page size and not by the present height, so that growth doesn't change it:
    // row 512 is 0.25 even while the page has only 512 rows.
    return {page.Token, {float(x) / size, float(y) / size, float(x + width) / size, float(y + height) / size}};
}

}

Entry Add(int width, int height, uint32_t const* pixels)
{
    // An empty picture takes no room. White asks for 8 by 8 pixels and so doesn't come back here.
    if (width <= 0 || height <= 0)
        return White();
    if (width > MaxEntrySize || height > MaxEntrySize)
        return {std::make_shared<Texture>(
                    width, height, std::vector<uint32_t>(pixels, pixels + std::size_t(width) * std::size_t(height))),
            {}};

    // The extra column and row are the clear border to the right and below; the left and upper
    // ones belong to the neighbours or the page's edge.
    int const neededWidth = width + 1;
    int const neededHeight = height + 1;
    auto& pages = GetPages();
    for (auto& page : pages) {
        // For example, a shelf 40 high takes needed heights from 30 to 40.
        for (auto& shelf : page.Shelves) {
            // At most a quarter of a shelf's height is wasted.
            if (neededHeight > shelf.Height || neededHeight * 4 < shelf.Height * 3
                || shelf.NextX + neededWidth > PageSize)
                continue;
            auto const x = std::exchange(shelf.NextX, shelf.NextX + neededWidth);
            return Place(page, x, shelf.Y, width, height, pixels);
        }
        if (page.NextY + neededHeight <= PageSize) {
            // Column 0 stays clear, so the new entry stands at 1 and the next one follows its
            // border.
            page.Shelves.push_back({page.NextY, neededHeight, 1 + neededWidth});
            page.NextY += neededHeight;
            // Must come before Place, which writes into Rows: a new page has none yet.
            Grow(page);
            return Place(page, 1, page.Shelves.back().Y, width, height, pixels);
        }
    }
    // The size limit above guarantees that the picture fits on an empty page, so this repeats once
    // at most.
    pages.emplace_back();
    return Add(width, height, pixels);
}

std::optional<UsedRows> FindUsedRows(Texture const* page)
{
    for (auto const& known : GetPages()) {
        // With 1024 rows in use the scale is 2, which turns 0.25 into 0.5: row 512 again.
        if (known.Token.get() == page)
            return UsedRows{known.Rows.get(), float(PageSize) / float(known.Rows->Height())};
    }
    return std::nullopt;
}

Entry const& White()
{
    static Entry const white = [] {
        std::vector<uint32_t> const pixels(8 * 8, 0xFFFFFFFF);
        auto entry = Add(8, 8, pixels.data());
        // The middle of it, far from the clear border.
        auto const x = (entry.Part.Left + entry.Part.Right) / 2;
        auto const y = (entry.Part.Top + entry.Part.Bottom) / 2;
        // A single point instead of an area, so that everything drawn with it reads the same white
        // spot.
        entry.Part = {x, y, x, y};
        return entry;
    }();
    return white;
}

}
