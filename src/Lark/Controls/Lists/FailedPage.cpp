#include "Lark/Controls/Lists/FailedPage.h"

#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

namespace {

void ShowStatusBar(Shell::ViewBase::StatusBarSettings const& settings)
{
    if (auto const bar = Shell::AppCanvas::Instance()->GetStatusBar())
        bar->Init(settings);
}

// If a Controls/TopBar is there.
Stage::Label const* TitleOfBar(Stage::Node const& content)
{
    auto const back = content.FindDeep("BackButton");
    auto const title = back ? back->Parent()->Find("Title") : nullptr;
    return title ? title->GetComponent<Stage::Label>() : nullptr;
}

}

void FailedPage::Cover(Shell::ViewBase& view, ErrorPtr const& error)
{
    auto page = view.GetNode()->GetComponentInChildren<FailedPage>(/*includesInactive=*/true);
    if (!page)
        page = Stage::Templates::Instantiate<FailedPage>("Controls/FailedPage", view.GetNode());
    page->_bar->SetActive(view.StatusBar.Show);
    page->_barOverPicture->SetActive(!view.StatusBar.Show);
    ShowStatusBar({.Show = view.StatusBar.Show, .Color = Stage::Color::White()});
    page->_state->ShowFailed(error);
    page->_title->SetText("");
    for (auto const& content : view.GetNode()->Children()) {
        if (content.get() == page->GetNode() || !content->IsSelfActive())
            continue;
        page->_covered.emplace_back(content.get());
        if (auto const title = TitleOfBar(*content))
            page->_title->SetText(title->Text());
    }
    for (auto const& content : page->_covered)
        content->SetActive(false);
    page->GetNode()->SetActive(true);
}

void FailedPage::Uncover()
{
    for (auto const& content : std::exchange(_covered, {})) {
        if (content)
            content->SetActive(true);
    }
    GetNode()->SetActive(false);
}

void FailedPage::Retry()
{
    Uncover();
    if (auto const view = Shell::RouteViewController::CurrentView())
        ShowStatusBar(view->StatusBar);
    Shell::RouteViewController::ReopenView();
}

void FailedPage::OnClick_Back() { Shell::Router::PreviousOrDefault(); }

MemberTable const& FailedPage::Members()
{
    static auto const table = MemberTable::Of<FailedPage>({
        Field<&FailedPage::_state>(),
        Field<&FailedPage::_bar>(),
        Field<&FailedPage::_title>(),
        Field<&FailedPage::_barOverPicture>(),
        Handler<&FailedPage::Retry>(),
        Handler<&FailedPage::OnClick_Back>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<FailedPage>("FailedPage");

}
