#pragma once

#include "Stage/Follower.h"
#include "Stage/Geometry.h"

namespace Lark::Stage {

class Graphic;
class Image;

}

// Nodes that follow another one, or the shape of a picture.
namespace Lark::Controls {

// Takes the place and the size of another node, wherever both are in the tree.
class MatchRectTransform : public Stage::Follower {
public:
    static MemberTable const& Members();

private:
    void Follow() override;

    Handle<Stage::Node> _rectTransform; // The node that is moved.
    Handle<Stage::Node> _target;
    Stage::Vec2 _offset; // Of the place...
    Stage::Vec2 _sizeOffset; // ...and of the size.
    bool _useWorldPos = false;
};

// Takes the width or the height of another node.
class MatchRectTransformDimensions : public Stage::Follower {
public:
    static MemberTable const& Members();

private:
    void Follow() override;

    Handle<Stage::Node> _rectTransform;
    Handle<Stage::Node> _target;
    bool _xAxis = false;
    bool _yAxis = false;
    Stage::Vec2 _offset;
    bool _matchAnchor = false;
};

// Stays at the height of another node on the screen.
class MatchYPosition : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnUpdate() override;

private:
    Handle<Stage::Node> _target;
};

// Sizes a picture, keeping its aspect ratio, so that it fits its frame at any rotation: its diagonal equals the frame's
// shorter side.
class FitTextureInRect : public Stage::Follower {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;

private:
    void Follow() override;

    Handle<Stage::Graphic> _graphic; // Defaults to this node's.
    Handle<Stage::Node> _imageRect; // The same.
    Handle<Stage::Node> _fittingRect;
    float _fitPercentage = 1;
    Stage::Vec2 _fittedPixels;
    Stage::Vec2 _fittedFrame;
};

// Shows its image several times side by side, or one above the other.
class TiledIcon : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    bool _tileHorizontally = true;
    int _tileCount = 1;
};

// Larger corners for a higher picture, or smaller ones.
class InterpolatePixelsPerUnitMultiplierWithHeight : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override { OnRectChanged(); }
    void OnRectChanged() override;

private:
    Handle<Stage::Node> _rect;
    Handle<Stage::Image> _image;
    float _minHeight = 0;
    float _maxHeight = 0;
    float _minValue = 0;
    float _maxValue = 0;
};

}
