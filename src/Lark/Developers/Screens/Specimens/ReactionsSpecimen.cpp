// Fills resources/UI/Developers/SpecimenReactions.xml.

#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/Reactions.h"
#include "Lark/Social/Screens/Reactions/BottomMenuReactionsOverlay.h"
#include "Lark/Social/Screens/Reactions/ReactionBar.h"
#include "Lark/Social/Screens/Reactions/ReactionsRow.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

using namespace Social;

namespace {

// Keeps the reaction counts itself: the bar reports a choice, the callback changes _totals and the
// row draws them again. Nothing is sent to a server by that path; only OnClick_Likes asks for a
// real post.
class ReactionsSpecimen : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ReactionsSpecimen>({
            Field<&ReactionsSpecimen::_bar>(),
            Field<&ReactionsSpecimen::_row>(),
            Field<&ReactionsSpecimen::_list>(),
            Field<&ReactionsSpecimen::_userRow>(),
            Handler<&ReactionsSpecimen::OnClick_React>(),
            Handler<&ReactionsSpecimen::OnClick_Likes>(),
        });
        return table;
    }

private:
    void OnStart() override
    {
        // The row gets a pointer to the member, so the counts live as long as this component. It
        // is refreshed again after each change, as below.
        _row->Refresh(&_totals);
        _bar->Init([this](std::string const& type) {
            // Choosing a type adds one to its count, so 3 becomes 4. Choices are not remembered,
            // so the same type chosen twice counts twice.
            ++_totals.Reactions[type].Count;
            _row->Refresh(&_totals);
        });
        Controls::RowList rows;
        // Without a community the list is still shown, but with no rows.
        if (auto const community = CommunityAPI::SessionUserCommunity()) {
            // Each row's lambda holds its own copy of user, because it may be called after the
            // loop has moved on.
            for (auto const& user : *community)
                rows.AddWith(_userRow, [user](UserElement& row) { row.SetUserData(user); });
        }
        _list->Show(std::move(rows));
    }

    void OnClick_React() { _bar->Open(); }

    // Of the newest post in the golfer's feed.
    Task<> OnClick_Likes()
    {
        auto const post = co_await SocialAPI::GetLatestPost(Shell::SignedInUserId());
        // Opens nothing when no post came back. The overlay gets the post's id and its like count
        // as known at this moment.
        if (post.Value())
            BottomMenuReactionsOverlay::Open(post.Value()->Id, {.Count = post.Value()->LikeCount()});
    }

    Handle<ReactionBar> _bar;
    Handle<ReactionsRow> _row;
    Handle<Controls::ItemList> _list;
    Handle<UserElement> _userRow;
    Aggregate _totals{.Reactions = {{ReactionTypes::Like, {3}}, {ReactionTypes::Clap, {0}}}};
};

auto const Registered = Stage::ComponentType::Add<ReactionsSpecimen>("ReactionsSpecimen");

}

}
