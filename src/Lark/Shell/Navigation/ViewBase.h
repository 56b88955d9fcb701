#pragma once

#include <functional>
#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {

class Canvas;
class PointerReceiver;

}

namespace Lark::Shell {

enum class BottomBarType { None = 0, Social = 10, Statistics = 20, Game = 30 };
EnumNames const& NamesOf(BottomBarType);

// Base class of all screens that have a route. Each template has one instance for the lifetime of the application: it
// is hidden rather than destroyed, and its updates and routines keep running while another view is open. See
// docs/screens.md.
class ViewBase : public Stage::Component {
public:
    struct StatusBarSettings {
        bool Show = true; // The view begins below the strip of the status bar; otherwise at the screen's edge.
        Stage::Color Color = Stage::Color::Black();
        bool WhiteStatusBarIcons = false;

        static MemberTable const& Members();
    };
    struct SafeAreaSettings {
        bool ForceShow = false; // Keeps the lower edge free without a bottom bar too.
        Stage::Color Color = Stage::Color::Clear(); // Clear takes the colour of the status bar.

        static MemberTable const& Members();
    };
    struct ViewProperties {
        Shell::BottomBarType BottomBarType{};
        bool History = true; // Whether going back can return to this view.
        bool DisableFPSLimit = false;

        static MemberTable const& Members();
    };

    // Set by the template.
    StatusBarSettings StatusBar;
    SafeAreaSettings SafeArea;
    ViewProperties Properties;

    // What it was last opened with.
    Shell::ViewContext const& ViewContext() const { return _viewContext; }
    // True between opening and closing.
    bool ShouldUpdate() const { return _shouldUpdate; }

    static MemberTable const& Members();

protected:
    // isPrevious and isRoutingBack are true when going back. The view is shown after OnOpen returns. Exceptions from
    // these callbacks are reported, and the view is still opened or closed.
    virtual void OnPreOpen(Shell::ViewContext const& /*context*/) {}
    virtual void OnOpen(Shell::ViewContext const& /*context*/, bool /*isPrevious*/) {}
    virtual void OnPreClose() {}
    virtual void OnClose(bool /*isRoutingBack*/) {}
    // Called while the view is open. Its terms are already updated; reopening it refreshes the texts set by code.
    virtual void OnLanguageChanged() { OnOpen(_viewContext, true); }

    // For OnOpen: whether the user's input begins anew. Else they have come back to this very page, which keeps what they
    // have entered, whatever led them away. So no page empties its fields when it closes.
    bool BeginsAnew();

    // Derived views that have these call the base's as well.
    void OnCreate() override;

    // For OnCreate. After one of these happenings an open view reloads soon, once for several; a closed one when the user
    // comes back to it. An opening in any other way loads what it shows.
    void ReloadAfter(std::vector<Happening> happenings, std::function<void()> reload);
    void MarkOutdated(); // Reloads it in the same way for another reason.

private:
    friend class RouteViewController;

    void Open(Shell::ViewContext const& context, bool isPrevious);
    Task<> ReloadSoon();
    void PreOpen(Shell::ViewContext const& context);
    void PreClose();
    void ToggleComponents(bool isActive);

    // Of a page in the history. A view may be open for several.
    struct Place {
        int Depth = 0;
        decltype(Shell::ViewContext::RouteParams) RouteParams;

        bool operator==(Place const&) const = default;
    };

    Shell::ViewContext _viewContext;
    Place _begun; // Whose input the view holds.
    bool _isReturn = false;
    bool _shouldUpdate = false;
    bool _isOutdated = false;
    std::function<void()> _reload;
    Subscription _happenings;
    Stage::LatestLoad _reloading{this};
    Handle<Stage::Canvas> _canvas;
    Handle<Stage::PointerReceiver> _pointerReceiver;
    std::vector<Handle<Stage::Node>> _componentsToSetStateByViewState;
    std::vector<Handle<Stage::Node>> _objectsToForceActivateOnOpen;
};

// For components of a view that need to know when it is shown and hidden.
class ICanvasListener {
public:
    virtual ~ICanvasListener() = default;
    virtual void OnCanvasOpen() = 0;
    virtual void OnCanvasClose() = 0;
};

}
