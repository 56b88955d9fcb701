/*
 * Shows the rounds of the golfer whose id is in the route, under headers for the years. OnOpen
 * reads the id and either refreshes the rows or starts over with Reload, which gives the list a
 * pager and a function that turns each page into rows. The table in Members opens the private
 * fields and handlers to the template.
 */
#include "Core/StringExtensions.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Example/RoundHistoryAPI.h"
#include "Lark/Example/RoundRow.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Example {

// A golfer's rounds, by year.
class RoundHistoryView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RoundHistoryView, ViewBase>({
            Field<&RoundHistoryView::_list>(),
            Field<&RoundHistoryView::_rowTemplate>(),
            Handler<&RoundHistoryView::Reload>(),
            Handler<&RoundHistoryView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        auto const userId = StringExtensions::AsLong(context.GetParam("userid"));
        if (isPrevious && userId == _userId) {
            _list->UpdateRows(); // Back again, or another language: the pages and the position stay.
            return;
        }
        // Must be set before Reload, which makes its pager from it.
        _userId = userId;
        _list->ShowLoading(); // The rows of the last visit may be another golfer's.
        Reload();
    }

    // Also a handler for the template. Each call makes a new pager, so loading begins again at the
    // first page.
    void Reload()
    {
        _list->ShowPages(RoundHistoryAPI::CreatePager(_userId), [this](Controls::RowList& rows, auto const& rounds) {
            for (auto const& round : rounds) {
                rows.AddHeader(std::to_string(round.StartTime.Year()));
                rows.Add(_rowTemplate, round);
            }
        });
    }

    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<RoundRow> _rowTemplate;
    int64_t _userId = 0;
};

static auto const Registered = Stage::ComponentType::Add<RoundHistoryView>("RoundHistoryView");

}
