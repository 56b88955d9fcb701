#pragma once

#include <cstdint>

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class ListScrollRect;

}

namespace Lark::Media {

// A tab of a golfer's gallery.
class GallerySubView : public Stage::Component {
public:
    // Whenever the gallery opens. Without reInitialize, what has been loaded stays.
    virtual void Init(int64_t userId, bool userOwnMedia, bool reInitialize) = 0;
    virtual void OnOpen() = 0; // It has become the tab that shows.
    virtual void OnClose() {}
    virtual void Refresh() {} // A post has changed.
    virtual Controls::ListScrollRect& ScrollRect() = 0;

    Event<bool> OnViewDataReady; // Its list is up to date. True when that has nothing.
};

}
