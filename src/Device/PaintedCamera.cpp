// The camera of a machine that has none: it sees a golf course, and from the front a golfer who holds the phone.
#include <algorithm>
#include <cmath>

#include "Core/MainLoop.h"
#include "Device/Camera.h"

namespace Lark::Device {

namespace {

// Channels run from 0 to 255, as floats so that mixing doesn't round.
struct Colour {
    float Red, Green, Blue;
};

// A share of 0 gives a, 1 gives b. It isn't clamped here.
constexpr Colour Mix(Colour const& a, Colour const& b, float share)
{
    return {a.Red + (b.Red - a.Red) * share, a.Green + (b.Green - a.Green) * share, a.Blue + (b.Blue - a.Blue) * share};
}

// Red is in the high byte: 0x9fd3e6 gives 159, 211, 230.
constexpr Colour Rgb(uint32_t code) { return {float(code >> 16 & 255), float(code >> 8 & 255), float(code & 255)}; }

// Paints on a field of 3 by 4, whose upper left corner is 0, 0.
class Painter {
public:
    // The scale is pixels per unit: 240 for a width of 720, 480 for 1440. So one set of
    // coordinates serves both sizes. The frame must outlive the painter.
    explicit Painter(CameraFrame& frame) : _frame(frame), _scale(float(frame.Width) / 3) {}

    // Distance answers how far a point lies outside the shape; inside it is negative.
    template<typename Distance>
    void Fill(float left, float top, float right, float bottom, Colour const& colour, Distance const& distance)
    {
        // Clamping to the frame lets shapes reach beyond its edges.
        auto const toPixel = [this](float place, int end) { return std::clamp(int(place * _scale), 0, end); };
        // One pixel more than the shape, for its soft edge.
        auto const endX = toPixel(right + 1 / _scale, _frame.Width);
        auto const endY = toPixel(bottom + 1 / _scale, _frame.Height);
        for (int y = toPixel(top, _frame.Height); y < endY; ++y) {
            auto pixel = _frame.Pixels.data() + std::ptrdiff_t(y) * _frame.Width;
            for (int x = toPixel(left, _frame.Width); x < endX; ++x) {
                // Measures at the pixel's centre and turns the distance into pixels, which smooths
                // the edge: half a pixel outside gives 0, on the edge 0.5, half a pixel inside 1.
                // At a scale of 240, a point 0.001 outside is 0.24 pixels away and is covered by
                // 0.26.
                auto const covered = 0.5f - distance((float(x) + 0.5f) / _scale, (float(y) + 0.5f) / _scale) * _scale;
                if (covered > 0)
                    pixel[x] = Blend(pixel[x], colour, std::min(covered, 1.f));
            }
        }
    }
    void Sky(Colour const& top, Colour const& bottom)
    {
        for (int y = 0; y < _frame.Height; ++y) {
            // The gradient ends two units down: with a scale of 240, row 240 is an even mix and
            // from row 480 on it is all bottom colour.
            auto const share = std::min(1.f, float(y) / _scale / 2);
            std::fill_n(_frame.Pixels.begin() + std::ptrdiff_t(y) * _frame.Width, _frame.Width,
                Blend(0, Mix(top, bottom, share), 1));
        }
    }
    void Ellipse(float x, float y, float radiusX, float radiusY, Colour const& colour)
    {
        Fill(x - radiusX, y - radiusY, x + radiusX, y + radiusY, colour, [=](float atX, float atY) {
            // Exact for circles. In a flat ellipse it is right along the short axis but too small
            // along the long one, so the edge is softer at the far ends.
            return (std::hypot((atX - x) / radiusX, (atY - y) / radiusY) - 1) * std::min(radiusX, radiusY);
        });
    }
    void Box(float left, float top, float right, float bottom, Colour const& colour)
    {
        // The largest of the four signed distances counts; it is negative only when the point is
        // inside all sides.
        Fill(left, top, right, bottom, colour,
            [=](float x, float y) { return std::max({left - x, x - right, top - y, y - bottom}); });
    }
    // Waves around a height, down to the lower edge.
    void Hills(float height, float waviness, float phase, Colour const& colour)
    {
        // y grows downwards, so points below the wave are negative and get filled. The wave never
        // rises above height - waviness, where the painted area starts.
        Fill(0, height - waviness, 3, 4, colour,
            [=](float x, float y) { return height + waviness * std::sin(x * 1.7f + phase) - y; });
    }

private:
    // Pixels hold red in the lowest byte, unlike the codes for Rgb, and are always opaque:
    // 0xe8112d at a share of 1 becomes 0xff2d11e8. The share must lie between 0 and 1, or a
    // channel could spill into its neighbour.
    static uint32_t Blend(uint32_t below, Colour const& colour, float share)
    {
        auto const mix = [share](
                             uint32_t from, float to) { return uint32_t(float(from) + (to - float(from)) * share); };
        return mix(below & 255, colour.Red) | mix(below >> 8 & 255, colour.Green) << 8
            | mix(below >> 16 & 255, colour.Blue) << 16 | 0xff000000;
    }

