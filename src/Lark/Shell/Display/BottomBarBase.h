#pragma once

#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Shell {

// A row of places at the lower edge. It stands in resources/UI/AppCanvas.xml and is opened for the views that name its
// type, again for each of them, so that it can mark its tab.
class BottomBarBase : public Stage::Component {
public:
    virtual void Open(std::string const& viewUri, ViewContext const& context) = 0;
    virtual void Close() = 0;
    virtual BottomBarType Type() const = 0;
    virtual float Height() const { return GetNode()->Height(); }
};

}
