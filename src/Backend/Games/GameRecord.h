#pragma once

#include <algorithm>
#include <optional>
#include <ranges>
#include <span>
#include <type_traits>

#include "Backend/Games/Games.h"
#include "Backend/Time.h"

// Names for the parts of a stored game, so that its rules needn't search it by texts. These are views on its JSON: what
// the server doesn't know of a game stays in it. `J` is Json, or Json const in a record that isn't to be changed.
// Adding to a list ends the views of its items.
namespace Lark::Backend {

template<typename J>
struct ItemView {
    static constexpr char const* Key = "Id"; // The member with its number.

    J* Data = nullptr; // Null for an item that isn't there. It has no members.

    explicit operator bool() const { return Data != nullptr; }
    bool IsIn() const { return Data && !IsDeleted(*Data); } // There, and not removed.
    void Set(std::string_view member, auto const& value) const { Data->as_object()[member] = Json(value); }
    void SetIn(bool isIn) const { Set("IsDeleted", !isIn); }

    Json const& Get(std::string_view member) const
    {
        static Json const none;
        return Data ? Member(*Data, member) : none;
    }
    int64_t Number(std::string_view member) const { return ToInteger(Get(member), 0); }
    int64_t Id() const { return Number("Id"); }
    double Hcp() const { return ToReal(Get("Hcp"), 0); }
    bool Is(std::string_view member) const { return Get(member).is_bool() && Get(member).as_bool(); }
    std::optional<int64_t> StartTime() const { return FromIso(ToText(Get("StartTime"), "")); }
};

// The items of a list, with those that have been removed.
template<typename View, typename Record>
auto ItemsOf(Record* record, std::string_view list)
{
    using J = std::conditional_t<std::is_const_v<Record>, Json const, Json>;
    auto* const member = record ? record->if_contains(list) : nullptr;
    auto* const array = member ? member->if_array() : nullptr;
    return std::span<J>(array ? array->data() : nullptr, array ? array->size() : 0)
        | std::views::transform([](J& item) { return View{{&item}}; });
}

// The one with that number. Removed ones are only in "All..", such as AllPlayers.
template<typename Items>
auto FindIn(Items items, int64_t number)
{
    using View = std::ranges::range_value_t<Items>;
    for (View const item : items) {
        if (item.Number(View::Key) == number)
            return item;
    }
    return View{};
}

// Somebody who plays in the game, whatever their places in its groups.
template<typename J>
struct PlayerView : ItemView<J> {
    static constexpr char const* Key = "UserId";

    int64_t UserId() const { return this->Number("UserId"); }
    int64_t TeamId() const { return Integer(this->Get("Team"), "Id"); }
    int64_t SideId() const { return Integer(this->Get("SuperTeam"), "Id"); } // In Red vs Blue.
    bool HasLeft() const { return this->Is("HasLeft"); } // After a round that they have played.
    bool IsFemale() const { return ToText(this->Get("Gender"), "") == "female"; }

    JsonObject& EditTeam() const
    {
        Json& team = this->Data->as_object()["Team"];
        return team.is_object() ? team.as_object() : team.emplace_object();
    }
    void SetTeam(int64_t id) const { EditTeam() = {{"Id", id}, {"Order", 0}}; } // 0 for the pool.
};

// A player's place in a group.
template<typename J>
struct PlaceView : ItemView<J> {
    static constexpr char const* Key = "UserId";

    int64_t UserId() const { return this->Number("UserId"); }
    int64_t Slot() const { return this->Number("Order"); }
    void SetSlot(int64_t slot) const { this->Set("Order", slot); }
    int64_t FormerTeamId() const { return this->Number("TeamId"); } // For which it is played, if that isn't today's.
};

template<typename J>
struct GroupView : ItemView<J> {
    int64_t RoundId() const { return this->Number("RoundId"); }
    bool HasEnded() const { return ToText(this->Get("Status"), "") == "closed"; }
    auto AllPlaces() const { return ItemsOf<PlaceView<J>>(this->Data ? this->Data->if_object() : nullptr, "Players"); }
    auto Places() const { return AllPlaces() | std::views::filter(&PlaceView<J>::IsIn); }
    PlaceView<J> FindPlace(int64_t userId) const { return FindIn(Places(), userId); }
};

// `Record` is JsonObject, or JsonObject const.
template<typename Record>
class GameView {
public:
    using J = std::conditional_t<std::is_const_v<Record>, Json const, Json>;

    explicit GameView(Record& record) : _record(&record) {}

    auto AllRounds() const { return ItemsOf<ItemView<J>>(_record, "Rounds"); }
    auto Rounds() const { return AllRounds() | std::views::filter(&ItemView<J>::IsIn); }
    auto AllTeams() const { return ItemsOf<ItemView<J>>(_record, "Teams"); }
    auto Teams() const { return AllTeams() | std::views::filter(&ItemView<J>::IsIn); }
    auto AllPlayers() const { return ItemsOf<PlayerView<J>>(_record, "Players"); }
    auto Players() const { return AllPlayers() | std::views::filter(&PlayerView<J>::IsIn); }
    auto AllGroups() const { return ItemsOf<GroupView<J>>(_record, "Groups"); }
    auto Groups() const { return AllGroups() | std::views::filter(&GroupView<J>::IsIn); }

    auto GroupsOf(int64_t roundId) const
    {
        return Groups() | std::views::filter([roundId](auto const& group) { return group.RoundId() == roundId; });
    }

    ItemView<J> FindRound(int64_t id) const { return FindIn(Rounds(), id); }
    GroupView<J> FindGroup(int64_t id) const { return FindIn(Groups(), id); }
    ItemView<J> FindTeam(int64_t id) const { return FindIn(Teams(), id); }
    PlayerView<J> FindPlayer(int64_t userId) const { return FindIn(Players(), userId); }

    // Those of all groups.
    auto AllPlaces() const { return AllGroups() | std::views::transform(&GroupView<J>::AllPlaces) | std::views::join; }
    auto Places() const { return Groups() | std::views::transform(&GroupView<J>::Places) | std::views::join; }

    // The formats of a tournament.
    ItemView<J> Template() const
    {
        auto* const formats = _record->if_contains("RoundTemplate");
        return {formats && formats->is_object() ? formats : nullptr};
    }

    bool HasPlace(int64_t roundId, int64_t userId) const // In a group.
    {
        return std::ranges::any_of(GroupsOf(roundId), [&](auto const& group) { return bool(group.FindPlace(userId)); });
    }

    // For which the place is played, or 0.
    int64_t TeamOf(auto const& place) const
    {
        return place.FormerTeamId() != 0 ? place.FormerTeamId() : FindIn(AllPlayers(), place.UserId()).TeamId();
    }

    // Puts a copy of the item in the place of the one with its number, or behind the others.
    template<typename View = ItemView<J>>
    ItemView<J> Put(std::string_view list, Json const& item) const
    {
        auto const former = FindIn(ItemsOf<View>(_record, list), Integer(item, View::Key));
        Json& place = former ? *former.Data : EditList(*_record, list).emplace_back(nullptr);
        place = item;
        return {&place};
    }

private:
    Record* _record;
};

using KnownGame = GameView<JsonObject const>;
using EditedGame = GameView<JsonObject>;

// From where a player starts for whom nobody has chosen another tee. Null without a course.
Json const& UsualTee(auto const& round, auto const& player)
{
    return Member(round.Get("DefaultTeeboxId"), player.IsFemale() ? "Women" : "Men");
}

}
