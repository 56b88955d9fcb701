/*
 * Finds the module's single entry function at run time and passes it each request to open a video.
 * A path is first wrapped in a binary stream, so both overloads end in the same call.
 */
#include "Video/Decoder.h"

#include "Core/Log.h"
#include "Video/Module/Entry.h"

#include <dlfcn.h>

#include <filesystem>
#include <fstream>

namespace Lark::Video {

namespace {

using Entry = decltype(&LarkOpenVideo);

// The module lies beside the program, and stays loaded.
Entry LoadModule()
{
    std::error_code error;
    auto const path = std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "liblark-video.so";
    auto const module = dlopen(path.c_str(), RTLD_LAZY | RTLD_LOCAL);
    auto const entry = module ? dlsym(module, "LarkOpenVideo") : nullptr;
    if (!entry)
        Log::Warning(std::string("Videos can't be played: ") + dlerror());
    return reinterpret_cast<Entry>(entry);
}

}

std::unique_ptr<Decoder> Decoder::Open(std::shared_ptr<std::istream> file, Options const& options)
{
    // The static makes the search run once, even with several threads. A failure is kept too:
    // later calls return null without another try.
    static Entry const open = LoadModule();
    // A path that can't be opened leaves its stream false, and ends here as null.
    return std::unique_ptr<Decoder>(open && *file ? open(file, options) : nullptr);
}

std::unique_ptr<Decoder> Decoder::Open(std::string const& path, Options const& options)
{
    return Open(std::make_shared<std::ifstream>(path, std::ios::binary), options);
}

}
