#pragma once

#include "Stage/Component.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Color.h"

#include <vector>

namespace Lark::Stage {

// Looks at a part of the world from its node's place. World points are pixels of the screen, so the main camera, which
// sees the whole screen, maps them to themselves.
class Camera : public Component {
public:
    static MemberTable const& Members();

    // The one called "Main Camera", else the first enabled one; none when there is none. Looked for anew every time.
    static Camera* Main();
    static std::vector<Camera*> All(); // Enabled ones, by depth.

    float Depth = 0;
    // Half the height that it sees. 0 sees the whole screen, whatever its node's place is.
    float OrthographicSize = 0;
    float Aspect = 0; // Width by height of what it sees; 0 = that of its target.
    Color Background = Color::Clear();
    Handle<Node> Only; // Sees nothing but this node and what is below it.
    TexturePtr Target; // For Render.

    Rect SeenWorld() const;
    Vec2 WorldToScreen(Vec2 world) const;
    Vec2 ScreenToWorld(Vec2 screen) const;
    Vec2 WorldToViewport(Vec2 world) const; // 0 to 1 within what it sees.

    // Draws into the target now. Pending layout and changes are applied first. Nothing without a renderer or a target.
    void Render();

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Reading what was drawn.
namespace ScreenCapture {

// A rectangle of the screen, in pixels from its lower left corner. None when a part of it lies outside, or when
// nothing can be drawn.
TexturePtr Take(Scene& scene, Rect const& pixels);
TexturePtr Take(Node* node); // The box around it.
// A rectangle of a picture that was drawn into.
TexturePtr Read(Texture& target, Rect const& pixels);
// Smoothly to another size.
TexturePtr Resize(Texture const& picture, int width, int height);

}

}
