#pragma once

#include <string>
#include <vector>

#include "Stage/Controls/ScrollView.h"

namespace Lark::Controls {

// A wheel of texts that comes to rest with one of them in its middle. See resources/Controls/Wheel.xml.
class PickerWheel : public Stage::ScrollView, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    // Shows the first text unless GoTo follows.
    void SetRows(std::vector<std::string> const& texts);
    void Clear(); // Gives the rows back to the pool.
    int RowCount() const { return int(_rows.size()); }
    // Hides the last rows. When the chosen one is among them, the wheel turns back to the last that is left.
    void SetShownRows(int count);

    int Index() const { return _index; }
    void GoTo(int index);   // At once, without the event.
    void TurnTo(int index); // As if a finger did it.
    Stage::ControlEvent<int> OnIndexChanged; // Also while the wheel turns, for every row that passes.
    Stage::ControlEvent<int> OnChosen;       // The wheel comes to rest there.

    float Speed() const { return Velocity().Y < 0 ? -Velocity().Y : Velocity().Y; }

    void OnScroll(Stage::PointerEvent& event) override; // A row for every notch of a mouse.
    void OnPointerClick(Stage::PointerEvent& event) override; // Chooses the row below it.

protected:
    void OnLateUpdate() override;

private:
    void Choose(int index);
    void Settle(float seconds);
    void SetIndex(int index);
    void ShowSelected(int index, bool isSelected);

    Handle<Stage::Node> _textElement; // The prototype of a row, with a label and looks for the chosen one.
    float _snapSpeed = 25; // Units per second from which it goes to the nearest row.

    std::vector<Handle<Stage::Node>> _rows;
    int _shownCount = 0;
    float _itemHeight = 180;
    int _index = 0;
    bool _isSettling = false;
};

}
