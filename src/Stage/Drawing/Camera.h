#pragma once

#include "Stage/Component.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Color.h"

#include <vector>

namespace Lark::Stage {

// Views a part of the world from its node's position. World coordinates are screen pixels, so for the main camera,
// which sees the whole screen, the mapping is the identity.
class Camera : public Component {
public:
    static MemberTable const& Members();

    // The one called "Main Camera", else the first enabled one; null when there is none. Looked for again every time.
    static Camera* Main();
    static std::vector<Camera*> All(); // Enabled ones, by depth.

    float Depth = 0;
    // Half the height that it sees. 0 sees the whole screen, whatever its node's place is.
    float OrthographicSize = 0;
    float Aspect = 0; // Width / height of the view; 0 uses the target's.
    Color Background = Color::Clear();
    Handle<Node> Only; // Sees nothing but this node and what is below it.
    TexturePtr Target; // For Render.

    Rect SeenWorld() const;
    Vec2 WorldToScreen(Vec2 world) const;
    Vec2 WorldToViewport(Vec2 world) const; // 0 to 1 within what it sees.

    // Draws into the target now. Pending layout and changes are applied first. Nothing without a renderer or a target.
    void Render();

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Screenshots, and reading pixels back from the GPU.
namespace ScreenCapture {

// A rectangle of the screen, in pixels from its lower left corner. Null when a part of it lies outside, or when nothing
// can be drawn.
TexturePtr Take(Scene& scene, Rect const& pixels);
TexturePtr Take(Node* node); // The box around it.
// A rectangle of a picture that was drawn into.
TexturePtr Read(Texture& target, Rect const& pixels);
// Smoothly to another size.
TexturePtr Resize(Texture const& picture, int width, int height);

}

}
