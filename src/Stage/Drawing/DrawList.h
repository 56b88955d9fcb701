#pragma once

#include "Stage/Drawing/Mesh.h"
#include "Stage/Geometry.h"

#include <cstdint>
#include <vector>

namespace Lark::Stage {

class Canvas;
class Graphic;
class Node;
class Scene;

// What is drawn into a picture: a part of the world.
struct View {
    Rect World;           // In pixels of the screen, like all world places.
    int Width = 0;        // Of the picture.
    int Height = 0;
    Node* Only = nullptr; // Draws nothing but this node and what is below it.

    static View WholeScreen(Scene const& scene);
};

// The visible scene as batches of triangles, in drawing order. It is reused, so that a frame allocates nothing.
class DrawList {
public:
    struct Vertex {
        float X, Y; // Pixels of the picture, from its upper left corner.
        Color32 Color; // Premultiplied.
        float U, V;
    };
    struct PixelRect {
        int X = 0, Y = 0, Width = 0, Height = 0;
        friend bool operator==(PixelRect const&, PixelRect const&) = default;
    };
    struct Command {
        enum class Kind {
            Triangles,
            BeginMask, // What follows goes to a picture of its own, as large as Clip...
            EndMask,   // ...whose corners are then rounded, before it is drawn at its place.
        };
        Kind What = Kind::Triangles;
        Texture* Picture = nullptr;
        uint32_t FirstIndex = 0;
        uint32_t IndexCount = 0;
        PixelRect Clip;
        PixelRect OuterClip; // EndMask: of the surroundings.
        float Radius = 0;
    };

    void Build(Scene& scene, View const& view);

    std::vector<Vertex> Vertices;
    std::vector<int> Indices;
    std::vector<Command> Commands;

private:
    struct State {
        float Alpha = 1;
        PixelRect Clip;
        Vec2 Origin; // Of the picture that is drawn to.
    };
    // A canvas with an order of its own, and the commands that draw it.
    struct Layer {
        Node* Root;
        float Alpha;
        int Order;
        int Sequence;
        std::size_t FirstCommand = 0;
        std::size_t EndCommand = 0;
    };

    void Visit(Node& node, State const& state, bool isLayerRoot);
    void Add(Graphic& graphic, State const& state);
    Affine ToPicture(Affine const& world, Vec2 origin) const;
    PixelRect ToPixels(Node const& node, Rect const& local, Vec2 origin) const;

    View _view;
    float _scale = 1;
    float _pixelsPerUnit = 1;
    std::size_t _layerStart = 0; // Calls are not joined across layers, which may be drawn in another order.
    std::vector<Layer> _layers;
    std::vector<Command> _sorted;
};

}
