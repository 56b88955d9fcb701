#include "Backend/Games/LocalIds.h"

namespace Lark::Backend {

LocalIds::LocalIds(Request const& request) : _db(request.Db)
{
    std::string const device = _db.SelectText("SELECT Device FROM Sessions WHERE Key = ?", request.SessionKey);
    _device = std::to_string(request.UserId) + "/" + (device.empty() ? request.SessionKey : device);
    auto const entries = request.QueryNumbers("entries");
    _start = entries.empty() ? 0 : entries.front();
}

int64_t LocalIds::ToReal(int64_t id) const
{
    if (id >= 0)
        return id;
    int64_t const real =
        _db.SelectInt("SELECT Id FROM LocalIds WHERE Device = ?1 AND LocalId = ?2 AND (0 IN (Start, ?3) "
                      "OR Start = ?3)",
            _device, id, _start);
    return real != 0 ? real : id;
}

int64_t LocalIds::Add(int64_t id, std::function<int64_t()> const& make)
{
    if (id >= 0)
        return id;
    int64_t real = ToReal(id);
    if (real < 0) {
        real = make();
        _db.Execute("INSERT OR REPLACE INTO LocalIds VALUES (?, ?, ?, ?)", _device, id, real, _start);
    }
    return _added[id] = real;
}

void LocalIds::Replace(Json& record) const
{
    if (auto* list = record.if_array()) {
        for (Json& item : *list)
            Replace(item);
    } else if (auto* object = record.if_object()) {
        for (auto& member : *object) {
            std::string_view const name = member.key();
            Json& value = member.value();
            bool const isId = name == "Id" || name == "RoundId" || name == "UserId" || name == "PlayerId";
            auto const* number = isId ? value.if_int64() : nullptr;
            if (auto const found = number ? _added.find(*number) : _added.end(); found != _added.end())
                value = found->second;
            else
                Replace(value);
        }
    }
}

}
