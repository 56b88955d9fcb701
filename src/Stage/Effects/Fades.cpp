/*
 * Starts tweens when a node is switched on, after putting it into the state from which the tween
 * has to begin. Both fades keep their tween, so that a new one can end it first. Only the fade out
 * of a group has to be asked for, and what happens to the node is decided when it ends.
 */
#include "Stage/Effects/Fades.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Stage {

// ---- FadeCanvasGroup

void FadeCanvasGroup::OnEnable()
{
    if (!_fadeInOnEnable)
        return;
    // Has to precede the tween, as a group that is still opaque would have nothing to fade in.
    GetNode()->GetOrAddComponent<CanvasGroup>()->SetAlpha(0);
    FadeTo(1);
}

void FadeCanvasGroup::FadeOutAndToggleActive()
{
    FadeTo(0, [this] {
        // Counted when the fade ends, not when it begins. Template actions take the place of
        // switching the node off, so a node that has them stays active unless they see to it.
        if (_onCompleteAction.TemplateListenerCount() > 0)
            _onCompleteAction();
        else
            GetNode()->SetActive(false);
    });
}

void FadeCanvasGroup::FadeTo(float alpha, std::function<void()> whenDone)
{
    if (_fade)
        _fade->Kill(); // They would pull in two directions.
    _fade = Tweens::Fade(GetNode()->GetOrAddComponent<CanvasGroup>(), alpha, _fadeDuration)
                ->SetOwner(this)
                ->OnComplete(std::move(whenDone));
}

MemberTable const& FadeCanvasGroup::Members()
{
    static auto const table = MemberTable::Of<FadeCanvasGroup>({
        Field<&FadeCanvasGroup::_fadeInOnEnable>(),
        Field<&FadeCanvasGroup::_fadeDuration>(),
        Field<&FadeCanvasGroup::_onCompleteAction>(),
        Handler<&FadeCanvasGroup::FadeOutAndToggleActive>(),
    });
    return table;
}

// ---- GrowOnEnable

void GrowOnEnable::OnEnable()
{
    GetNode()->SetLocalScale(_fromScale);
    _growth = Tweens::Scale(GetNode(), 1, _duration)->SetEase(Ease::OutCubic);
}

MemberTable const& GrowOnEnable::Members()
{
    static auto const table = MemberTable::Of<GrowOnEnable>({
        Field<&GrowOnEnable::_fromScale>(),
        Field<&GrowOnEnable::_duration>(),
    });
    return table;
}

// ---- FadeImageOnEnable

void FadeImageOnEnable::OnCreate()
{
    _img = GetNode()->GetOrAddComponent<Image>();
    // Each finished fade leaves the alpha at 0, so the colour to start from has to be remembered.
    _initialColor = _img->Color();
}

void FadeImageOnEnable::OnEnable()
{
    if (!_img)
        return;
    // Comes before the colour is restored, or an unfinished fade would go on lowering the new
    // alpha.
    if (_fade)
        _fade->Kill();
    _img->SetColor(_initialColor);
    _fade = Tweens::Fade(_img.Get(), 0, _fadeDuration);
}

MemberTable const& FadeImageOnEnable::Members()
{
    static auto const table = MemberTable::Of<FadeImageOnEnable>({Field<&FadeImageOnEnable::_fadeDuration>()});
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<FadeCanvasGroup>("FadeCanvasGroup"),
    ComponentType::Add<GrowOnEnable>("GrowOnEnable"),
    ComponentType::Add<FadeImageOnEnable>("FadeImageOnEnable"),
};

}
