#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Stage/Color.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// Shows the first lines of a long text, and the rest on demand: it limits the height that the label on its node asks for.
// See resources/Controls/LongText.xml.
class ExpandableTextFieldComponent : public Stage::Component, public Stage::LayoutSource {
public:
    static MemberTable const& Members();

    void Init(std::string_view text, std::optional<Stage::Color> const& color = {});
    void Reset();
    void OnClick_ToggleExpansion();
    void ToggleExpansion(bool open);

    Stage::LayoutSize Sizes(int axis) const override;
    int LayoutPriority() const override { return 10; }

protected:
    void OnEnable() override { ShowButton(); }
    void OnDisable() override;

private:
    void ShowButton();
    float TextHeight() const;
    void SetMaxHeight(float height);

    Handle<Stage::Node> _expandButton;
    Handle<Stage::Label> _expandButtonLabel;
    int _closedSize = 270;
    float _animationDuration = 0.24f;
    Stage::Ease _animationEase = Stage::Ease::InOutCubic;
    std::string _expandLocalizationTerm = "SHOW_MORE";
    std::string _contractLocalizationTerm = "SHOW_LESS";
    bool _isExpanded = false;
    float _maxHeight = 0;
};

}
