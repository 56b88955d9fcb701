#pragma once

#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Controls {

class UIPagingComponent;

}

namespace Lark::Stage {

class Image;
class Label;

}

namespace Lark::Home {

class WhatsNewPage : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string const& titleTerm, std::string const& contentTerm, std::string const& sprite);

private:
    Handle<Stage::Image> _image;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _content;
    bool _metricAndImperialSprites = false; // The picture shows distances.
    std::string _metricSprite;
    std::string _imperialSprite;
};

// What an update has brought, a page each.
class WhatsNewView : public Shell::ViewBase {
public:
    static MemberTable const& Members();

    void OnClick_Next();
    void OnClick_Skip();

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

private:
    void SetupPages();
    void PageChanged(int lastPage, int newPage, int pageCount);

    Handle<Stage::Label> _nextText;
    Handle<Controls::UIPagingComponent> _pager;
    std::string _appVersion; // Its texts are "WhatsNew_{version}_Page_1_Title" and so on.
    std::vector<Handle<WhatsNewPage>> _pages;
    std::vector<std::string> _pageSprites; // Names of pictures. Pages without one don't show.
};

}
