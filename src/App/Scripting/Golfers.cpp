/*
 * Answers from the JSON files of the World resources, parsed anew at each lookup. A name is
 * compared with the addresses in the list of golfers, while the password is a field of another
 * file.
 */
#include "App/Scripting/Golfers.h"

#include "Core/Json.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"

#include <vector>

namespace Lark::App::Golfers {

namespace {

struct Login {
    std::string Email;
    std::string Password;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Login>({Field<&Login::Email>(), Field<&Login::Password>()});
        return table;
    }
};

template<typename T>
T ReadWorld(std::string const& file)
{
    return Json::Read<T>(Stage::Resources::Read(Stage::Resources::Find("World/" + file))).Default({});
}

}

std::optional<std::string> FindAccount(std::string const& name)
{
    if (name.find('@') != std::string::npos)
        return name;
    auto golfers = ReadWorld<std::vector<Login>>("golfers.json");
    // The sign after the name keeps "nor" from fitting "nora.lindqvist@", which "nora" does fit.
    std::erase_if(golfers, [&](Login const& golfer) {
        return !golfer.Email.starts_with(name + ".") && !golfer.Email.starts_with(name + "@");
    });
    return golfers.size() == 1 ? std::optional(golfers.front().Email) : std::nullopt;
}

std::string Password() { return ReadWorld<Login>("world.json").Password; }

}
