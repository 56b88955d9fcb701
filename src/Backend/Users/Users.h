#pragma once

#include <set>
#include <string>
#include <string_view>

#include "Backend/Api.h"

namespace Lark::Backend {

// The golfer as the viewer may see them: everything of their own record, of others what a profile shows. The viewer is the
// caller unless another one is named.
JsonObject ShowUser(Request const& request, int64_t userId, int64_t viewerId = 0);

// The small record that stands inside others.
JsonObject ShowCompactUser(Request const& request, int64_t userId, int64_t viewerId = 0);

// The stored record: every member, as no client may see it of others. Refuses golfers who don't exist.
JsonObject ReadUser(Database& database, int64_t userId);
// The one that the phone asks for, since a golfer's devices may speak different ones; else that of the golfer's settings.
std::string ReadLanguage(Request const& request);
void WriteUser(Database& database, int64_t userId, JsonObject const& record);

// The different words of a name or a search, whatever their case and accents.
std::set<std::string> NameWords(std::string const& text);

// Makes a golfer. `changes` holds what differs from a record without any entries.
int64_t AddUser(Database& database, JsonObject const& changes, std::string const& passwordHash);

// Puts what a client sent into the record. Refuses wrong values; ignores what golfers can't change themselves.
void ChangeUser(Database& database, JsonObject& record, Json const& changes);

// Golfers who came from Google or Apple have an account that isn't named by an address until they choose a password.
bool HasNoPassword(JsonObject const& record);

// Whether the golfer's friends may hear of a "Round", or of a single "Hole".
bool TellsFriends(Database& database, int64_t userId, std::string_view kind);

// Everything that is shown to new golfers once.
void AddTriggers(Database& database, int64_t userId);

// Refuses what is no address, and the address of somebody else.
void CheckEmail(Database& database, std::string const& email, int64_t ownUserId);

bool IsBlank(std::string_view text);

}
