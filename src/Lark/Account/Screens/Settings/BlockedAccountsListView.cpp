/*
 * Fetches the blocks of the signed-in user, looks up the golfers they point to and fills the list
 * with a row for each. Opening the page and the Load handler take the same path, which ends in
 * either rows or a failure shown by the list. A flag remembers whether there are rows worth
 * keeping when the user comes back.
 */
#include "Core/TaskUtils.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

// The golfers whom the user has blocked, each with a button to undo it.
class BlockedAccountsListView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<BlockedAccountsListView, ViewBase>({
            Field<&BlockedAccountsListView::_list>(),
            Field<&BlockedAccountsListView::_userElement>(),
            Handler<&BlockedAccountsListView::Load>(),
            Handler<&BlockedAccountsListView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool isPrevious) override
    {
        // Coming back keeps the rows as they are. After an empty result the flag is false, so the
        // list is fetched again.
        if (isPrevious && _hasRows)
            return;
        _hasRows = false;
        _list->ShowLoading();
        TaskUtils::Forget(Load());
    }

    Task<> Load()
    {
        auto const users = co_await _load.Only(FetchBlockedUsers());
        if (users.HasError()) {
            _list->ShowFailed(users.Error());
            co_return;
        }
        Controls::RowList rows;
        // Each row's function holds its own user pointer, so it does not depend on this loop or on
        // the result still being there.
        for (auto const& user : users.Value())
            rows.AddWith(_userElement, [user](Social::UserElement& row) { row.SetUserData(user); });
        // Has to be read before the rows are moved away in the next line.
        _hasRows = !rows.IsEmpty();
        _list->Show(std::move(rows));
    }

    // Takes two calls: the blocks give only ids, the second call gives the records. With three ids
    // and two records found, two rows appear and no error; with none found, it is an error.
    static Task<Result<std::vector<Api::UserObjectPtr>>> FetchBlockedUsers()
    {
        auto const blocks = co_await Social::CommunityAPI::BlocksByID(Shell::SignedInUserId());
        if (blocks.HasError())
            co_return blocks.Error();
        std::vector<int64_t> ids;
        for (auto const& block : blocks.Value())
            ids.push_back(block.TargetUserId);
        // A golfer who has blocked nobody must leave here, since an empty answer to the second
        // call counts as a failure.
        if (ids.empty())
            co_return std::vector<Api::UserObjectPtr>();

        // A cached record may be from before the block. Nobody at all means that the call has failed.
        auto const users = co_await Services::Need<Api::UserAPI>().GetByIDs(ids, /*forceRefresh=*/true);
        if (!users.HasError() && users.Value().empty())
            co_return Error::ApiError();
        co_return users;
    }

    void OnClick_Previous() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<Social::UserElement> _userElement;

    bool _hasRows = false;
    Stage::LatestLoad _load{this};
};

static auto const Registered = Stage::ComponentType::Add<BlockedAccountsListView>("BlockedAccountsListView");

}
