/*
 * Turns the scroll offset of the content into a share between 0 and 1, and applies it to a
 * header's colours, scales and positions. The styles come from a separate swatch component, looked
 * up by role, while the header lists the graphics and nodes to change. On start it records each
 * node's resting position and scale, then subscribes to the scroll view. Every later update blends
 * from those recorded values, so the result depends on the offset alone and not on earlier
 * updates.
 */
#include "Lark/Controls/Lists/ScrollHeader.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

// Returns the first match, or null if the type has none. The pointer leads into _swatches, so it
// mustn't be kept across changes to that vector.
ScrollHeaderSwatch::Swatch const* ScrollHeaderSwatch::Find(SwatchType type) const
{
    auto const found = std::ranges::find(_swatches, type, &Swatch::swatchType);
    return found == _swatches.end() ? nullptr : &*found;
}

void ScrollHeader::OnStart()
{
    auto const view = GetComponent<ScrollView>();
    if (!view)
        return;
    view->OnValueChanged.Add(this, &ScrollHeader::OnScrollChange);
    // A missing swatch is only reported here; OnScrollChange then leaves that graphic's colour as
    // it is.
    for (auto const& item : _gfxs) {
        if (!_swatches->Find(item.swatchType))
            Log::Warning("No swatch assigned for " + item.name);
    }
    for (auto& item : _gfxScale) {
        if (!item.trs)
            continue;
        // Must happen before the first OnScrollChange, which computes every position and scale
        // from these two values.
        item._originalPos = item.trs->AnchoredPosition();
        item._originalScale = item.trs->LocalScale();
    }
    // Applies the look for the present offset, as the view may not report a change until it is
    // scrolled.
    OnScrollChange();
}

void ScrollHeader::OnScrollChange()
{
    auto const view = GetComponent<ScrollView>();
    auto const& looks = *_swatches;
    auto const scrolled = view->Content ? view->Content->AnchoredPosition().Y : 0;
    // With a threshold of 200, an offset of 50 gives 0.25, and pulling down past the top gives 0.
    // Without a threshold the look switches fully as soon as the offset is above 0, which also
    // avoids dividing by zero.
    auto const share = looks._threshold > 0 ? std::clamp(scrolled / looks._threshold, 0.f, 1.f) : scrolled > 0 ? 1 : 0;
    // An empty curve means linear. A curve that overshoots is cut to 0 to 1, so the blend stays
    // between both looks.
    auto const curved = looks._curve.IsEmpty() ? share : std::clamp(looks._curve.Evaluate(share), 0.f, 1.f);
    for (auto const& item : _gfxs) {
        auto const swatch = looks.Find(item.swatchType);
        if (swatch && item.graphic)
            item.graphic->SetColor(Lerp(swatch->start, swatch->end, item.useCurve ? curved : share));
    }
    for (auto const& item : _gfxScale) {
        if (!item.trs)
            continue;
        auto const ratio = item.useCurve ? curved : share;
        // The position change is an offset, but the scale change is the final scale itself: from
        // an original 2 with _scaleChange 1, a ratio of 0.5 gives 1.5. The z scale becomes 1.
        if (item.modification == GraphicsTransform::Modification::PositionY)
            item.trs->SetAnchoredY(item._originalPos.Y + looks._posChange * ratio);
        else
            item.trs->SetLocalScale({Lerp(item._originalScale.X, looks._scaleChange, ratio),
                Lerp(item._originalScale.Y, looks._scaleChange, ratio), 1});
    }
}

// The argument only selects the overload; its value isn't used.
EnumNames const& NamesOf(SwatchType)
{
    using enum SwatchType;
    static EnumNames const names{{"None", None}, {"HeaderImage", HeaderImage}, {"HeaderButtonBg", HeaderButtonBg},
        {"HeaderButtonIcon", HeaderButtonIcon}, {"StatusText", StatusText}, {"Dimmer", Dimmer}};
    return names;
}

EnumNames const& NamesOf(ScrollHeader::GraphicsTransform::Modification)
{
    using enum ScrollHeader::GraphicsTransform::Modification;
    static EnumNames const names{{"Scale", Scale}, {"PositionY", PositionY}};
    return names;
}

MemberTable const& ScrollHeaderSwatch::Swatch::Members()
{
    static auto const table = MemberTable::Of<Swatch>({
        Field<&Swatch::swatchType>(),
        Field<&Swatch::start>(),
        Field<&Swatch::end>(),
    });
    return table;
}

MemberTable const& ScrollHeaderSwatch::Members()
{
    static auto const table = MemberTable::Of<ScrollHeaderSwatch>({
        Field<&ScrollHeaderSwatch::_threshold>(),
        Field<&ScrollHeaderSwatch::_curve>(),
        Field<&ScrollHeaderSwatch::_scaleChange>(),
        Field<&ScrollHeaderSwatch::_posChange>(),
        Field<&ScrollHeaderSwatch::_swatches>(),
    });
    return table;
}

MemberTable const& ScrollHeader::GraphicItem::Members()
{
    static auto const table = MemberTable::Of<GraphicItem>({
        Field<&GraphicItem::name>(),
        Field<&GraphicItem::useCurve>(),
        Field<&GraphicItem::graphic>(),
        Field<&GraphicItem::swatchType>(),
    });
    return table;
}

MemberTable const& ScrollHeader::GraphicsTransform::Members()
{
    // The original position and scale aren't listed, as OnStart fills them from the node.
    static auto const table = MemberTable::Of<GraphicsTransform>({
        Field<&GraphicsTransform::name>(),
        Field<&GraphicsTransform::useCurve>(),
        Field<&GraphicsTransform::trs>(),
        Field<&GraphicsTransform::modification>(),
    });
    return table;
}

MemberTable const& ScrollHeader::Members()
{
    static auto const table = MemberTable::Of<ScrollHeader>({
        Field<&ScrollHeader::_swatches>(),
        Field<&ScrollHeader::_gfxs>(),
        Field<&ScrollHeader::_gfxScale>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ScrollHeaderSwatch>("ScrollHeaderSwatch"),
    ComponentType::Add<ScrollHeader>("ScrollHeader"),
};

}
