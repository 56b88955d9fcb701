#pragma once

#include <string>
#include <vector>

#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Text/Label.h"

// Small looping animations, which run while their node is active.
namespace Lark::Stage {

class Rotator : public Component {
public:
    static MemberTable const& Members();

    float RotationSpeed = 0; // Degrees per second, clockwise.

protected:
    void OnUpdate() override;
};

// Fills and empties its node's image.
class SpriteFillPulse : public Component {
public:
    static MemberTable const& Members();

    float FillTime = 2; // Half-waves per second.
    float MinFill = 0.1f;
    float MaxFill = 0.9f;

protected:
    void OnCreate() override { _image = GetNode()->GetOrAddComponent<Image>(); }
    void OnUpdate() override;

private:
    Handle<Image> _image;
};

// Grows and shrinks its node.
class SpriteScalePulse : public Component {
public:
    static MemberTable const& Members();

    float PulseTime = 2; // Half-waves per second.
    float MinSize = 0.1f;
    float MaxSize = 1;

protected:
    void OnUpdate() override;
};

// Moves its node from side to side.
class SwingAnimation : public Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override { _initialPos = GetNode()->AnchoredPosition(); }
    void OnEnable() override;
    void OnUpdate() override;

private:
    float _movespeed = 1; // Units per frame.
    float _min = 0;
    float _max = 0;
    bool _resetOnEnable = false;
    Vec2 _initialPos;
    int _direction = 1;
};

// Shows texts in turn on its node's label.
class TextAnimator : public Component {
public:
    static MemberTable const& Members();

    // Begins with the second text after the delay; the caller shows the first.
    void Setup(std::vector<std::string> values);

protected:
    void OnCreate() override { _text = GetComponent<Label>(); }
    void OnUpdate() override;

private:
    Handle<Label> _text;
    float _delay = 0; // Seconds.
    std::vector<std::string> _textValues;
    float _deltaTime = 0;
    std::size_t _currIndex = 0;
};

// Makes a bar at the top lower while the content below it is scrolled.
class TopBarHeightController : public Component {
public:
    static MemberTable const& Members();

protected:
    void OnUpdate() override;

private:
    Handle<Canvas> _parentCanvas;
    Handle<Node> _topBarRect;
    Handle<Node> _scrollViewRect;
    Handle<Node> _contentRect;
    float _maxHeight = 215;
    float _minHeight = 25;
    float _scrollMinHeightOffSet = 215; // Of the scroll view's upper edge, for a bar without height...
    float _scrollMaxHeightOffSet = 405; // ...and for the whole bar.
};

}
