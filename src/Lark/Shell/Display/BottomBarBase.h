#pragma once

#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Shell {

// Base class of the tab bars at the lower edge, which are in resources/UI/Shell/AppCanvas.xml. A bar is opened again for each
// view that names its type, so that it can highlight that view's tab.
class BottomBarBase : public Stage::Component {
public:
    virtual void Open(std::string const& viewUri, ViewContext const& context) = 0;
    virtual void Close() = 0;
    virtual BottomBarType Type() const = 0;
    virtual float Height() const { return GetNode()->Height(); }
};

}
