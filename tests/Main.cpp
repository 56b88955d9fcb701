#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include <cstdlib>

#include "Core/TemporaryFolder.h"

int main(int argc, char** argv)
{
    // Windows are drawn in memory by the processor, so that every machine gets the same picture and none is disturbed.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
    setenv("LP_NUM_THREADS", "1", 0); // Tests run side by side already.

    // A sign-out empties the cache: not that of a test beside this one, nor that of whoever runs the tests.
    Lark::Testing::TemporaryFolder const data;
    setenv("LARK_DATA", data.Path.c_str(), 1);

    return doctest::Context(argc, argv).run();
}
