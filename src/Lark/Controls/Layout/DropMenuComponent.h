#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Controls {

// A part of a page that opens and closes below its header. See resources/Controls/DropMenu.xml.
class DropMenuComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    bool IsOpen = false; // Also while it is opening.
    void Open(bool instant = false) { SetState(/*isOpen=*/true, instant); }
    void Close(bool instant = false) { SetState(/*isOpen=*/false, instant); }
    void OnClick_ToggleDropMenu() { SetState(!IsOpen, /*instant=*/false); }
    void ResetState() { SetState(/*isOpen=*/false, /*instant=*/true); }

    Event<> OnLayoutChanged; // Raised for every step of the animation.
    Event<> OnLayoutChangeCompleted;

    void ForceRebuildContent(); // Call when the content has changed.
    float GetAdjustedContainerHeight() const;

protected:
    void OnCreate() override { ResetState(); }

private:
    void SetState(bool isOpen, bool instant);
    void Finish();

    Handle<Stage::Node> _elementContainer;
    Handle<Stage::Node> _contentMaskRect;
    float _openDuration = 0.4f;
    float _closeDuration = 0.3f;
    Stage::Ease _openEase = Stage::Ease::OutCubic;
    Stage::Ease _closeEase = Stage::Ease::OutQuad;
    Handle<Stage::Node> _arrowRect;
    float _arrowAnimationDuration = 0.25f;
    float _rotateArrowToAngle = -90;
};

}
