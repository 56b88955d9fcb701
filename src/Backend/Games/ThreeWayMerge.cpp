#include "Backend/Games/ThreeWayMerge.h"

#include <algorithm>
#include <unordered_map>

namespace Lark::Backend {

namespace {

int64_t KeyOf(Json const& item) { return Integer(item, "Id", Integer(item, "UserId")); }

// Finds the items of a list by their keys.
class Index {
public:
    explicit Index(JsonArray const& list)
    {
        for (Json const& item : list)
            _items.emplace(KeyOf(item), &item); // Of equal ones, the first.
    }
    // The item with the key, or null.
    Json const& Find(int64_t key) const
    {
        static Json const none;
        auto const found = _items.find(key);
        return found == _items.end() ? none : *found->second;
    }

private:
    std::unordered_map<int64_t, Json const*> _items;
};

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
        if (KeyOf(theirs) != KeyOf(current)) // Another format, say, or another team. Half of each would be neither.
            return KeyOf(theirs) != KeyOf(base) ? theirs : current;
        JsonObject merged = current.as_object();
        for (auto const& [name, value] : theirs.as_object())
            merged[name] = MergeChanges(Member(base, name), value, Member(current, name));
        return merged;
    }
    if (HasKeys(theirs) && HasKeys(current)) {
        Index const formerItems(ToList(base)), theirItems(theirs.as_array()), otherItems(current.as_array());
        JsonArray merged;
        for (Json const& item : theirs.as_array()) {
            Json const& former = formerItems.Find(KeyOf(item));
            Json const& other = otherItems.Find(KeyOf(item));
            bool const isNew = former.is_null();
            // Both may have added it, and the other client may have removed it again.
            if (isNew && (other.is_null() || Flag(other, "IsDeleted")))
                merged.push_back(item);
            else if (!other.is_null()) // What the other client has removed stays away.
                merged.push_back(MergeChanges(former, item, other));
        }
        for (Json const& item : current.as_array()) {
            bool const isNew = formerItems.Find(KeyOf(item)).is_null();
            if (isNew && theirItems.Find(KeyOf(item)).is_null())
                merged.push_back(item);
        }
        return merged;
    }
    return theirs;
}

void KeepUnknown(Json const& base, Json& theirs)
{
    if (base.is_object() && theirs.is_object() && KeyOf(base) == KeyOf(theirs)) {
        for (auto const& [name, value] : base.as_object())
            KeepUnknown(value, theirs.as_object().emplace(name, value).first->value());
    } else if (HasKeys(base) && HasKeys(theirs)) {
        Index const formerItems(base.as_array());
        for (Json& item : theirs.as_array())
            KeepUnknown(formerItems.Find(KeyOf(item)), item);
    }
}

}
