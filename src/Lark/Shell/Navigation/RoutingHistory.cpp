/*
 * Keeps the stack of opened routes and carries it over a restart in a file. Next and Previous
 * change the stack first and then raise the event, on which a listener from the constructor saves
 * the whole stack. Saving goes through one shared writer that holds a single waiting version and
 * writes it on a worker; quitting or losing the focus waits until it is written. The constructor
 * reads the file back, checks its age, drops entries that can't be resumed and deletes it.
 */
#include "Lark/Shell/Navigation/RoutingHistory.h"

#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>

#include "Core/Format.h"
#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/Text.h"
#include "Device/Clock.h"
#include "Device/Lifecycle.h"

namespace Lark::Shell {

// The file: a 32-bit count, then each entry from the newest on: the length of the route in groups of seven bits (the
// lowest first, the highest bit set on all but the last), the route, and four flags of a byte.
namespace {

// One byte for the length of an empty route and four flags. Deserialize uses it to limit the
// count.
constexpr size_t SmallestEntry = 5;

void WriteItem(std::string& data, HistoryItem const& item)
{
    auto length = item.Uri.size();
    // A length of 300 becomes the bytes AC 02: the low seven bits are 2C, with the high bit set as
    // more follows, and 300 >> 7 is 2. The cast drops the higher bits.
    for (; length >= 0x80; length >>= 7)
        data += char(length | 0x80);
    data += char(length);
    data += item.Uri;
    for (bool const flag : {item.IsRefresh, item.IsGameView, item.IsGamePlayView, item.IsRestorable})
        data += char(flag);
}

// Takes the item from the front of the data. None when it is cut off.
std::optional<HistoryItem> ReadItem(std::string_view& data)
{
    size_t length = 0;
    // At most five bytes are read, with shifts from 0 to 28, so damaged data can't shift too far.
    // AC 02 gives 44 + 256 = 300.
    for (int shift = 0;; shift += 7) {
        if (data.empty() || shift > 28)
            return std::nullopt;
        auto const byte = static_cast<unsigned char>(data.front());
        data.remove_prefix(1);
        length |= size_t(byte & 0x7F) << shift;
        if (byte < 0x80)
            break;
    }
    // The four flags are subtracted from the size, not added to the length, so that a huge length
    // can't overflow. The first test keeps the subtraction from going below zero.
    if (data.size() < 4 || length > data.size() - 4)
        return std::nullopt;
    HistoryItem const item{
        std::string(data.substr(0, length)),
        data[length] != 0,
        data[length + 1] != 0,
        data[length + 2] != 0,
        data[length + 3] != 0,
        /*Game=*/nullptr,
    };
    data.remove_prefix(length + 4);
    return item;
}

// Writes the file on a worker. Of several versions that wait, only the latest is written.
class FileWriter : public std::enable_shared_from_this<FileWriter> {
public:
    static FileWriter& Get()
    {
        static auto const writer = std::make_shared<FileWriter>();
        return *writer;
    }

    void Write(std::string path, std::string data)
    {
        // Replaces a version that still waits. After three quick calls the first worker to run may
        // write the third version, and the others then find nothing to do.
        Exchange(File{std::move(path), std::move(data)});
        MainLoop::RunOnWorker([self = shared_from_this()] { self->Finish(); });
    }

    // Returns once the latest version is on the disk.
    void Finish()
    {
        // Taken before the version is picked up: a caller waits for a write that is under way, and
        // an older version can't land on top of a newer one.
        std::lock_guard const writing(_diskMutex);
        if (auto const file = Exchange(std::nullopt))
            IOUtils::FileWrite(file->Path, file->Data);
    }

    void Delete(std::string const& path)
    {
        // The waiting version is dropped first, then the lock waits for a running write. In the
        // other order a worker could write the file again after it was deleted.
        Exchange(std::nullopt);
        std::lock_guard const writing(_diskMutex);
        IOUtils::FileDelete(path);
    }

private:
    struct File {
        std::string Path;
        std::string Data;
    };

    // Has its own lock, held just for the swap, so Write doesn't wait for the disk.
    std::optional<File> Exchange(std::optional<File> file)
    {
        std::lock_guard const lock(_waitingMutex);
        return std::exchange(_waiting, std::move(file));
    }

