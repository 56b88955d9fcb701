#pragma once

#include <cstddef>
#include <cstdint>

// Loads whatever the bytes say into the engine and asks it everything. Half of the inputs are taken as the text of a
// document, the other half as the choices of a random but sound round. tools/fuzz-scoring runs it for hours.
extern "C" int LLVMFuzzerTestOneInput(uint8_t const* data, size_t size);
