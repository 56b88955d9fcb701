#pragma once

#include "Stage/Drawing/Graphic.h"
#include "Stage/Drawing/Sprite.h"
#include "Stage/Layout/Layout.h"

namespace Lark::Stage {

enum class ImageType { Simple, Sliced, Tiled, Filled };
EnumNames const& NamesOf(ImageType);
enum class FillMethod { Horizontal, Vertical, Radial };
EnumNames const& NamesOf(FillMethod);

// A picture. Without one it is a plain rectangle of its colour.
class Image : public Graphic, public LayoutSource {
public:
    static MemberTable const& Members();

    SpritePtr const& GetSprite() const { return _sprite; }
    void SetSprite(SpritePtr sprite);
    void SetPicture(std::string_view name) { SetSprite(Sprites::Load(name)); }

    ImageType Type() const { return _type; }
    void SetType(ImageType type);
    bool PreservesAspect() const { return _preservesAspect; }
    void SetPreserveAspect(bool preservesAspect); // Simple pictures only.
    float PixelsPerUnitMultiplier() const { return _multiplier; }
    void SetPixelsPerUnitMultiplier(float multiplier); // Above 1 makes borders and tiles smaller.
    float Radius() const { return _radius; }
    void SetRadius(float radius); // Rounded corners, for simple pictures and plain ones.

    // Filled pictures show a fraction of themselves. Radial ones start at the top and go clockwise unless told
    // otherwise.
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount); // Clamped to 0..1.
    void SetFill(FillMethod method, bool isReversed = false, float startDegrees = 0);
    FillMethod GetFillMethod() const { return _fillMethod; }
    void SetFillMethod(FillMethod method) { SetFill(method, _isFillReversed, _fillStart); }

    void SetNativeSize();

    LayoutSize Sizes(int axis) const override;

protected:
    void BuildMesh(Mesh& mesh, float pixelsPerUnit) override;

private:
    SpritePtr _sprite;
    ImageType _type = ImageType::Simple;
    bool _preservesAspect = false;
    float _multiplier = 1;
    float _radius = 0;
    float _fillAmount = 1;
    FillMethod _fillMethod = FillMethod::Radial;
    bool _isFillReversed = false;
    float _fillStart = 0;
};

// A whole texture, for pictures that come and go: photos, captures, maps. Without one it is a plain rectangle.
class RawImage : public Graphic {
public:
    static MemberTable const& Members();

    TexturePtr const& GetTexture() const { return _texture; }
    void SetTexture(TexturePtr texture);
    // The part that is shown, in fractions of the texture; the origin is its LOWER left corner.
    Rect const& UvRect() const { return _uvRect; }
    void SetUvRect(Rect const& uvRect);
    float Radius() const { return _radius; }
    void SetRadius(float radius);

protected:
    void BuildMesh(Mesh& mesh, float pixelsPerUnit) override;

private:
    TexturePtr _texture;
    Rect _uvRect{0, 0, 1, 1};
    float _radius = 0;
};

}
