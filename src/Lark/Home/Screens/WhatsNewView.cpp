/*
 * Shows a series of pages whose texts come from terms built from the version and page number.
 * Opening the view fills the pages, hides those without a picture and puts the pager on the first
 * one. The pager's change event then keeps the label of the next button right, and that button
 * either turns the page or leaves. Closing detaches the handler and reports the action as
 * finished.
 */
#include "Lark/Home/Screens/WhatsNewView.h"

#include "Core/Format.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Home {

using Shell::Router;

// ---- WhatsNewPage

void WhatsNewPage::Setup(std::string const& titleTerm, std::string const& contentTerm, std::string const& sprite)
{
    bool const isMetric = Services::Need<Shell::CurrentUser>().Units.UseMetric();
    // With the flag set, the sprite passed in is ignored and one of the page's own two is used.
    // The units are read here, so a later change shows only after the next Setup.
    _image->SetPicture(!_metricAndImperialSprites ? sprite : isMetric ? _metricSprite : _imperialSprite);
    _title->SetTerm(titleTerm);
    _content->SetTerm(contentTerm);
}

MemberTable const& WhatsNewPage::Members()
{
    static auto const table = MemberTable::Of<WhatsNewPage>({
        Field<&WhatsNewPage::_image>(),
        Field<&WhatsNewPage::_title>(),
        Field<&WhatsNewPage::_content>(),
        Field<&WhatsNewPage::_metricAndImperialSprites>(),
        Field<&WhatsNewPage::_metricSprite>(),
        Field<&WhatsNewPage::_imperialSprite>(),
    });
    return table;
}

// ---- WhatsNewView

void WhatsNewView::OnOpen(Shell::ViewContext const& /*context*/, bool /*isPrevious*/)
{
    // Removing first keeps a repeated open from attaching the handler twice.
    _pager->OnPageChanged.Remove(this, &WhatsNewView::PageChanged);
    _pager->OnPageChanged.Add(this, &WhatsNewView::PageChanged);
    SetupPages();
}

void WhatsNewView::SetupPages()
{
    for (size_t i = 0; i < _pages.size(); ++i) {
        // The list of pictures decides how many pages show: with 5 pages and 3 pictures, the last
        // 2 are switched off.
        bool const hasPicture = i < _pageSprites.size();
        _pages[i]->GetNode()->SetActive(hasPicture);
        if (hasPicture)
            _pages[i]->Setup(Format::Text("WhatsNew_{0}_Page_{1}_Title", _appVersion, i + 1),
                Format::Text("WhatsNew_{0}_Page_{1}_Content", _appVersion, i + 1), _pageSprites[i]);
    }
    // The pager counts its pages only after they have been switched on or off above.
    _pager->RefreshPageCount();
    _pager->SetPage(0);
    // Called directly, so the label is set even if the pager was on page 0 already and reports no
    // change.
    PageChanged(0, 0, _pager->PageCount());
}

void WhatsNewView::PageChanged(int /*lastPage*/, int newPage, int pageCount)
{
    // Of 3 pages, 0 and 1 say "Next" and 2 says "Close". A single page, or none, says "Close".
    _nextText->SetTerm(newPage < pageCount - 1 ? "Next" : "Close");
}

void WhatsNewView::OnClick_Next()
{
    if (_pager->IsLastPage())
        Router::PreviousOrDefault();
    else
        _pager->NextPage();
}

void WhatsNewView::OnClick_Skip() { Router::PreviousOrDefault(); }

void WhatsNewView::OnClose(bool /*isRoutingBack*/)
{
    _pager->OnPageChanged.Remove(this, &WhatsNewView::PageChanged);
    // Next on the last page and Skip both just leave through the router, so the queue is told
    // here, once for either way out.
    Shell::ActionQueue::ActionFinished(Shell::ActionQueue::WhatsNew);
}

MemberTable const& WhatsNewView::Members()
{
    static auto const table = MemberTable::Of<WhatsNewView, ViewBase>({
        Field<&WhatsNewView::_nextText>(),
        Field<&WhatsNewView::_pager>(),
        Field<&WhatsNewView::_appVersion>(),
        Field<&WhatsNewView::_pages>(),
        Field<&WhatsNewView::_pageSprites>(),
        Handler<&WhatsNewView::OnClick_Next>(),
        Handler<&WhatsNewView::OnClick_Skip>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<WhatsNewPage>("WhatsNewPage"),
    Stage::ComponentType::Add<WhatsNewView>("WhatsNewView"),
};

}