    std::mutex _diskMutex;
    std::mutex _waitingMutex;
    std::optional<File> _waiting;
};

}

RoutingHistory::RoutingHistory(HistoryFileConfig config) : _config(std::move(config))
{
    if (_config.RestorableTimeInSeconds > 0 && !Text::IsBlank(_config.FileName))
        RestoreFromFile();
    _saving += OnHistoryUpdated.Add([this](HistoryItem const&, bool) { SaveHistoryToFile(); });
    // The start has deleted the file: whoever stays on the restored screen comes back to it too.
    auto const saveNow = [this] {
        SaveHistoryToFile();
        FileWriter::Get().Finish();
    };
    _saving += Device::Lifecycle::Get().OnQuit.Add(saveNow);
    _saving += Device::Lifecycle::Get().OnFocus.Add([saveNow](bool hasFocus) {
        if (!hasFocus)
            saveNow();
    });
}

void RoutingHistory::Next(std::string const& uri, ViewContext const& context, bool isLatest)
{
    // Opening the newest route again adds no entry. Only the event's item is marked as a refresh,
    // and it carries the game that the entry already has.
    bool const isRefresh = HasHistory() && _stack.back().Uri == uri;
    HistoryItem const item{uri, isRefresh, context.IsGameView, context.IsGamePlayView, context.IsRestorable,
        isRefresh ? _stack.back().Game : nullptr};
    if (!isRefresh)
        _stack.push_back(item);
    // Passes the local item and not the entry in the stack, since a listener that navigates may
    // move or remove that entry.
    OnHistoryUpdated(item, isLatest);
}

bool RoutingHistory::Previous()
{
    // If this was the only entry, the stack stays empty and no event is raised.
    RemoveLatest();
    if (_stack.empty())
        return false;
    OnHistoryUpdated(GetLatestEntry(), /*isPrevious=*/true);
    return true;
}

void RoutingHistory::KeepGame(std::shared_ptr<PageGame const> game)
{
    if (HasHistory())
        _stack.back().Game = std::move(game);
}

void RoutingHistory::RemoveLatest()
{
    if (HasHistory())
        _stack.pop_back();
}

void RoutingHistory::Clear(bool keepLatest)
{
    if (_stack.empty())
        return;
    // The flag counts as 1 or 0: of three entries, true leaves the last and false leaves none. The
    // test above makes sure that there is one to step back over.
    _stack.erase(_stack.begin(), _stack.end() - keepLatest);
    // Saved here because no event is raised.
    SaveHistoryToFile();
}

void RoutingHistory::RestoreFromFile()
{
    auto const path = _config.FilePath();
    // An earlier history of this process may have left a version waiting, which has to be on the
    // disk before the file is read.
    FileWriter::Get().Finish();
    if (!IOUtils::FileExists(path))
        return;
    Log::Info("RoutingHistory::RestoreFromFile: Restoring history from file: " + path);
    auto const now = Device::Clock::Get().UtcNow();
    auto const written = IOUtils::GetLastWriteTime(path);
    auto const limit = TimeSpan::FromSeconds(_config.RestorableTimeInSeconds);
    if (now - written > limit) {
        Log::Warning(Format::Text("RoutingHistory::RestoreFromFile: History file is too old to restore. Deleting the "
                                  "file. {0} - {1} = {2} > {3}",
            now.ToText(), written.ToText(), (now - written).ToText(), limit.ToText()));
        IOUtils::FileDelete(path);
        return;
    }
    IOUtils::FileReadBinary(path, *this);
    // Cuts from the top down to the first restorable entry, so the user lands on a screen that can
    // be resumed. Other entries further down may stay without being restorable, unless they are
    // game views.
    while (HasHistory() && !_stack.back().IsRestorable)
        _stack.pop_back();
    // These may have worked on a game that nothing names any more, and would take the one that is open.
    std::erase_if(_stack, [](HistoryItem const& item) { return item.IsGameView && !item.IsRestorable; });
    // Without what follows its first segment: that may be the code of a game.
    auto const head = HasHistory() ? _stack.back().Uri : "empty";
    Log::Info("RoutingHistory::RestoreFromFile: Restore history from file completed: Current head of the stack: "
        + head.substr(0, head.find('/', 1)));
    // From here until the next save there is no file, so a start that ends before then is followed
    // by one with an empty history.
    ConsumeHistoryFile();
}

void RoutingHistory::SaveHistoryToFile() const
{
    if (auto const path = _config.FilePath(); !path.empty())
        FileWriter::Get().Write(path, Serialize());
}

void RoutingHistory::ConsumeHistoryFile() const
{
    auto const path = _config.FilePath();
    if (path.empty())
        return Log::Warning("RoutingHistory::ConsumeHistoryFile: History file path is not set");
    Log::Info("RoutingHistory::ConsumeHistoryFile: Consume history file: " + path);
    FileWriter::Get().Delete(path);
}

std::string RoutingHistory::Serialize() const
{
    std::string data;
    // Lowest byte first: three entries give 03 00 00 00.
    for (int shift = 0; shift < 32; shift += 8)
        data += char(uint32_t(_stack.size()) >> shift);
    for (auto item = _stack.rbegin(); item != _stack.rend(); ++item)
        WriteItem(data, *item);
    return data;
}

void RoutingHistory::Deserialize(std::string_view data)
{
    if (data.empty())
        return;
    size_t count = 0;
    for (size_t i = 0; i < 4 && i < data.size(); ++i)
        count |= size_t(static_cast<unsigned char>(data[i])) << (8 * i);
    // Checked before anything is read by it. With 24 bytes, (24 - 4) / 5 allows four entries, so a
    // count of five is damaged.
    bool isDamaged = data.size() < 4 || count > (data.size() - 4) / SmallestEntry;
    // Collected apart from the stack, which is replaced only once each entry has been read.
    std::vector<HistoryItem> items;
    if (!isDamaged)
        data.remove_prefix(4);
    for (; !isDamaged && items.size() < count;) {
        auto item = ReadItem(data);
        isDamaged = !item;
        if (item)
            items.push_back(std::move(*item));
    }
    if (isDamaged)
        Log::Error("The saved navigation is damaged");
    else
        _stack.assign(items.rbegin(), items.rend());
}

}
