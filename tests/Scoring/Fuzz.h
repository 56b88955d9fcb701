#pragma once

#include <cstddef>
#include <cstdint>

// Loads whatever the bytes say into the engine and asks it everything. The first byte tells how they are taken: as the
// text of a document, or as the choices that make a random round, whose document may get damaged on the way.
// tools/fuzz-scoring runs it for hours.
extern "C" int LLVMFuzzerTestOneInput(uint8_t const* data, size_t size);
