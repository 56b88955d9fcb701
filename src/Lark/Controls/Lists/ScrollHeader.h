#pragma once

#include <string>
#include <vector>

#include "Core/Record.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"
#include "Stage/Tween.h"

namespace Lark::Controls {

// A part of a header by its role.
enum class SwatchType { None, HeaderImage, HeaderButtonBg, HeaderButtonIcon, StatusText, Dimmer };
EnumNames const& NamesOf(SwatchType);

// A header's two styles: at the top of its page, and when scrolled. It has its own template, so that several headers
// can share it: _swatches="Controls/ScrollHeaderSwatch".
class ScrollHeaderSwatch : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Swatch {
        SwatchType swatchType = SwatchType::None;
        Stage::Color start;
        Stage::Color end;

        static MemberTable const& Members();
    };
    Swatch const* Find(SwatchType type) const;

    float _threshold = 0; // How far the content is scrolled when the second look is complete.
    Stage::AnimationCurve _curve;
    float _scaleChange = 1;
    float _posChange = 0;
    std::vector<Swatch> _swatches;
};

// Blends a header between its two looks as the scroll view on its node is scrolled.
class ScrollHeader : public Stage::Component {
public:
    static MemberTable const& Members();

    // A graphic that changes its colour.
    struct GraphicItem {
        std::string name;
        bool useCurve = false;
        Handle<Stage::Graphic> graphic;
        SwatchType swatchType = SwatchType::None;

        static MemberTable const& Members();
    };
    // A node that shrinks, or moves up or down.
    struct GraphicsTransform {
        enum class Modification { Scale, PositionY };

        std::string name;
        bool useCurve = false;
        Handle<Stage::Node> trs;
        Modification modification = Modification::Scale;
        Stage::Vec2 _originalPos;
        Stage::Vec3 _originalScale;

        static MemberTable const& Members();
    };

    void OnScrollChange();

protected:
    void OnStart() override;

private:
    Handle<ScrollHeaderSwatch> _swatches;
    std::vector<GraphicItem> _gfxs;
    std::vector<GraphicsTransform> _gfxScale;
};
EnumNames const& NamesOf(ScrollHeader::GraphicsTransform::Modification);

}
