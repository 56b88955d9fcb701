#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

class PickerWheel;
class SlideAnimationComponent;

// The events of a picker. Subscribe just before opening it: an overlay removes its listeners when it closes.
template<typename T>
class IPickable {
public:
    Stage::ControlEvent<int> OnIndexPicked;
    Stage::ControlEvent<T> OnValuePicked;
    Stage::ControlEvent<> OnPickingCanceled;
    Stage::ControlEvent<> OnValueCleared;
    Stage::ControlEvent<T> OnValueChanged; // While the wheels turn.

protected:
    ~IPickable() = default;
    void RemoveListeners()
    {
        OnIndexPicked.RemoveAll();
        OnValuePicked.RemoveAll();
        OnPickingCanceled.RemoveAll();
        OnValueCleared.RemoveAll();
        OnValueChanged.RemoveAll();
    }
};

// An overlay whose sheet slides in when it opens. Without a sheet it is embedded in a screen.
class PickerSheet : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;

    // True only the first time, so that a second tap on a closing sheet does nothing.
    bool StartClosing();
    void Close(); // Slides out, clears and goes back to the pool.
    void Release(); // The same at once.
    virtual void ClearRows() = 0;
    virtual void ForgetListeners() {}

private:
    Handle<SlideAnimationComponent> _sheet;
    bool _isClosing = false;
};

// A wheel with a headline, from which one entry is chosen.
class PickerBase : public PickerSheet {
public:
    static MemberTable const& Members();

    int Index() const;
    void GotoIndex(int index);

    void OnClick_SetValue();
    void OnClick_Cancel();

protected:
    // False when there is nothing to choose from: the picker has closed itself.
    bool SetupWheel(
        std::string_view title, std::string_view subtitle, std::vector<std::string> const& rows, int startIndex);
    virtual void Answer() = 0;
    void ClearRows() override;

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subtitle;
    Handle<PickerWheel> _wheel;
};

}
