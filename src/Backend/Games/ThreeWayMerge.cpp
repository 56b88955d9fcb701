#include "Backend/Games/ThreeWayMerge.h"

#include <algorithm>

namespace Lark::Backend {

namespace {

int64_t KeyOf(Json const& item) { return Integer(item, "Id", Integer(item, "UserId")); }

// The item with the key, or null.
Json const& Find(JsonArray const& list, int64_t key)
{
    static Json const none;
    auto const found = std::find_if(list.begin(), list.end(), [&](Json const& item) { return KeyOf(item) == key; });
    return found == list.end() ? none : *found;
}

bool HasKeys(Json const& list)
{
    return list.is_array() && std::all_of(list.as_array().begin(), list.as_array().end(), [](Json const& item) {
        return KeyOf(item) != 0;
    });
}

}

Json MergeChanges(Json const& base, Json const& theirs, Json const& current)
{
    if (theirs == base)
        return current;
    if (current == base)
        return theirs;

    // A client writes out the members that the server's own records leave out. That is no change.
    if (base.is_null() && !current.is_null() && (theirs.is_null() || theirs == "" || theirs == 0 || theirs == false))
        return current;

    if (theirs.is_object() && current.is_object()) {
        JsonObject merged = current.as_object();
        for (auto const& [name, value] : theirs.as_object())
            merged[name] = MergeChanges(Member(base, name), value, Member(current, name));
        return merged;
    }
    if (HasKeys(theirs) && HasKeys(current)) {
        JsonArray merged;
        for (Json const& item : theirs.as_array()) {
            Json const& former = Find(ToList(base), KeyOf(item));
            Json const& other = Find(current.as_array(), KeyOf(item));
            // What the other client has removed stays away.
            if (former.is_null() || !other.is_null())
                merged.push_back(other.is_null() ? item : MergeChanges(former, item, other));
        }
        for (Json const& item : current.as_array()) {
            bool const isNew = Find(ToList(base), KeyOf(item)).is_null();
            if (isNew && Find(theirs.as_array(), KeyOf(item)).is_null())
                merged.push_back(item);
        }
        return merged;
    }
    return theirs;
}

}
