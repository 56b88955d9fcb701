#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::DisplayManager;

// Ends a sheet with text fields. It is as high as the on-screen keyboard, and so keeps the fields above it.
class KeyboardSpace final : public Component {
    void OnEnable() override
    {
        _keyboardChange = DisplayManager::OnKeyboardChanged.Add([this] { Fit(); });
        Fit();
    }

    void OnDisable() override { _keyboardChange.End(); }

    void Fit()
    {
        auto const canvas = GetNode()->GetComponentInParent<Canvas>();
        auto const height = canvas ? DisplayManager::KeyboardHeight() / canvas->PixelsPerUnit() : 0;
        GetNode()->GetOrAddComponent<LayoutElement>()->SetGiven(1, height);
    }

    Subscription _keyboardChange;
};

static auto const Registered = ComponentType::Add<KeyboardSpace>("KeyboardSpace");

}
