/*
 * Colours a dimmer and moves its opacity between 0 and the alpha of its preset, at once or as a
 * fade. Every fade ends up in FadeTo, which keeps its tween in _fade and reports each step to the
 * caller. SetState stops that tween before it sets the alpha directly, and RefreshComponents goes
 * the same way, through ResetAlpha.
 */
#include "Lark/Shell/Overlays/DimmerImage.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/MemberTable.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

void DimmerImage::RefreshComponents()
{
    if (auto const graphic = GetComponent<Graphic>()) {
        auto const color = _useOverrideColor ? _overrideColor : ColorManager::GetColor(DIMMER_COLOR_KEY);
        // The colour's own alpha is dropped, so that the group alone decides how dark it gets.
        graphic->SetColor(color.WithAlpha(1));
    }
    if (!_cg)
        _cg = GetNode()->GetOrAddComponent<CanvasGroup>();
    // A new preset therefore also stops a running fade and returns to the starting state.
    ResetAlpha();
}

void DimmerImage::SetPreset(DimmerPreset preset)
{
    _dimmerPreset = preset;
    RefreshComponents();
}

float DimmerImage::ParseAlpha(DimmerPreset preset)
{
    auto const value = int(preset);
    // Each preset is one fifth more: Dim60 has the value 3, which gives 3 / 5 = 0.6. A number
    // outside the enum counts as fully opaque.
    return value >= 0 && value <= int(DimmerPreset::Dim100) ? float(value) / 5 : 1.f;
}

void DimmerImage::SetAlpha(float alpha)
{
    if (_cg)
        _cg->SetAlpha(alpha);
}

void DimmerImage::SetState(bool isVisible)
{
    // The fade has to stop first, or its next step would overwrite the alpha set here.
    _fade.Kill();
    SetAlpha(isVisible ? GetPresetAlpha() : 0);
}

void DimmerImage::ResetAlpha() { SetState(_startVisible); }

void DimmerImage::FadeIn(Progress onUpdate, std::function<void()> onComplete)
{
    FadeIn(_fadeDuration, _fadeDelay, _fadeEase, std::move(onUpdate), std::move(onComplete));
}

void DimmerImage::FadeOut(Progress onUpdate, std::function<void()> onComplete)
{
    FadeOut(_fadeDuration, _fadeDelay, _fadeEase, std::move(onUpdate), std::move(onComplete));
}

void DimmerImage::FadeIn(
    float fadeDuration, float delay, Ease ease, Progress onUpdate, std::function<void()> onComplete)
{
    auto const alpha = GetPresetAlpha();
    // Progress is measured against the preset's alpha: with Dim60 an alpha of 0.3 is reported as
    // 0.5.
    FadeTo(alpha, alpha, fadeDuration, delay, ease, std::move(onUpdate), std::move(onComplete));
}

void DimmerImage::FadeOut(
    float fadeDuration, float delay, Ease ease, Progress onUpdate, std::function<void()> onComplete)
{
    // Progress is measured against the alpha at the start, so it begins at 1 even if a fade-in was
    // broken off. From 0.3, an alpha of 0.15 is reported as 0.5.
    FadeTo(0, _cg ? _cg->Alpha() : 0, fadeDuration, delay, ease, std::move(onUpdate), std::move(onComplete));
}

void DimmerImage::FadeTo(float alpha, float fullAlpha, float duration, float delay, Ease ease, Progress onUpdate,
    std::function<void()> onComplete)
{
    auto const show = [this, fullAlpha, onUpdate = std::move(onUpdate)](float value, bool isCompleted) {
        SetAlpha(value);
        // A full alpha of 0 can't be divided by, so the share is 0 then. The clamp matters when a
        // fade-in starts above its target: 0.8 / 0.6 is reported as 1.
        if (onUpdate)
            onUpdate(fullAlpha > 0 ? std::clamp(value / fullAlpha, 0.f, 1.f) : 0, isCompleted);
    };
    // Starting from the present alpha lets a new fade go on from there without a jump.
    _fade = Tweens::Value(
        _cg ? _cg->Alpha() : 0, alpha, duration, [show](float value) { show(value, /*isCompleted=*/false); })
                ->SetDelay(delay)
                ->SetEase(ease)
                ->SetOwner(this)
                ->OnComplete([show, alpha, onComplete = std::move(onComplete)] {
                    // The last progress call comes before onComplete, which may release the owner,
                    // as ConfirmationPopup's does.
                    show(alpha, /*isCompleted=*/true);
                    if (onComplete)
                        onComplete();
                });
}

EnumNames const& NamesOf(DimmerPreset)
{
    using enum DimmerPreset;
    static EnumNames const names{
        {"Dim0", Dim0}, {"Dim20", Dim20}, {"Dim40", Dim40}, {"Dim60", Dim60}, {"Dim80", Dim80}, {"Dim100", Dim100}};
    return names;
}

MemberTable const& DimmerImage::Members()
{
    static auto const table = MemberTable::Of<DimmerImage>({
        Field<&DimmerImage::_dimmerPreset>(),
        Field<&DimmerImage::_cg>().Optional(),
        Field<&DimmerImage::_startVisible>(),
        Field<&DimmerImage::_useOverrideColor>(),
        Field<&DimmerImage::_overrideColor>(),
        Field<&DimmerImage::_fadeDuration>(),
        Field<&DimmerImage::_fadeDelay>(),
        Field<&DimmerImage::_fadeEase>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<DimmerImage>("DimmerImage");

}
