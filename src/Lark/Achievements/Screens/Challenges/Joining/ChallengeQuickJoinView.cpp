/*
 * Lists a title and a card for each offered challenge, and tells the caller when the user is done
 * with them. That happens at once if there is nothing to offer, after a join, or when the user
 * ignores the offer. The challenges are kept in the view, so ShowRows can rebuild the whole list
 * after a change of language without going back to the cache.
 */
#include <functional>

#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeElement.h"
#include "Lark/Controls/Labels/TextElements.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;
using Texts::ScriptLocalization::Get;

// A few challenges to join at once. They and a callback come through the MemoryCache, under the keys in the route.
class ChallengeQuickJoinView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool) override
    {
        using Storage::MemoryCache::Consume;
        _challenges = Consume<ChallengeList>(context.GetParamOrDefault("quickchallengedatakey"));
        _callback = Consume<std::function<void()>>(context.GetParamOrDefault("callbackdatakey"));
        // Null entries go before the list is shown or tested, so the cards get real challenges and
        // a list of nothing but nulls counts as empty.
        std::erase(_challenges, nullptr);
        ShowRows();
        // With nothing to join the caller is told straight away. ShowRows has run before this even
        // for an empty list, so rows from an earlier opening are replaced.
        if (_challenges.empty())
            CallBack();
    }

    void OnLanguageChanged() override { ShowRows(); }

    void ShowRows()
    {
        Controls::RowList rows;
        // The title is left out along with the cards, so an empty offer shows no rows.
        if (!_challenges.empty()) {
            rows.AddWith(_title, [](Controls::TwoTextElement& title) {
                title.SetData(Get("ChallengeQuickJoin_Title"), Get("ChallengeQuickJoin_Text"));
            });
        }
        for (auto const& challenge : _challenges)
            rows.Add(_element, challenge, ChallengeCardOptions{.OnJoined = [this] { OnJoined(); }});
        _list->Show(std::move(rows));
    }

    void OnJoined()
    {
        // The callback goes first and may itself change the page, so ShouldUpdate is asked only
        // afterwards, before going back.
        CallBack();
        if (ShouldUpdate())
            Router::PreviousOrDefault();
    }

    void IgnoreClicked()
    {
        // Here the order is the reverse of OnJoined: going back comes first, so that it does not
        // undo a page the callback opens.
        Router::PreviousOrDefault();
        CallBack();
    }

    void CallBack() const
    {
        // The local copy keeps the function alive while it runs, even if the call leads to
        // _callback being replaced.
        if (auto const callback = _callback)
            callback();
    }

    Handle<ChallengeElement> _element;
    Handle<Controls::TwoTextElement> _title;
    Handle<Controls::ItemList> _list;

    ChallengeList _challenges;
    std::function<void()> _callback;
};

MemberTable const& ChallengeQuickJoinView::Members()
{
    static auto const table = MemberTable::Of<ChallengeQuickJoinView, ViewBase>({
        Field<&ChallengeQuickJoinView::_element>(),
        Field<&ChallengeQuickJoinView::_title>(),
        Field<&ChallengeQuickJoinView::_list>(),
        Handler<&ChallengeQuickJoinView::IgnoreClicked>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeQuickJoinView>("ChallengeQuickJoinView");

}
