/*
 * Translates typed values to JSON text and back, between a blob store and a map of entries in
 * memory. Reads go through Load, which answers from the map or decodes the stored bytes and
 * remembers the outcome. Set updates the map and passes on just the texts that need writing. The
 * time in an entry comes from the store's header or from the clock at a Set, and IsFresh measures
 * it against the expiry.
 */
#include "Lark/Storage/KeyValueStore.h"

#include <set>
#include <stdexcept>

#include "Core/Json.h"
#include "Core/JsonValue.h"
#include "Core/Log.h"
#include "Device/Clock.h"
#include "Lark/Storage/Damage.h"

namespace Lark::Storage {

namespace {

constexpr char BrokenMark[] = ".broken-";

DateTime Now() { return Device::Clock::Get().UtcNow(); }

// Set stores a null value as the text "null", so that reads back as no value and isn't taken for
// damage.
bool IsNone(std::string const& text) { return text.empty() || text == "null"; }

// A text or a number is no damage when it is read as another type.
bool IsSingleValue(std::string const& text)
{
    // A stored 12 that is asked for as an object stays where it is, while a text cut off in the
    // middle, such as {"a":, is no JSON and counts as damage.
    auto const value = Json::Read<JsonValue>(text);
    return !value.HasError() && !value.Value().IsObject() && !value.Value().IsList();
}

// Empty when the text is no such value.
std::any Decode(std::string const& text, Detail::StoredKind const& kind)
{
    if (IsNone(text))
        return {};
    auto value = kind.Make();
    // Read fills the value inside the any through its address. It returns an error or null, so a
    // true result here is the failure.
    return Json::Read(text, kind.Json, kind.Address(value)) ? std::any() : value;
}

bool Holds(IBLOBStore& store, std::string const& key, std::string const& text)
{
    try {
        // Set refuses empty texts before it asks, so a missing key, which reads as no bytes, never
        // counts as holding the text.
        return store.Get(key).Value() == text;
    } catch (std::logic_error const&) {
        return false; // It is closed, which the write reports.
    }
}

}

KeyValueStore::KeyValueStore(std::unique_ptr<IBLOBStore> store, std::optional<TimeSpan> expireDuration)
    : _store(std::move(store)), _expireDuration(expireDuration)
{
}

bool KeyValueStore::IsFresh(Entry const& entry) const
{
    if (!_expireDuration)
        return true;
    // With an expiry of one hour, at 12:00 the stamps after 11:00 and before 13:00 are fresh.
    auto const now = Now();
    // A stamp from the future was made before the clock was set back. A small correction makes nothing old.
    return entry.ModTime > now - *_expireDuration && entry.ModTime < now + *_expireDuration;
}

KeyValueStore::Entry const& KeyValueStore::Load(std::string const& key, Detail::StoredKind const& kind)
{
    if (auto const found = _internalCache.find(key); found != _internalCache.end()) {
        // An entry of another type, or one whose text couldn't be decoded, doesn't answer: the
        // store is read again for the type now wanted.
        if (found->second.IsMissing || found->second.Value.type() == kind.Type)
            return found->second;
    }
    auto const header = _store->GetHeader(key);
    auto const bytes = _store->Get(key);
    // A failed read isn't marked as missing, so the next Load tries the store again.
    Entry entry{
        .ModTime = header.Value().ModTime,
        .Value = Decode(bytes.Value(), kind),
        .IsMissing = !bytes.HasError() && bytes.Value().empty(),
    };
    // What expires can be fetched again.
    if (!_expireDuration && !entry.Value.has_value() && !bytes.HasError() && !IsNone(bytes.Value())
        && !IsSingleValue(bytes.Value()))
        SetAside(key, bytes.Value());
    return _internalCache.insert_or_assign(key, std::move(entry)).first->second;
}

bool KeyValueStore::IsSetAside(std::string const& key) { return key.find(BrokenMark) != std::string::npos; }

// The next value of the key would take its place.
void KeyValueStore::SetAside(std::string const& key, std::string const& text)
{
    auto const newKey = key + BrokenMark + std::to_string(Now().UnixMilliseconds());
    // The copy is written before the original is removed. If the copy fails, the value is still
    // under its old key.
    if (_store->Set({{newKey, text}}) || _store->Remove({key}))
        return;
    Log::Error("The value of " + key + " is damaged and is set aside as " + newKey);
    ReportDamage();
}

void KeyValueStore::LoadAll(Detail::StoredKind const& kind)
{
    // Walking over a filled map would replace values that are in memory only, because their write
    // failed, with older stored ones.
    if (!_internalCache.empty())
        return;
    _store->Walk([this, &kind](std::string const& key, BLOBHeader const& header, IBLOB const& blob) {
        auto value = Decode(blob.Data().Value(), kind);
        if (!key.empty() && value.has_value())
            _internalCache.insert_or_assign(key, Entry{header.ModTime, std::move(value)});
    });
}

ErrorPtr KeyValueStore::Set(std::vector<Pair> pairs)
{
    if (pairs.empty())
        return nullptr;
    IBLOBStore::Pairs encoded;
    for (auto& pair : pairs) {
        auto const kind = pair._kind;
        auto text = Json::Write(kind->Json, kind->Address(pair._value), {.SkipNulls = true});
        if (text.empty())
            return Error::Make("The value of " + pair._key + " can't be written", ErrorCode::IOError);
        bool const isNull = text == "null";
        // Every write waits for the disk, which only a change or the renewal of a long life is worth.
        bool const isLongLived = _expireDuration && *_expireDuration > TimeSpan::FromHours(1);
        bool const followsChange = !encoded.empty(); // Which may have been one of this key.
        // If the store has 1 and the pairs set the same key to 2 and then to 1, the last equals
        // what is stored. Skipping it would leave 2 behind.
        if (isLongLived || followsChange || !Holds(*_store, pair._key, text))
            encoded.emplace_back(pair._key, std::move(text));
        // This happens before the write and whatever its result, so the new value can be read in
        // this run even if the disk refuses it.
        _internalCache.insert_or_assign(
            pair._key, isNull ? Entry{Now(), {}, true} : Entry{Now(), std::move(pair._value)});
    }
    return encoded.empty() ? nullptr : _store->Set(encoded);
}

ErrorPtr KeyValueStore::Remove(std::vector<std::string> const& keys)
{
    for (auto const& key : keys)
        _internalCache.erase(key);
    return _store->Remove(keys);
}

ErrorPtr KeyValueStore::Clear()
{
    _internalCache.clear();
    return _store->Clear();
}

ErrorPtr KeyValueStore::RemoveByTimestamp(DateTime timestamp)
{
    std::vector<std::string> old;
    // Keys are collected first and removed after the walk, so the store doesn't change while it is
    // being listed. A stamp equal to the limit stays.
    _store->Walk([&](std::string const& key, BLOBHeader const& header, IBLOB const&) {
        if (header.ModTime < timestamp)
            old.push_back(key);
    });
    return Remove(old);
}

ErrorPtr KeyValueStore::RemoveByModTime(TimeSpan expireTime) { return RemoveByTimestamp(Now() - expireTime); }

std::vector<std::string> KeyValueStore::GetKeys(std::string const& prefix)
{
    // The set merges both sources, so a key that is stored and cached appears once, and the result
    // is sorted.
    auto const stored = _store->GetKeys(prefix);
    std::set<std::string> keys(stored.begin(), stored.end());
    for (auto const& [key, entry] : _internalCache) { // What couldn't be written is in memory only.
        if (key.starts_with(prefix))
            keys.insert(key);
    }
    return {keys.begin(), keys.end()};
}

}
