// The sanitizers' settings. Every program of the test build contains them, so they hold however it is started.

#define LARK_EXPORT extern "C" __attribute__((visibility("default")))

LARK_EXPORT char const* __asan_default_options()
{
    return "external_symbolizer_path=/usr/bin/llvm-symbolizer-19:strict_init_order=1:check_initialization_order=1";
}

LARK_EXPORT char const* __ubsan_default_options()
{
    return "external_symbolizer_path=/usr/bin/llvm-symbolizer-19:print_stacktrace=1";
}

// Only what libraries are known to keep until the end. Nothing of ours belongs here.
LARK_EXPORT char const* __lsan_default_suppressions()
{
    return "leak:libfontconfig\nleak:libdbus-1\nleak:libsrt-gnutls\n";
}

// Libraries stay loaded: once the graphics driver is gone, all that it had kept would look like a leak.
LARK_EXPORT int dlclose(void*) { return 0; }
