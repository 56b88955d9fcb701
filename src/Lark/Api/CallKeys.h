#pragma once

#include <string>

// The keys of calls that create something. The server answers a known key with what it made the first time, so nothing
// is made twice when an answer gets lost and the network or the golfer repeats the call.
namespace Lark::Api::CallKeys {

inline constexpr char Header[] = "Idempotency-Key";

// For a call whose body is secret: with a key of its own, nothing of it is kept on the device.
std::string Make();

// The key of the same call if that has got no answer, also before a restart; else a new one.
std::string Find(std::string const& url, std::string const& body);

// What became of the call. The latest one to an address counts, and only for some hours.
void KeepUnanswered(std::string const& url, std::string const& body, std::string const& key);
void Forget(std::string const& url);
// A deletion may take back what had arrived after all.
void ForgetAll();

}
