/*
 * Holds the one generator that Shuffle draws from, seeded at first use.
 */
#include "Core/CollectionExtensions.h"

namespace Lark::CollectionExtensions {

std::mt19937& RandomNumbers()
{
    static std::mt19937 numbers(std::random_device{}());
    return numbers;
}

}
