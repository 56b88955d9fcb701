/*
 * Cuts pieces off larger malloc blocks and puts a pointer to the block in front of each, so that
 * the static Free can lower the block's atomic user count without knowing which Pieces object made
 * it.
 */
#include "Scoring/Pieces.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <new>

namespace Lark::Scoring {

// The pieces follow, each behind a pointer to its block.
struct Pieces::Block {
    std::atomic<size_t> Users = 1; // The pieces out there, and whoever still cuts new ones.
};

static constexpr size_t Alignment = alignof(void*);

void* Pieces::Allocate(size_t size)
{
    // Rounded up to keep the next header aligned: with 8-byte pointers, 5 bytes take 8 + 8.
    size = sizeof(Block*) + (size + Alignment - 1) / Alignment * Alignment;
    if (size > size_t(_end - _free)) {
        size_t const capacity = std::max(size, _blockSize);
        void* const memory = std::malloc(sizeof(Block) + capacity);
        if (!memory)
            throw std::bad_alloc();
        // Gives up only the share of this object; pieces still out keep the old block. A failed
        // malloc has thrown before, with nothing changed.
        Release(_block);
        _block = new (memory) Block;
        _free = reinterpret_cast<std::byte*>(_block + 1);
        _end = _free + capacity;
    }
    *reinterpret_cast<Block**>(_free) = _block;
    _block->Users.fetch_add(1, std::memory_order_relaxed);
    void* const piece = _free + sizeof(Block*);
    _free += size;
    return piece;
}

char const* Pieces::MakeText(std::string_view text)
{
    char* const copy = static_cast<char*>(Allocate(text.size() + 1));
    std::memcpy(copy, text.data(), text.size());
    copy[text.size()] = 0;
    return copy;
}

void Pieces::Free(void const* piece)
{
    if (piece)
        Release(static_cast<Block* const*>(piece)[-1]);
}

void Pieces::Release(Block* block)
{
    if (block && block->Users.fetch_sub(1, std::memory_order_acq_rel) == 1) {
        block->~Block();
        std::free(block);
    }
}

}
