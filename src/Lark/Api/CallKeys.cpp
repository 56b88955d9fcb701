/*
 * Remembers the key of the latest unanswered call to an address, so that the same call, repeated
 * within the lifetime, goes out with the same key. The list lives in the application's data and
 * holds digests in place of addresses and bodies. Each lookup or change first loads it without the
 * expired entries, and a change writes the whole list back. Find supplies a key before a call;
 * KeepUnanswered or Forget then records how it ended.
 */
#include "Lark/Api/CallKeys.h"

#include <algorithm>
#include <random>
#include <vector>

#include "Core/MemberTable.h"
#include "Core/StringExtensions.h"
#include "Device/Clock.h"
#include "Lark/Base/Services.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Api::CallKeys {

namespace {

constexpr char StorageKey[] = "UnansweredCalls";
constexpr TimeSpan Lifetime = TimeSpan::FromHours(6); // Whoever says the same tomorrow means it anew.

struct UnansweredCall {
    std::string Address; // Both as digests: what golfers write stays with its feature.
    std::string Body;
    std::string Key;
    DateTime Time;

    static MemberTable const& Members();
};

MemberTable const& UnansweredCall::Members()
{
    static auto const table = MemberTable::Of<UnansweredCall>({
        Field<&UnansweredCall::Address>(),
        Field<&UnansweredCall::Body>(),
        Field<&UnansweredCall::Key>(),
        Field<&UnansweredCall::Time>(),
    });
    return table;
}

using Calls = std::vector<UnansweredCall>;

// Two digits for each byte, high half first: 0x3f becomes "3f". The bytes are read as unsigned,
// since a negative char would give a negative index.
std::string ToHex(std::string_view bytes)
{
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    for (unsigned char const byte : bytes)
        text.append({digits[byte / 16], digits[byte % 16]});
    return text;
}

std::string Digest(std::string const& text) { return ToHex(StringExtensions::EncodeSHA256(text)); }

Calls Load()
{
    auto const data = Services::Get<Storage::AppData>();
    auto calls = data ? data->Get<Calls>(StorageKey) : Calls();
    auto const now = Device::Clock::Get().UtcNow();
    // An entry from the future shows that the clock was set back. Its age can't be told, so it
    // goes too. At exactly six hours an entry still counts.
    std::erase_if(calls, [&](auto const& call) { return call.Time > now || now - call.Time > Lifetime; });
    return calls;
}

void Save(Calls calls)
{
    // Without the storage service nothing is kept: Load then returns an empty list, and Find makes
    // a new key each time.
    if (auto const data = Services::Get<Storage::AppData>())
        data->Set(StorageKey, std::move(calls));
}

}

std::string Make()
{
    std::random_device random;
    std::string bytes;
    // The low eight bits of each draw are kept, so the key has 16 bytes, or 32 hex digits.
    for (int i = 0; i < 16; ++i)
        bytes += char(random());
    return ToHex(bytes);
}

std::string Find(std::string const& url, std::string const& body)
{
    auto const calls = Load();
    if (calls.empty())
        return Make();
    auto const found = std::ranges::find_if(
        calls, [&](auto const& call) { return call.Address == Digest(url) && call.Body == Digest(body); });
    return found == calls.end() ? Make() : found->Key;
}

void KeepUnanswered(std::string const& url, std::string const& body, std::string const& key)
{
    auto calls = Load();
    auto const address = Digest(url);
    // One entry for each address: a call with another body replaces the earlier call's entry, key
    // included.
    std::erase_if(calls, [&](auto const& call) { return call.Address == address; });
    calls.push_back({address, Digest(body), key, Device::Clock::Get().UtcNow()});
    Save(std::move(calls));
}

void Forget(std::string const& url)
{
    auto calls = Load();
    if (!calls.empty()
        && std::erase_if(calls, [address = Digest(url)](auto const& call) { return call.Address == address; }) > 0)
        Save(std::move(calls));
}

void ForgetAll()
{
    if (!Load().empty())
        Save({});
}

}
