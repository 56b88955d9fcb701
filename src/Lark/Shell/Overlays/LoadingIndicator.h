#pragma once

#include <optional>
#include <vector>

#include "Stage/Component.h"
#include "Stage/Geometry.h"

namespace Lark::Stage {

class Canvas;
class PointerReceiver;

}

namespace Lark::Shell {

class ViewBase;

// The application's single loading overlay. It is shown while at least one owner is registered:
//
//     LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
//     auto const result = co_await ...;
//
// Show and Hide are for what begins and ends in different functions. An owner that is destroyed counts as hidden.
class LoadingIndicator : public Stage::Component {
public:
    static constexpr float DefaultGracePeriod = 0.5f;

    static MemberTable const& Members();

    struct Options {
        bool ForceShow = false; // Appears only after the grace period, so that quick work shows nothing.
        bool PreventInput = false; // At once, until the last owner has gone.
        bool ShowSpinner = true;
        bool ShowBackground = true; // A plate behind the spinner.
        std::optional<Stage::Vec2> CustomAnchorMin; // Of the spinner.
        std::optional<Stage::Vec2> CustomAnchorMax;
        std::optional<Stage::Vec2> CustomAnchorPivot;
    };

    // Registered for as long as it lives, however its coroutine ends.
    class [[nodiscard]] Scope : public Trackable {
    public:
        Scope() { Show(this); }
        explicit Scope(Options const& options) { Show(this, options); }
        Scope(Scope const&) = delete;
        Scope& operator=(Scope const&) = delete;
        ~Scope() { Hide(this); }
    };

    static void Show(Trackable const* registeredObject, Options const& options);
    static void Show(Trackable const* registeredObject) { Show(registeredObject, {}); }
    static void Hide(Trackable const* registeredObject);
    // For callers that report their loading state repeatedly.
    static void HandleLoadingStateChange(
        Trackable const* registeredObject, bool isLoading, bool forceShow = false, bool preventInput = false);

    // The golfer has gone back from that page, and waits for nothing there any more.
    static void HideFor(ViewBase const* page);

    static bool IsVisible();

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    struct Owner {
        Trackable const* Object;
        Watch Life;
        Handle<ViewBase> Page; // That was open then.
    };

    static LoadingIndicator* Instance();
    void UpdateUI(
        bool isEnabled, std::optional<bool> preventInput, bool showSpinner, std::optional<bool> showBackground);
    void PlaceSpinner(Options const& options);

    Handle<Stage::Canvas> _canvas; // Enabled while it shows.
    Handle<Stage::PointerReceiver> _raycaster; // Enabled while it takes all touches.
    Handle<Stage::Node> _spinner;
    Options _ownPlace; // Of the spinner in the template.

    static inline Handle<LoadingIndicator> _i;
    static inline double _targetStartTime = -1; // When it may appear; negative if it isn't scheduled.
    static inline std::vector<Owner> _registeredObjects;
};

}
