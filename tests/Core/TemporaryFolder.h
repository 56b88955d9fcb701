#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

namespace Lark::Testing {

// An empty folder that is gone at the end of the scope.
class TemporaryFolder {
public:
    TemporaryFolder() = default;
    ~TemporaryFolder()
    {
        std::error_code error;
        std::filesystem::remove_all(Path, error);
    }
    TemporaryFolder(TemporaryFolder const&) = delete;

    std::string const Path = Make();

private:
    // A name of its own, also where a test that crashed has left its folder behind.
    static std::string Make()
    {
        auto path = (std::filesystem::temp_directory_path() / "lark-test-XXXXXX").string();
        if (!mkdtemp(path.data()))
            throw std::runtime_error("Can't make " + path);
        return path;
    }
};

}
