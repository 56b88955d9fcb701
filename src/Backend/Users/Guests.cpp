#include "Backend/Users/Guests.h"

#include <algorithm>

#include "Backend/Users/Users.h"

namespace Lark::Backend {

static double InRange(double handicap) { return std::clamp(handicap, -54.0, 10.0); }

int64_t AddGuest(Database& database, Json const& player)
{
    std::string const gender = Text(player, "Gender");
    std::string const firstName = Text(player, "FirstName");
    return AddUser(database,
        {{"firstName", IsBlank(firstName) ? "Guest" : firstName}, {"lastName", Text(player, "LastName")},
            {"Gender",
                gender == "male"         ? 1
                    : gender == "female" ? 2
                    : gender == "other"  ? 3
                                         : 0},
            {"Hcp", InRange(Real(player, "Hcp", -54))}, {"IsTemporary", true}, {"ContactEmail", Text(player, "Email")}},
        "");
}

int64_t FindGuest(Database& database, std::string const& email, std::string const& firstName)
{
    if (IsBlank(email))
        return 0;
    return database.SelectInt(
        "SELECT Users.Id FROM (SELECT GameId FROM GamePlayers WHERE UserId = caller() "
        "UNION SELECT Id FROM Games WHERE CreatorId = caller()) CROSS JOIN GamePlayers AS Other USING (GameId) "
        "CROSS JOIN Users ON Users.Id = Other.UserId WHERE json_extract(Record, '$.IsTemporary') "
        "AND json_extract(Record, '$.ContactEmail') = ?1 COLLATE NOCASE "
        "AND (?2 = '' OR fold(json_extract(Record, '$.firstName')) = fold(?2)) ORDER BY Users.Id DESC",
        email, firstName);
}

void CorrectGuest(Database& database, int64_t userId, double handicap)
{
    handicap = InRange(handicap);
    JsonObject guest = ReadUser(database, userId);
    if (!Flag(guest, "IsTemporary") || Real(guest, "Hcp") == handicap)
        return;
    guest["Hcp"] = handicap;
    WriteUser(database, userId, guest);
}

}
