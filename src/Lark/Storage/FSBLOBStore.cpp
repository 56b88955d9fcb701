/*
 * Keeps byte strings as files in one folder and reports on them through stat. A method that takes
 * keys turns each into a path with GetPathForKey, where an empty path means that the key can't be
 * a file name. Walk and Clear work on the folder itself and need no keys.
 */
#include "Lark/Storage/FSBLOBStore.h"

#include <filesystem>

#include <sys/stat.h>

#include "Core/IOUtils.h"

namespace Lark::Storage {

namespace {

// Holds only the path, so a visitor that never asks for Data costs no reading. A file that can't
// be read by then gives no bytes, not an error.
class FileBLOB final : public IBLOB {
public:
    explicit FileBLOB(std::string path) : _path(std::move(path)) {}
    Result<std::string> Data() const override { return IOUtils::FileRead(_path).value_or(""); }

private:
    std::string _path;
};

DateTime ToDateTime(timespec const& time)
{
    // 2 s and 345,678,901 ns become 2000 + 345 = 2345 ms. Widening before the multiplication keeps
    // the product from overflowing where time_t has 32 bits.
    return DateTime::FromUnixMilliseconds(int64_t(time.tv_sec) * 1000 + time.tv_nsec / 1'000'000);
}

ErrorPtr WriteError(std::string const& key)
{
    return Error::Make("The file of " + key + " can't be written", ErrorCode::IOError);
}

}

FSBLOBStore::FSBLOBStore(std::string dirPath) : _absDirPath(std::move(dirPath)) { IOUtils::DirEnsure(_absDirPath); }

std::string FSBLOBStore::GetPathForKey(std::string const& key) const
{
    // A slash or a dot name would lead out of the folder or to the folder itself. Only a wholly
    // blank key is refused: " a" is a name.
    bool const isName = key.find_first_not_of(" \t\r\n") != std::string::npos && key.find('/') == std::string::npos
        && key != "." && key != "..";
    return isName ? (std::filesystem::path(_absDirPath) / key).string() : "";
}

bool FSBLOBStore::Has(std::string const& key, std::string& filePath) const
{
    // The path is filled in even when the answer is false.
    filePath = GetPathForKey(key);
    return !filePath.empty() && IOUtils::FileExists(filePath);
}

Result<std::string> FSBLOBStore::Get(std::string const& key)
{
    return IOUtils::FileRead(GetPathForKey(key)).value_or("");
}

Task<Result<std::string>> FSBLOBStore::GetAsync(std::string key)
{
    auto const data = co_await IOUtils::FileReadAsync(GetPathForKey(key));
    co_return Result<std::string>(data.value_or(""));
}

Result<BLOBHeader> FSBLOBStore::GetHeader(std::string const& key)
{
    struct stat info{};
    if (stat(GetPathForKey(key).c_str(), &info) != 0)
        return Error::Make("There is no file of " + key, ErrorCode::NetworkError);
    return BLOBHeader{info.st_size, ToDateTime(info.st_mtim)};
}

ErrorPtr FSBLOBStore::Set(Pairs const& pairs)
{
    IOUtils::DirEnsure(_absDirPath);
    ErrorPtr first;
    for (auto const& [key, data] : pairs) {
        auto const path = GetPathForKey(key);
        // A failure doesn't stop the loop: the other pairs are still written, and the first error
        // is the one returned.
        if ((path.empty() || !IOUtils::FileWrite(path, data)) && !first)
            first = WriteError(key);
    }
    return first;
}

Task<ErrorPtr> FSBLOBStore::SetAsync(Pairs pairs)
{
    IOUtils::DirEnsure(_absDirPath);
    ErrorPtr first;
    // The pairs belong to the coroutine, so they outlive each suspension and their bytes can be
    // moved out. One write ends before the next begins, so of two equal keys the later wins.
    for (auto& [key, data] : pairs) {
        auto const path = GetPathForKey(key);
        ErrorPtr error = path.empty() ? WriteError(key) : nullptr;
        if (!error)
            error = co_await IOUtils::FileWriteAsync(path, std::move(data));
        if (error && !first)
            first = error;
    }
    co_return first;
}

ErrorPtr FSBLOBStore::Touch(std::vector<std::string> const& keys)
{
    for (auto const& key : keys)
        IOUtils::TouchNow(GetPathForKey(key));
    return nullptr;
}

ErrorPtr FSBLOBStore::Remove(std::vector<std::string> const& keys)
{
    for (auto const& key : keys)
        IOUtils::FileDelete(GetPathForKey(key));
    return nullptr;
}

ErrorPtr FSBLOBStore::Walk(Visitor const& visit)
{
    std::error_code error;
    std::filesystem::directory_iterator const files(_absDirPath, error);
    if (error)
        return Error::Make("The folder can't be read: " + error.message(), ErrorCode::IOError);
    for (auto const& file : files) {
        struct stat info{};
        auto const path = file.path().string();
        // Skips subfolders, and files that went away after they were listed.
        if (stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode))
            visit(file.path().filename().string(), {info.st_size, ToDateTime(info.st_atim)}, FileBLOB(path));
    }
    return nullptr;
}

ErrorPtr FSBLOBStore::Clear()
{
    std::error_code error;
    // A folder that doesn't exist sets no error, so clearing twice succeeds.
    std::filesystem::remove_all(_absDirPath, error);
    return error ? Error::Make("The folder can't be deleted: " + error.message(), ErrorCode::IOError) : nullptr;
}

}
