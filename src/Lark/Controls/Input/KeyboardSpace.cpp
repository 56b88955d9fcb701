#include <utility>

#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Input.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::DisplayManager;

// Ends a sheet with text fields. It is as high as the on-screen keyboard, and so keeps the fields above it.
class KeyboardSpace final : public Component {
    void OnEnable() override { Fit(); }

    // A press on another field or a button closes the keyboard. The sheet waits, so that the tap isn't lost.
    void OnUpdate() override
    {
        if (!GetScene().GetInput().IsHeld())
            Fit();
    }

    void Fit()
    {
        auto const canvas = GetNode()->GetComponentInParent<Canvas>();
        auto const height = canvas ? DisplayManager::KeyboardHeight() / canvas->PixelsPerUnit() : 0;
        if (std::exchange(_height, height) != height)
            GetNode()->GetOrAddComponent<LayoutElement>()->SetGiven(1, height);
    }

    float _height = -1;
};

static auto const Registered = ComponentType::Add<KeyboardSpace>("KeyboardSpace");

}
