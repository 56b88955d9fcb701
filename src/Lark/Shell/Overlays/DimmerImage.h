/*
 * Fades a coloured layer in and out and reports the progress, so that other things can move in
 * step with it. The short fade overloads take their timing from the fields, the long ones from the
 * caller, and both meet in FadeTo. The layer is made ready in OnCreate through RefreshComponents,
 * and again with each new preset.
 */
#pragma once

#include <functional>

#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class CanvasGroup;

}

namespace Lark::Shell {

// ParseAlpha computes the alpha from the position in this list, so the order and the even steps
// must stay.
enum class DimmerPreset { Dim0, Dim20, Dim40, Dim60, Dim80, Dim100 };
EnumNames const& NamesOf(DimmerPreset);

// Darkens what is behind an overlay. Its graphic is opaque; the alpha comes only from the CanvasGroup on its node.
class DimmerImage : public Stage::Component {
public:
    static constexpr char const* DIMMER_COLOR_KEY = "GLOBAL_DIMMER_COLOR";

    static MemberTable const& Members();

    // Gets how far the fade is, 0 to 1, and whether it has ended.
    using Progress = std::function<void(float, bool)>;

    void FadeIn(Progress onUpdate = {}, std::function<void()> onComplete = {});
    void FadeOut(Progress onUpdate = {}, std::function<void()> onComplete = {});
    void FadeIn(float fadeDuration, float delay, Stage::Ease ease, Progress onUpdate = {},
        std::function<void()> onComplete = {});
    void FadeOut(float fadeDuration, float delay, Stage::Ease ease, Progress onUpdate = {},
        std::function<void()> onComplete = {});

    void SetAlpha(float alpha);
    void SetState(bool isVisible); // Without animation.
    void ResetAlpha();

    DimmerPreset Preset() const { return _dimmerPreset; }
    void SetPreset(DimmerPreset preset);
    float GetPresetAlpha() const { return ParseAlpha(_dimmerPreset); }
    static float ParseAlpha(DimmerPreset preset);
    void RefreshComponents();

protected:
    void OnCreate() override { RefreshComponents(); }

private:
    void FadeTo(float alpha, float fullAlpha, float duration, float delay, Stage::Ease ease, Progress onUpdate,
        std::function<void()> onComplete);

    DimmerPreset _dimmerPreset = DimmerPreset::Dim60;
    // May be left out of the template; RefreshComponents then gets or adds one on this node.
    Handle<Stage::CanvasGroup> _cg;
    // What ResetAlpha returns to: the preset's alpha if true, otherwise 0.
    bool _startVisible = false;
    bool _useOverrideColor = false;
    // Used instead of the ColorManager's colour only with _useOverrideColor.
    Stage::Color _overrideColor;
    float _fadeDuration = 0.24f;
    float _fadeDelay = 0;
    Stage::Ease _fadeEase = Stage::Ease::Linear;
    // Holds the latest fade, so that SetState can stop it.
    Stage::TweenSlot _fade;
};

}
