/*
 * Looks records up by id in two kinds of lists: structs held by value with public fields, and
 * shared pointers to a class with getters. The same helpers have to cope with both.
 */
#include <doctest/doctest.h>

#include "Core/IdExtensions.h"

using namespace Lark;

namespace {

struct TeeBox {
    int64_t Id = 0;
    bool IsDeleted = false;
};

class Team {
public:
    explicit Team(int64_t id) : _id(id) {}
    int64_t Id() const { return _id; }
    // Ten times the id, so a lookup that mixes up the two numbers finds nothing.
    int64_t UserId() const { return _id * 10; }

private:
    int64_t _id;
};

}

TEST_CASE("Records are found by id in lists of values and of pointers")
{
    // Id 5 occurs twice and the first one counts, at index 1. A miss gives an empty record with id
    // 0.
    std::vector<TeeBox> const teeBoxes = {{4}, {5}, {5, true}};
    CHECK(IdExtensions::FindById(teeBoxes, 5).Id == 5);
    CHECK(IdExtensions::FindById(teeBoxes, 6).Id == 0);
    CHECK(IdExtensions::FindIndexById(teeBoxes, 5) == 1);
    CHECK(IdExtensions::FindIndexById(teeBoxes, 6) == -1);
    CHECK_FALSE(IdExtensions::HasNegativeIds(teeBoxes));

    // The null entry comes first, so each search has to step over it.
    std::vector<std::shared_ptr<Team>> const teams = {nullptr, std::make_shared<Team>(-1), std::make_shared<Team>(2)};
    CHECK(IdExtensions::FindById(teams, 2) == teams[2]);
    CHECK(IdExtensions::FindById(teams, 3) == nullptr);
    CHECK(IdExtensions::HasId(teams, -1));
    CHECK(IdExtensions::HasNegativeIds(teams));
    CHECK(UIdExtensions::FindById(teams, 20) == teams[2]);
    CHECK(UIdExtensions::HasUser(teams, -10));
    CHECK_FALSE(UIdExtensions::HasUser(teams, 2));
}

TEST_CASE("Deleted records are told from the others")
{
    std::vector<TeeBox> const teeBoxes = {{4}, {5, true}, {6}};
    CHECK(IDeletableExtensions::Deleted(teeBoxes).size() == 1);
    CHECK(IDeletableExtensions::NonDeleted(teeBoxes).at(1).Id == 6);
}
