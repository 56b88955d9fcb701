/*
 * Keeps unsent entries as drafts, one for each place, in the app data. Typed text waits in a map
 * for a pause before it is written, and Load looks there first, so readers get the newest text. A
 * draft that is sent gets a key, which stays the same for a repeated sending of the same content
 * and is cleared by a change. Attached files lie in the data folder; the draft has only their
 * names, and RemoveOld deletes those that no draft or running Attach needs.
 */
#include "Lark/Storage/Drafts.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "Core/Debouncer.h"
#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/MemberTable.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Storage {

MemberTable const& Draft::Members()
{
    static auto const table = MemberTable::Of<Draft>({
        Field<&Draft::Text>(),
        Field<&Draft::Media>(),
        Field<&Draft::File>(),
        Field<&Draft::Key>(),
        Field<&Draft::Sent>(),
        Field<&Draft::MadeId>(),
        Field<&Draft::ChangedAt>(),
    });
    return table;
}

namespace Drafts {

namespace {

constexpr int TypingPause = 500; // Milliseconds.
constexpr TimeSpan Lifetime = TimeSpan::FromDays(30); // The server knows a key for longer.
constexpr char Folder[] = "/Drafts/"; // In the keys of all golfers and servers.
constexpr std::string_view FilePrefix = "draft_";

// RemoveOld and RemoveAllOf find a draft only if this answer begins with the prefix of owned
// values.
std::function<std::string()> s_owner = [] { return std::string(); };
std::map<std::string, Draft> s_typed; // Not written yet.
// A multiset, because two sendings from one place may overlap.
std::multiset<std::string> s_onTheirWay;
std::map<std::string, std::string> s_newFiles; // By the places of drafts that don't know them yet.
Debouncer s_saving{TypingPause};

std::string PathOf(std::string const& file) { return Services::Need<AppConfig>().CachingSettings.DataPath(file); }

// A draft without text and file still counts while it has a key, since a repeated sending needs
// that.
bool IsEmpty(Draft const& draft) { return Text::IsBlank(draft.Text) && draft.File.empty() && draft.Key.empty(); }

// The phone's own date may be wrong.
std::optional<DateTime> Now() { return ServerTime::IsKnown() ? std::optional(ServerTime::Time()) : std::nullopt; }

// Whatever is changed is a new thing to say.
void Change(Draft& draft)
{
    draft.Key.clear();
    draft.Sent.clear();
    draft.MadeId.clear();
    // Stays empty while the server's time is unknown; RemoveOld fills it in later.
    draft.ChangedAt = Now();
}

void Write(std::string const& place, Draft draft)
{
    s_typed.erase(place);
    auto const data = Services::Get<AppData>();
    if (!data || place.empty())
        return;
    // Must be read before the draft is replaced. The file itself goes last: if the program ends in
    // between, a file is left over for RemoveOld, and no stored draft names a missing one.
    auto const former = data->Get<Draft>(place).File;
    if (IsEmpty(draft))
        data->Remove({place});
    else
        data->Set(place, draft);
    if (!former.empty() && former != draft.File)
        IOUtils::FileDelete(PathOf(former));
}

}

Detail::Sending::Sending(std::string place, std::string const& content) : _place(std::move(place))
{
    auto draft = Load(_place);
    // If the answer to "Hi" is lost, sending "Hi" again repeats its key, so the server can tell
    // that it is the same entry. "Hi!" gets a new key.
    if (draft.Key.empty() || draft.Sent != content) {
        Change(draft);
        draft.Key = StringExtensions::CreateRandomString();
        draft.Sent = content;
    }
    Key = draft.Key;
    Write(_place, std::move(draft)); // Lark may end before the answer comes.
    s_onTheirWay.insert(_place);
}

// Erasing by iterator takes one entry; erasing by value would also take that of another sending
// from this place.
Detail::Sending::~Sending() { s_onTheirWay.erase(s_onTheirWay.find(_place)); }

void Detail::Sending::OnTaken() const
{
    // Whoever changed the draft during the sending has cleared its key, and the new text must
    // stay.
    if (Load(_place).Key == Key)
        Save(_place, {});
}

void SetOwner(std::function<std::string()> key) { s_owner = std::move(key); }

std::string PlaceOf(std::string const& name) { return s_owner() + Folder + name; }

std::string PlaceOfRound(int64_t roundId) { return PlaceOf("Rounds/" + std::to_string(roundId)); }

Draft Load(std::string const& place)
{
    if (auto const typed = s_typed.find(place); typed != s_typed.end())
        return typed->second;
    auto const data = Services::Get<AppData>();
    return data ? data->Get<Draft>(place) : Draft();
}

void Save(std::string const& place, Draft draft)
{
    // Unlike Type and NoteMade, this tells the listeners, so that a screen can show the replaced
    // draft.
    Write(place, std::move(draft));
    OnReplaced()(place);
}

void Move(std::vector<std::string> const& from, std::string const& to)
{
    auto draft = Load(to);
    std::vector<KeyValueStore::Pair> pairs;
    // Goes backwards and puts each text in front: "one" and "two" moved to "three" give "two
    // three", then "one two three".
    for (auto place = from.rbegin(); place != from.rend(); ++place) {
        auto earlier = Load(*place);
        if (IsEmpty(draft)) {
            draft = std::move(earlier);
        } else if (!IsEmpty(earlier)) {
            draft.Text = earlier.Text + " " + draft.Text;
            Change(draft);
            draft.Sent = earlier.Sent; // It may have arrived.
            draft.ChangedAt = earlier.ChangedAt;
        }
        // Write would delete the file of the emptied place, which the target may have just taken
        // over. So an empty draft is stored here, which FindPlaces skips and RemoveOld removes.
        pairs.emplace_back(*place, Draft());
        s_typed.erase(*place);
    }
    pairs.emplace_back(to, std::move(draft));
    s_typed.erase(to);
    if (auto const data = Services::Get<AppData>())
        data->Set(std::move(pairs));
    // Raised when everything is stored, so that a listener that loads any of the places gets the
    // final state.
    for (auto const& place : from)
        OnReplaced()(place);
    OnReplaced()(to);
}

void Rename(std::string const& from, std::string const& to)
{
    if (from == to)
        return;
    // FindPlaces searches the stored keys only and would miss a draft that has just been typed.
    SaveTyped();
    OnRenamed()(from, to);
    // What follows `from` is kept: from "a/1" to "a/9", the draft at "a/1/x" moves to "a/9/x".
    for (auto const& place : FindPlaces(from))
        Move({place}, to + place.substr(from.size()));
}

Event<std::string const&, std::string const&>& OnRenamed()
{
    static Event<std::string const&, std::string const&> event;
    return event;
}

std::vector<std::string> FindPlaces(std::string const& beginning)
{
    auto const data = Services::Get<AppData>();
    auto places = data ? data->FindKeys(beginning) : std::vector<std::string>();
    // Load includes typed text, so a stored draft whose text was just deleted is left out before
    // that is written.
    std::erase_if(places, [](auto const& place) { return IsEmpty(Load(place)); });
    std::ranges::sort(places);
    return places;
}

void Type(std::string const& place, std::string const& text)
{
    auto draft = Load(place);
    // Setting the same text again must not cost the draft its key.
    if (draft.Text == text)
        return;
    Change(draft);
    draft.Text = text;
    s_typed[place] = std::move(draft);
    s_saving.Do(SaveTyped);
}

void SaveTyped()
{
    // Iterates over a copy, because Write erases the place from the map.
    for (auto const& [place, draft] : std::map(s_typed))
        Write(place, draft);
}

Event<std::string const&>& OnReplaced()
{
    static Event<std::string const&> event;
    return event;
}

Task<ErrorPtr> Attach(std::string place, Media::MediaType type, std::function<ErrorPtr(std::string const& path)> write)
{
    auto const file = std::string(FilePrefix) + StringExtensions::CreateRandomString();
    // Protects the file from RemoveOld while no draft names it. A second Attach for this place
    // overwrites the entry, by which the first one learns that its file is no longer wanted.
    s_newFiles[place] = file;
    // The former file goes at once, so the draft can't be sent with it while the new one is being
    // written.
    if (auto draft = Load(place); !draft.File.empty()) {
        draft.File.clear();
        Change(draft);
        Save(place, std::move(draft));
    }
    auto const error = co_await MainLoop::RunInBackground([write, path = PathOf(file)] { return write(path); });
    auto const newest = s_newFiles.find(place);
    bool const isNewest = newest != s_newFiles.end() && newest->second == file; // The golfer may pick another one.
    if (isNewest)
        s_newFiles.erase(newest);
    if (error || !isNewest) {
        IOUtils::FileDelete(PathOf(file));
        // Null if the file was written but another one has been picked since.
        co_return error;
    }
    // Loaded afresh, because the text may have changed while the file was written.
    auto draft = Load(place);
    Change(draft);
    draft.Media = int(type);
    draft.File = file;
    Save(place, std::move(draft));
    co_return nullptr;
}

Media::MediaData MediaOf(Draft const& draft)
{
    return draft.File.empty() ? Media::MediaData()
                              : Media::MediaData{Media::MediaType(draft.Media), PathOf(draft.File), nullptr};
}

void NoteMade(std::string const& place, std::string id)
{
    auto draft = Load(place);
    draft.MadeId = std::move(id);
    // Without Change, so key, sent content and time stay as they are.
    Write(place, std::move(draft));
}

bool IsOnItsWay(std::string const& place) { return s_onTheirWay.contains(place); }

void RenewKeys()
{
    for (auto const& place : FindPlaces(PlaceOf(""))) {
        auto draft = Load(place);
        // OnTaken compares the key; without it, a draft that has arrived would stay in place.
        if (draft.Key.empty() || IsOnItsWay(place))
            continue;
        // Not done with Change, which would also renew the time and so prolong the draft's life.
        draft.Key.clear();
        draft.Sent.clear();
        draft.MadeId.clear();
        Write(place, std::move(draft));
    }
}

void RemoveOld()
{
    auto& data = Services::Need<AppData>();
    std::vector<std::string> old;
    std::set<std::string> files;
    for (auto const& [place, file] : s_newFiles)
        files.insert(file);
    auto const now = Now();
    for (auto const& key : data.FindKeys(std::string(AppData::OwnedPrefix))) {
        if (key.find(Folder) == std::string::npos)
            continue;
        auto draft = data.Get<Draft>(key);
        // A draft without a time starts its 30 days now. This also makes sure that the time exists
        // when it is subtracted below.
        if (now && !draft.ChangedAt) {
            draft.ChangedAt = now;
            data.Set(key, draft);
        }
        // While the server's time is unknown, only empty drafts go. The file of a removed draft
        // isn't noted as needed, so the loop below deletes it.
        if (IsEmpty(draft) || (now && *now - *draft.ChangedAt > Lifetime))
            old.push_back(key);
        else
            files.insert(draft.File);
    }
    data.Remove(old);

    std::error_code error;
    // With an error code, a folder that can't be opened gives an empty range instead of an
    // exception.
    std::filesystem::directory_iterator const folder(PathOf(""), error);
    for (auto const& file : folder) {
        auto const name = file.path().filename().string();
        // The prefix limits the deletion to files named as Attach does it.
        if (name.starts_with(FilePrefix) && !files.contains(name))
            IOUtils::FileDelete(file.path().string());
    }
}

void RemoveAllOf(int64_t userId)
{
    // Otherwise the next SaveTyped would write these drafts back.
    std::erase_if(s_typed, [&](auto const& typed) { return typed.first.starts_with(AppData::OwnedKey(userId, "")); });
    Services::Need<AppData>().ClearOwned(userId);
    RemoveOld(); // Now nobody needs their files.
}

void ResetAll()
{
    // Drops what was typed since the last save; stored drafts stay.
    s_saving.Cancel();
    s_typed.clear();
}

}

}
