#pragma once

#include <atomic>
#include <cstddef>
#include <memory>
#include <string_view>

namespace Lark::Scoring {

// Memory for callers who give back every text and list node one by one. Pieces are cut from blocks, so that a whole
// leaderboard costs a few allocations. A block is freed with its last piece, by whatever thread that happens on.
class Pieces {
public:
    explicit Pieces(size_t blockSize) : _blockSize(blockSize) {}
    Pieces(Pieces const&) = delete;
    Pieces& operator=(Pieces const&) = delete;
    ~Pieces() { Release(_block); }

    template<typename T>
    T* Make()
    {
        return new (Allocate(sizeof(T))) T{};
    }
    char const* MakeText(std::string_view text);

    static void Free(void const* piece);

private:
    struct Block;

    void* Allocate(size_t size);
    static void Release(Block* block);

    size_t _blockSize;
    Block* _block = nullptr;
    std::byte* _free = nullptr;
    std::byte* _end = nullptr;
};

}