    CameraFrame& _frame;
    float _scale;
};

// Paints from back to front. It must come before anything else in a frame, since the sky
// overwrites every pixel.
void PaintCourse(Painter& painter)
{
    painter.Sky(Rgb(0x9fd3e6), Rgb(0xf6efdc));
    painter.Ellipse(2.2f, 1.1f, 0.28f, 0.28f, Rgb(0xfff6d2));
    painter.Hills(1.75f, 0.14f, 0.4f, Rgb(0xa9cfae));
    painter.Hills(2.0f, 0.1f, 2.6f, Rgb(0x7ab886));
    // The heights vary with x by a sine, so they look irregular yet are the same in each picture.
    // The last hills cover the lower ends.
    for (float const x : {0.05f, 0.32f, 0.6f, 2.75f, 3.0f})
        painter.Ellipse(x, 1.95f, 0.24f, 0.3f + 0.08f * std::sin(x * 9), Rgb(0x2f7d4f));
    painter.Hills(2.15f, 0.04f, 1, Rgb(0x3f9a5b));
}

void PaintClouds(Painter& painter, float time)
{
    for (int i = 0; i < 3; ++i) {
        // At time 0 the clouds are at -0.6, 0.8 and 2.2. They drift 0.03 units a second and wrap
        // after 4.2, three times their spacing. The jump from 3.6 to -0.6 happens out of sight, as
        // a cloud reaches only 0.3 to either side.
        auto const x = std::fmod(float(i) * 1.4f + time * 0.03f, 4.2f) - 0.6f;
        auto const y = 0.45f + 0.22f * float(i);
        painter.Ellipse(x, y, 0.3f, 0.07f, Rgb(0xfdfdfa));
        painter.Ellipse(x + 0.08f, y - 0.06f, 0.15f, 0.09f, Rgb(0xfdfdfa));
    }
}

void PaintGreen(Painter& painter, float time)
{
    painter.Ellipse(1.5f, 3.05f, 1.3f, 0.5f, Rgb(0x57b46f));
    painter.Ellipse(1.5f, 3.05f, 1.15f, 0.42f, Rgb(0x74c988));
    painter.Ellipse(1.7f, 3.0f, 0.07f, 0.025f, Rgb(0x12231a));
    painter.Ellipse(1.05f, 3.2f, 0.045f, 0.045f, Rgb(0xffffff));
    constexpr float Pole = 1.7f;
    constexpr float Top = 1.3f;
    // The cloth waves more the further it is from the pole.
    painter.Fill(Pole, Top - 0.1f, Pole + 0.62f, Top + 0.5f, Rgb(0xe8112d), [=](float x, float y) {
        auto const out = x - Pole;
        auto const middle = Top + 0.2f + 0.1f * out * std::sin(out * 9 - time * 5);
        // Half the cloth's height shrinks from 0.19 at the pole to 0.132 at its free end, 0.58
        // away. The left side has no term here; the bounds given to Fill cut it off at the pole.
        return std::max(std::fabs(y - middle) - 0.19f + out * 0.1f, out - 0.58f);
    });
    // Painted after the cloth to cover its straight edge.
    painter.Box(Pole - 0.015f, Top - 0.02f, Pole + 0.015f, 3.0f, Rgb(0xffffff));
}

// The order of the layers matters: the face leaves only a rim of the hair visible, and the cap
// then hides the top of both. Nearly everything hangs on x, so the head sways as one, while the
// body follows by half.
void PaintGolfer(Painter& painter, float time)
{
    auto const sway = 0.02f * std::sin(time * 0.9f);
    auto const x = 1.5f + sway;
    auto const breath = 0.012f * std::sin(time * 1.6f);
    auto const skin = Rgb(0xe9b48f);
    auto const shade = Rgb(0xd39a75);
    auto const cap = Rgb(0xfbfbf8);
    painter.Ellipse(1.5f + sway / 2, 4.15f - breath, 1.25f, 1.05f, Rgb(0x087a45));
    painter.Box(x - 0.2f, 2.75f, x + 0.2f, 3.2f, shade);
    painter.Ellipse(x, 3.2f, 0.26f, 0.12f, shade);
    painter.Ellipse(x, 2.0f, 0.66f, 0.78f, Rgb(0x5b3a24)); // Hair
    painter.Ellipse(x, 2.2f, 0.58f, 0.74f, skin);
    painter.Ellipse(x - 0.58f, 2.2f, 0.08f, 0.13f, shade);
    painter.Ellipse(x + 0.58f, 2.2f, 0.08f, 0.13f, shade);
    // The eyes close for 0.14 of every 3.7 seconds by becoming flat.
    bool const isBlinking = std::fmod(time, 3.7f) < 0.14f;
    for (float const side : {-0.22f, 0.22f}) {
        painter.Ellipse(x + side, 2.12f, 0.045f, isBlinking ? 0.008f : 0.06f, Rgb(0x26352d));
        painter.Ellipse(x + side, 1.98f, 0.1f, 0.02f, Rgb(0x5b3a24));
        painter.Ellipse(x + side * 1.6f, 2.42f, 0.1f, 0.07f, Rgb(0xe9a083));
    }
    painter.Ellipse(x, 2.3f, 0.05f, 0.07f, shade);
    painter.Fill(x - 0.25f, 2.45f, x + 0.25f, 2.72f, Rgb(0xffffff), [=](float atX, float atY) {
        // The maximum of two distances keeps what both shapes share: the part of the circle below
        // 2.5, down to 2.66.
        return std::max(std::hypot(atX - x, atY - 2.42f) - 0.24f, 2.5f - atY); // Smile
    });
    painter.Fill(x - 0.7f, 1.1f, x + 0.7f, 1.82f, cap, [=](float atX, float atY) {
        // The upper half of an ellipse, cut off at 1.78. The flat ellipse painted next hides the
        // cut.
        return std::max((std::hypot((atX - x) / 0.68f, (atY - 1.78f) / 0.66f) - 1) * 0.66f, atY - 1.78f);
    });
    painter.Ellipse(x, 1.8f, 0.74f, 0.09f, Rgb(0xdfe6df));
    painter.Ellipse(x, 1.48f, 0.1f, 0.1f, Rgb(0x087a45));
}

// Open paints the motionless course once into _still. NextFrame copies it and adds what moves,
// which spares repainting the background for each frame.
class PaintedCamera final : public Camera {
public:
    bool Open(CameraSide side) override
    {
        // A second Open is refused and leaves the side as it was; Close must come first.
        if (_isOpen)
            return false;
        _isOpen = true;
        _isFront = side == CameraSide::Front;
        // Makes the first frame due at once.
        _nextTime = 0;
        _still = MakeFrame(PreviewWidth);
        Painter painter(_still);
        PaintCourse(painter);
        return true;
    }
    void Close() override
    {
        _isOpen = false;
        // Frees the pixels, so a pointer from NextFrame mustn't be used after this.
        _still = _frame = {};
    }
    bool IsOpen() const override { return _isOpen; }

