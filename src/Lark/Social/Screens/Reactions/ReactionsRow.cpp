/*
 * Shows which kinds of reactions were given and a total. Each Refresh reduces its source to a
 * number and a test for one type, and Show applies both to the icons and the label, so nothing
 * remains from an earlier source.
 */
#include "Lark/Social/Screens/Reactions/ReactionsRow.h"

#include <set>

#include "Core/NumericExtensions.h"
#include "Lark/Api/Pager.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Model/Reactions.h"
#include "Lark/Social/Screens/Reactions/ReactionElement.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

void ReactionsRow::Refresh(Aggregate const* aggregate)
{
    if (!aggregate)
        return Reset();
    int64_t total = 0;
    // Each count is limited before it is added, so a negative one cannot lower the total.
    for (auto const& [type, data] : aggregate->Reactions)
        total += std::clamp<int64_t>(data.Count, 0, INT32_MAX);
    Show(total, [&](std::string const& type) {
        auto const found = aggregate->Reactions.find(type);
        return found != aggregate->Reactions.end() && found->second.Count > 0;
    });
}

void ReactionsRow::Refresh(Api::Pager<Reactor> const* pager)
{
    if (!pager)
        return Reset();
    // Counts reactions, not people: a reactor with two types adds two.
    std::multiset<std::string> given;
    for (auto const& reactor : pager->Data())
        given.insert(reactor.Reactions.begin(), reactor.Reactions.end());
    // With 4 reactions loaded, a TotalCount of 40 gives 40 and a TotalCount of 3 gives 4.
    int64_t const total = std::max(int64_t(given.size()), int64_t(pager->TotalCount())); // More may be on later pages.
    Show(total, [&](std::string const& type) { return given.contains(type); });
}

void ReactionsRow::Refresh(std::vector<PostReaction> const& likes)
{
    // The whole list counts as likes, so only the Like icon can show, and an empty list hides that
    // too.
    Show(int64_t(likes.size()), [&](std::string const& type) { return !likes.empty() && type == ReactionTypes::Like; });
}

void ReactionsRow::Reset()
{
    Show(0, [](std::string const&) { return false; });
}

void ReactionsRow::Show(int64_t total, std::function<bool(std::string const& type)> const& isGiven)
{
    for (auto const& element : _reactionElements)
        element->GetNode()->SetActive(isGiven(element->ReactionKey()));
    // A total below one leaves the label empty instead of showing a zero. Larger totals are capped
    // before the cast to int, which could not hold them otherwise.
    auto text = total < 1 ? "" : NumericExtensions::FormatNumber(int(std::min<int64_t>(total, INT32_MAX)));
    if (_includeLikesTerm && total > 0)
        text = Texts::ScriptLocalization::Get("CommentElementScript_4", "{0} likes", text);
    _reactionCountText->SetText(text);
}

MemberTable const& ReactionsRow::Members()
{
    static auto const table = MemberTable::Of<ReactionsRow>({
        Field<&ReactionsRow::_reactionCountText>(),
        Field<&ReactionsRow::_reactionElements>(),
        Field<&ReactionsRow::_includeLikesTerm>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ReactionsRow>("ReactionsRow");

}
