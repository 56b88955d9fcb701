#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Statistics/Screens/Compare/StatisticsCompareView.h"
#include "Lark/Statistics/Screens/StatisticsSubView.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

#include <optional>
#include <vector>

namespace Lark::Statistics {

using namespace Stage;
using Shell::Router;

// The signed-in user's goal, statistics and comparisons, as three tabs.
class StatisticsView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    enum Tab { Goals, Categories, Compare };

    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;
    void OpenSubView(int tab);
    void OnClick_Tab(int tab);
    void OnClick_Back() { Router::PreviousOrDefault(); }

    std::vector<Handle<StatisticsSubView>> _tabs;
    std::vector<Handle<Node>> _barButtons;
    Handle<StatisticsCompareView> _compare;
    std::optional<int> _openTab;
};

void StatisticsView::OnCreate()
{
    ViewBase::OnCreate();
    ReloadAfter({Happening::Round}, [this] { _tabs.at(size_t(*_openTab))->UpdateData(); });
}

void StatisticsView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    auto const name = context.GetParamOrDefault("datatype");
    if (isPrevious && _openTab)
        OpenSubView(*_openTab);
    else if (name == "comparison" || name == "compare")
        OpenSubView(Compare);
    else
        OpenSubView(name == "categories" ? Categories : Goals);
}

void StatisticsView::OnClose(bool /*isRoutingBack*/) { _compare->Reset(); }

void StatisticsView::OpenSubView(int tab)
{
    _openTab = tab;
    for (size_t index = 0; index < _tabs.size(); ++index) {
        for (auto const look : _barButtons.at(index)->GetComponents<SelectionLook>())
            look->ShowSelected(int(index) == tab);
        if (int(index) != tab)
            _tabs[index]->Close();
    }
    _tabs.at(size_t(tab))->Open();
}

void StatisticsView::OnClick_Tab(int tab)
{
    if (tab != _openTab)
        OpenSubView(tab);
}

MemberTable const& StatisticsView::Members()
{
    static auto const table = MemberTable::Of<StatisticsView, ViewBase>({
        Field<&StatisticsView::_tabs>(),
        Field<&StatisticsView::_barButtons>(),
        Field<&StatisticsView::_compare>(),
        Handler<&StatisticsView::OnClick_Tab>(),
        Handler<&StatisticsView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsView>("StatisticsView");

}
