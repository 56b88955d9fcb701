/*
 * Handles local files and folders through POSIX calls and std::filesystem. Writing and copying
 * both fill a temporary file and rename it over the target, while moving renames the source itself
 * and copies only when the target is on another disk. The internal steps hand error codes upward;
 * the public writing functions pass them to Report, which raises the disk-full event and leaves a
 * plain success or failure. The asynchronous functions do the same file work in the background.
 */
#include "Core/IOUtils.h"

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <functional>

#include <fcntl.h>
#include <sys/stat.h>
#include <unicode/ucnv.h>
#include <unicode/unistr.h>
#include <unistd.h>

#include "Core/DiskFault.h"
#include "Core/Error.h"
#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/Text.h"

namespace Lark::IOUtils {

namespace fs = std::filesystem;

namespace {

std::error_code LastError() { return {errno, std::generic_category()}; }

class FileDescriptor {
public:
    explicit FileDescriptor(int descriptor) : _descriptor(descriptor) {}
    FileDescriptor(FileDescriptor const&) = delete;
    ~FileDescriptor() { Close(); }

    bool IsOpen() const { return _descriptor >= 0; }
    operator int() const { return _descriptor; }
    // The member becomes -1 before close runs, so the destructor can't close the same number again
    // after it was reused for another file. False if it was closed already.
    bool Close() { return IsOpen() && close(std::exchange(_descriptor, -1)) == 0; }

private:
    int _descriptor;
};

// Reads up to the size of the buffer. Fewer bytes than that mean the end of the file; none means an error.
std::optional<std::size_t> ReadFully(int file, char* buffer, std::size_t size)
{
    std::size_t count = 0;
    while (count < size) {
        auto const step = read(file, buffer + count, size - count);
        if (step < 0 && errno == EINTR)
            continue;
        if (step < 0)
            return std::nullopt;
        if (step == 0)
            break;
        count += std::size_t(step);
    }
    return count;
}

std::error_code WriteFully(int file, std::string_view data)
{
    if (auto const fault = DiskFault::Strike())
        return fault;
    while (!data.empty()) {
        auto const step = write(file, data.data(), data.size());
        if (step < 0 && errno != EINTR)
            return LastError();
        // An interrupted write gives -1, which counts here as 0 bytes, so the loop tries the same
        // data again.
        data.remove_prefix(std::size_t(std::max<ssize_t>(step, 0)));
    }
    return {};
}

// Lets `fill` write a new file beside the target and puts it in the target's place.
std::error_code Replace(std::string const& path, std::function<std::error_code(int file)> const& fill)
{
    if (auto const fault = DiskFault::Strike())
        return fault;
    // The temporary file lies in the target's folder and so on the same file system, without which
    // rename couldn't swap it in as one step.
    auto temporary = path + ".temp.XXXXXX";
    FileDescriptor file(mkostemp(temporary.data(), O_CLOEXEC));
    if (!file.IsOpen())
        return LastError();

    auto error = fill(file);
    if (!error)
        error = DiskFault::Strike();
    // The data must reach the disk before the rename. Otherwise a crash could leave the target's
    // name on a file without its content.
    if (!error && fsync(file) != 0)
        error = LastError();
    // Close stands first so that it runs after a failure, too; its own error counts only if there
    // was none before.
    if (!file.Close() && !error)
        error = LastError();
    if (!error)
        error = DiskFault::Strike();
    if (!error && rename(temporary.c_str(), path.c_str()) != 0)
        error = LastError();
    if (error)
        unlink(temporary.c_str());
    return error;
}

std::error_code Write(std::string const& path, std::string_view data)
{
    return Replace(path, [data](int file) { return WriteFully(file, data); });
}

std::error_code Copy(std::string const& source, std::string const& target)
{
    FileDescriptor const from(open(source.c_str(), O_RDONLY | O_CLOEXEC));
    if (!from.IsOpen())
        return LastError();
    return Replace(target, [&from](int file) -> std::error_code {
        std::string buffer(1 << 20, '\0');
        while (true) {
            auto const count = ReadFully(from, buffer.data(), buffer.size());
            if (!count)
                return LastError();
            if (auto const error = WriteFully(file, std::string_view(buffer).substr(0, *count)))
                return error;
            // A short block is the last one. A source of exactly 1 MiB takes a second round, which
            // reads 0 bytes and ends the copy.
            if (*count < buffer.size())
                return {};
        }
    });
}

std::error_code Move(std::string const& source, std::string const& target)
{
    if (auto const fault = DiskFault::Strike())
        return fault;
    if (rename(source.c_str(), target.c_str()) == 0)
        return {};
    if (errno != EXDEV)
        return LastError();
    // Another disk.
    auto const error = Copy(source, target);
    // The source goes only once the copy is in place, so a failed copy leaves it whole.
    if (!error)
        FileDelete(source);
    return error;
}

// True when there is none.
bool Report(std::error_code error)
{
    if (IsDiskFull(error)) {
        // On the UI thread the handlers run before Report returns; from other threads they are
        // posted.
        if (MainLoop::IsUiThread())
            OnDiskFull()();
        else
            MainLoop::Post([] { OnDiskFull()(); });
    }
    return !error;
}

std::optional<std::string> Decode(std::optional<std::string> data)
{
    if (!data)
        return data;
    int32_t markLength = 0;
    UErrorCode status = U_ZERO_ERROR;
    // Four bytes are enough to tell FF FE of UTF-16LE from FF FE 00 00 of UTF-32LE.
    auto const* const encoding = ucnv_detectUnicodeSignature(
        data->data(), int32_t(std::min<std::size_t>(data->size(), 4)), &markLength, &status);
    // Text without a mark is taken for UTF-8 and returned as it is.
    if (!encoding)
        return data;
    data->erase(0, std::size_t(markLength));
    if (std::string_view(encoding) == "UTF-8")
        return data;
    std::string text;
    return icu::UnicodeString(data->data(), int32_t(data->size()), encoding).toUTF8String(text);
}

// A dangling link is visited as a file; a link to a folder is neither visited nor followed. The
// first error while walking ends the walk, and a missing folder has no entries.
template<typename Visit>
void ForEachFileBelow(std::string const& path, Visit&& visit)
{
    std::error_code error;
    for (fs::recursive_directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code entryError;
        if (!entry->is_directory(entryError))
            visit(*entry);
    }
}

}

Event<>& OnDiskFull()
{
    static Event<> onDiskFull;
    return onDiskFull;
}

bool IsDiskFull(std::error_code error)
{
    // std::errc has no value for a used-up quota, so that is compared as a generic code, the kind
    // LastError makes.
    return error == std::errc::no_space_on_device || error == std::error_code(EDQUOT, std::generic_category());
}

std::optional<std::string> FileRead(std::string const& path)
{
    FileDescriptor const file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat status;
    // A folder can be opened for reading, too, hence the test for a regular file. The size comes
    // from the open descriptor, so it belongs to this very file even if another takes its path
    // meanwhile.
    if (!file.IsOpen() || fstat(file, &status) != 0 || !S_ISREG(status.st_mode))
        return std::nullopt;
    std::string data(std::size_t(status.st_size), '\0');
    auto const count = ReadFully(file, data.data(), data.size());
    // The nullopt of a read error differs from any size, so it fails like a file that got shorter.
    // An empty file gives an empty string.
    return count == data.size() ? std::optional(std::move(data)) : std::nullopt;
}

std::optional<std::string> FileReadText(std::string const& path) { return Decode(FileRead(path)); }

Task<std::optional<std::string>> FileReadAsync(std::string path)
{
    return MainLoop::RunInBackground([path = std::move(path)] { return FileRead(path); });
}

Task<std::optional<std::string>> FileReadTextAsync(std::string path)
{
    return MainLoop::RunInBackground([path = std::move(path)] { return FileReadText(path); });
}

bool FileWrite(std::string const& path, std::string_view data) { return Report(Write(path, data)); }

bool FileCopy(std::string const& source, std::string const& target, bool overwrite)
{
    return (overwrite || !FileExists(target)) && Report(Copy(source, target));
}

bool FileMove(std::string const& source, std::string const& target)
{
    return FileExists(source) && !Text::IsBlank(target) && Report(Move(source, target));
}

Task<ErrorPtr> FileWriteAsync(std::string path, std::string data)
{
    // The background part calls Write rather than FileWrite, because the error code is still
    // needed for the returned message.
    auto const error = co_await MainLoop::RunInBackground(
        [path = std::move(path), data = std::move(data)] { return Write(path, data); });
    if (Report(error))
        co_return nullptr;
    co_return (IsDiskFull(error) ? Error::IOErrorDiskFull() : Error::IOError())->SetMessage(error.message());
}

bool FileWriteBinary(std::string const& path, IBinarySerializable const& object)
{
    auto const error = Write(path, object.Serialize());
    if (error)
        Log::Error(error.message());
    return Report(error);
}

bool FileReadBinary(std::string const& path, IBinarySerializable& object)
{
    if (!FileExists(path) && !FileWrite(path, ""))
        return false;
    auto const data = FileRead(path);
    if (data)
        object.Deserialize(*data);
    return data.has_value();
}

bool FileExists(std::string const& path)
{
    std::error_code error;
    return fs::exists(path, error) && !fs::is_directory(path, error);
}

void FileDelete(std::string const& path)
{
    if (FileExists(path))
        unlink(path.c_str());
}

int64_t FileSize(std::string const& path)
{
    std::error_code error;
    auto const size = fs::file_size(path, error);
    return error ? 0 : int64_t(size);
}

// Null stands for the current time, for access and change alike. A missing file isn't created.
void TouchNow(std::string const& path) { utimensat(AT_FDCWD, path.c_str(), nullptr, 0); }

DateTime GetLastWriteTime(std::string const& path)
{
    struct stat status;
    if (stat(path.c_str(), &status) != 0)
        return {};
    // 5 s and 250,000,000 ns make 5250 ms; the rest below a millisecond is cut off.
    return DateTime::FromUnixMilliseconds(status.st_mtim.tv_sec * 1000 + status.st_mtim.tv_nsec / 1'000'000);
}

bool DirEnsure(std::string const& path)
{
    std::error_code error;
    fs::create_directories(path, error);
    Report(error);
    // create_directories also returns false for a folder that exists already, so the answer comes
    // from looking.
    return fs::is_directory(path, error);
}

void DirClear(std::string const& path)
{
    ForEachFileBelow(path, [](fs::directory_entry const& file) { unlink(file.path().c_str()); });
}

void DirDelete(std::string const& path, bool recursive)
{
    std::error_code error;
    if (!fs::is_directory(path, error))
        return;
    if (recursive)
        fs::remove_all(path, error);
    else
        fs::remove(path, error);
}

int64_t DirSize(std::string const& path)
{
    int64_t size = 0;
    ForEachFileBelow(path, [&size](fs::directory_entry const& file) { size += FileSize(file.path()); });
    return size;
}

int64_t GetAvailableFreeSpace(std::string const& folder)
{
    std::error_code error;
    auto const space = fs::space(folder, error);
    if (!error)
        return int64_t(space.available);
    Log::Error("IOUtils Error while checking available space: " + error.message());
    return -1;
}

bool CheckForLowDiskSpace(std::string const& folder)
{
    auto const space = GetAvailableFreeSpace(folder);
    return space >= 0 && space < LowDiskSpaceLimit;
}

std::string GetBytesReadable(int64_t bytes)
{
    if (bytes > -1024 && bytes < 1024)
        return Format::Text("{0} B", bytes);
    auto const* unit = "KMGTPE";
    // Stops below 1 MiB so that the division by 1024 keeps the decimals: 1,572,864 is shifted once
    // to 1536 and gives "1.5 MB".
    for (; bytes >= 1 << 20 || bytes <= -(1 << 20); ++unit)
        bytes >>= 10;
    return Format::Text("{0:0.#} {1}B", double(bytes) / 1024, std::string_view(unit, 1));
}

std::string GetExtension(std::string_view urlOrPath)
{
    auto const path = urlOrPath.substr(0, urlOrPath.find('?'));
    // Cutting off the folders first keeps the dot of "a.b/photo" from counting. Without a slash,
    // npos + 1 is 0 and the whole path is the name.
    auto const name = path.substr(path.rfind('/') + 1);
    auto const dot = name.rfind('.');
    return std::string(dot == std::string_view::npos ? "" : name.substr(dot));
}

}
