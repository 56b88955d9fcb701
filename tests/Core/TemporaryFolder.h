#pragma once

#include <atomic>
#include <filesystem>
#include <string>

#include <unistd.h>

namespace Lark::Testing {

// An empty folder that is gone at the end of the scope.
class TemporaryFolder {
public:
    TemporaryFolder()
        : Path((std::filesystem::temp_directory_path()
              / ("lark-test-" + std::to_string(getpid()) + "-" + std::to_string(++_count)))
                  .string())
    {
        std::filesystem::create_directories(Path);
    }
    ~TemporaryFolder()
    {
        std::error_code error;
        std::filesystem::remove_all(Path, error);
    }
    TemporaryFolder(TemporaryFolder const&) = delete;

    std::string const Path;

private:
    static inline std::atomic<int> _count = 0;
};

}
