#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

#include "Core/DateTime.h"
#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/IBinarySerializable.h"
#include "Core/Task.h"

// Local files. Both binary data and text are passed as std::string; text is UTF-8.
//
// Writes are atomic: the data goes to a temporary file, which then replaces the target. After a failure, a full disk or
// a crash the target is unchanged, and readers never see a partial file.
namespace Lark::IOUtils {

// Raised on the UI thread when a write found no space left.
Event<>& OnDiskFull();
bool IsDiskFull(std::error_code error);

// Nullopt when the file is missing or can't be read to its end.
std::optional<std::string> FileRead(std::string const& path);
std::optional<std::string> FileReadText(std::string const& path); // A byte-order mark decides on the encoding.
Task<std::optional<std::string>> FileReadAsync(std::string path);
Task<std::optional<std::string>> FileReadTextAsync(std::string path);

// True on success.
bool FileWrite(std::string const& path, std::string_view data);
bool FileCopy(std::string const& source, std::string const& target, bool overwrite);
bool FileMove(std::string const& source, std::string const& target); // Replaces the target.
// Null on success.
Task<ErrorPtr> FileWriteAsync(std::string path, std::string data);

bool FileWriteBinary(std::string const& path, IBinarySerializable const& object);
bool FileReadBinary(std::string const& path, IBinarySerializable& object); // Creates a missing file, empty.

bool FileExists(std::string const& path);
void FileDelete(std::string const& path);
int64_t FileSize(std::string const& path); // 0 for a missing file.
void TouchNow(std::string const& path);
DateTime GetLastWriteTime(std::string const& path); // The default date for a missing file.

bool DirEnsure(std::string const& path); // With its parents. True when the folder is there.
void DirClear(std::string const& path); // Deletes all files below; the folders stay.
void DirDelete(std::string const& path, bool recursive);
int64_t DirSize(std::string const& path);

constexpr int64_t LowDiskSpaceLimit = 100 * 1024 * 1024;
int64_t GetAvailableFreeSpace(std::string const& folder); // -1 if unknown.
bool CheckForLowDiskSpace(std::string const& folder);

std::string GetBytesReadable(int64_t bytes); // "1023 B", "1.5 KB", "20 MB".

// ".jpg" for an address or a path that ends in photo.jpg, with or without a query. Empty for none.
std::string GetExtension(std::string_view urlOrPath);

}
