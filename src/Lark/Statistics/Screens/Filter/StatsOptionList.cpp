#include "Lark/Statistics/Screens/Filter/StatsOptionList.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

void StatsOptionList::Open(std::string_view titleTerm, Options const& options)
{
    Begin(titleTerm);
    Show(options);
}

void StatsOptionList::Open(std::string_view titleTerm, Source source)
{
    Begin(titleTerm);
    _source = std::move(source);
    TaskUtils::Forget(Load());
}

void StatsOptionList::Begin(std::string_view titleTerm)
{
    GetNode()->SetActive(true);
    _title->SetTerm(titleTerm);
    _list->ShowLoading();
    _list->ScrollToStart();
}

Task<> StatsOptionList::Load()
{
    auto const options = co_await _load.Only(_source());
    if (options.HasError())
        _list->ShowFailed(options.Error());
    else
        Show(options.Value());
}

void StatsOptionList::Show(Options const& options)
{
    Controls::RowList rows;
    for (auto const& option : options) {
        auto const choose = [this, choose = option.Choose] {
            Close();
            choose();
        };
        rows.AddWith(_listElement, [option, choose](Controls::UIListObject& row) {
            row.SetData(option.Text, option.Subtitle, choose, option.IsSelected);
        });
    }
    _list->Show(std::move(rows));
}

void StatsOptionList::Close()
{
    _load.Cancel();
    GetNode()->SetActive(false);
}

bool StatsOptionList::IsOpen() const { return GetNode()->IsSelfActive(); }

MemberTable const& StatsOptionList::Members()
{
    static auto const table = MemberTable::Of<StatsOptionList>({
        Field<&StatsOptionList::_title>(),
        Field<&StatsOptionList::_list>(),
        Field<&StatsOptionList::_listElement>(),
        Handler<&StatsOptionList::Close>(),
        Handler<&StatsOptionList::Load>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsOptionList>("StatsOptionList");

}
