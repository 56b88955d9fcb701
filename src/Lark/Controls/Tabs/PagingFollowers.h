#pragma once

#include <string>
#include <vector>

#include "Core/Record.h"
#include "Stage/Color.h"
#include "Stage/Follower.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class Label;
class UIGradient;

}

// Components that animate with a pager, also between two pages.
namespace Lark::Controls {

class UIPagingComponent;

// On the pager's own node: the open page is larger than the others.
class UIPagingScaler : public Stage::Follower {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Follow() override { UpdatePageScales(false); }
    void ForceUpdate() { UpdatePageScales(true); }
    void UpdatePageScales(bool force);

    Handle<UIPagingComponent> _pagingComponent;
    float _otherPageScale = 0.8f;
    float _currentPageScale = 1;
    float _lastScrollPosition = -1;
};

// A gradient for each page, blended between them.
class UiPagingColorChanger : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Colors {
        Stage::Color Start;
        Stage::Color End;

        static MemberTable const& Members();
    };
    void SetColors(std::vector<Colors> colors);

protected:
    void OnEnable() override { _lastScrollPosition = -1; }
    void OnLateUpdate() override;

private:
    void Show(Colors const& colors);

    Handle<Stage::UIGradient> _targetEffect;
    Handle<UIPagingComponent> _pagingComponent;
    std::vector<Colors> _gradients;
    Stage::Ease _colorBlendEase = Stage::Ease::InOutSine;
    Stage::AnimationCurve _customEaseCurve; // Takes the place of the ease when it is set.
    float _lastScrollPosition = -1;
};

// A text for each page; it fades away between two.
class UiPagingTextChanger : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetTexts(std::vector<std::string> texts);

protected:
    void OnCreate() override;
    void OnLateUpdate() override { UpdateLabel(false); }

private:
    void UpdateLabel(bool force);
    void SetText(std::string const& text, float alpha);

    Handle<Stage::Label> _targetText;
    Handle<UIPagingComponent> _pagingComponent;
    std::vector<std::string> _texts;
    Stage::AnimationCurve _alphaCurve; // From one page (0) to the next (1).
    float _lastScrollPosition = -1e30f;
};

}