    // Null means closed or not yet due. The frame belongs to the camera, and the next one
    // overwrites it.
    CameraFrame const* NextFrame() override
    {
        auto const now = MainLoop::Now();
        if (!_isOpen || now < _nextTime)
            return nullptr;
        // Counted from now rather than from the last due time, so a late caller gets no burst of
        // frames to catch up.
        _nextTime = now + 1.0 / FramesPerSecond;
        _frame = _still;
        PaintMoving(_frame);
        return &_frame;
    }
    CameraFrame TakePhoto() override
    {
        // Painted anew at twice the preview's width instead of enlarged, and apart from _still and
        // _frame, so the preview isn't disturbed.
        auto photo = MakeFrame(PhotoWidth);
        Painter painter(photo);
        PaintCourse(painter);
        PaintMoving(photo);
        return photo;
    }

private:
    static constexpr int PreviewWidth = 720;
    static constexpr int PhotoWidth = 1440;
    static constexpr int FramesPerSecond = 12;

    static CameraFrame MakeFrame(int width)
    {
        // Keeps the painter's 3 by 4: 720 gives 960, and 1440 gives 1920.
        auto const height = width * 4 / 3;
        return {width, height, std::vector<uint32_t>(std::size_t(width) * std::size_t(height))};
    }
    void PaintMoving(CameraFrame& frame) const
    {
        Painter painter(frame);
        // The remainder is taken as a double, before narrowing; a float of a large time would be
        // too coarse for smooth motion.
        auto const time = float(std::fmod(MainLoop::Now(), 1000));
        PaintClouds(painter, time);
        if (_isFront)
            PaintGolfer(painter, time);
        else
            PaintGreen(painter, time);
    }

    bool _isOpen = false;
    bool _isFront = false;
    double _nextTime = 0;
    CameraFrame _still; // What doesn't move.
    CameraFrame _frame;
};

}

std::unique_ptr<Camera> Camera::CreatePainted() { return std::make_unique<PaintedCamera>(); }

}
