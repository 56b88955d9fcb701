/*
 * Floats a bar of clipboard buttons beside a text field's selection. The initialiser at the end
 * hands Open to EditableText, so that fields can open the bar without knowing this class. Open
 * takes a bar from the pool, ties it to the field and lets Offer choose the buttons. From then on
 * Follow places the bar, OnUpdate has the field hide it after a press elsewhere, and clicks go
 * back to the field, which does the editing.
 */
#include <algorithm>

#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Follower.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/EditableText.h"
#include "Stage/Text/TextClipboard.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::DisplayManager;

namespace {

constexpr float Distance = 16; // From the selection.
constexpr float Margin = 48; // At the sides of the page.

// Like std::clamp, but when there is too little room it takes the middle.
float Within(float from, float to, float value) { return from > to ? (from + to) / 2 : std::clamp(value, from, to); }

}

// Offers to cut, copy and paste beside the selection of any text field, which opens and closes it.
class ActionBar final : public Follower {
public:
    static Node* Open(EditableText& field)
    {
        auto const bar = PoolingSystem::Get<ActionBar>("Controls/ActionBar");
        // Has to be set before Offer, which asks the field what is possible. A bar from the pool
        // may still hold the field of its last use.
        bar->_field = &field;
        if (!bar->Offer()) {
            PoolingSystem::Release(bar);
            return nullptr;
        }
        // Below the root canvas instead of the field, so that masks around the field do not cut
        // the bar off. The field must be somewhere below a Canvas.
        bar->GetNode()->SetParent(field.GetNode()->GetComponentInParent<Canvas>()->RootCanvas()->GetNode());
        bar->GetNode()->SetActive(true);
        return bar->GetNode();
    }

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ActionBar>({
            Field<&ActionBar::_cut>(),
            Field<&ActionBar::_copy>(),
            Field<&ActionBar::_paste>(),
            Field<&ActionBar::_selectAll>(),
            Handler<&ActionBar::OnClick_Cut>(),
            Handler<&ActionBar::OnClick_Copy>(),
            Handler<&ActionBar::OnClick_Paste>(),
            Handler<&ActionBar::OnClick_SelectAll>(),
        });
        return table;
    }

private:
    void OnClick_Cut() { _field->Cut(); }
    void OnClick_Copy() { _field->Copy(); }
    void OnClick_Paste() { _field->Paste(); }
    void OnClick_SelectAll()
    {
        _field->SelectAll();
        // The selection has changed, so the buttons have to be chosen again: copying may have
        // become possible.
        Offer();
    }

    // Shows what can be done now. False when there is nothing.
    bool Offer()
    {
        bool const canWrite = !_field->IsReadOnly();
        bool const canCopy = !_field->TextToCopy().empty();
        bool const canPaste = canWrite && TextClipboard::HasText();
        // Also true when nothing is selected but the field has text. In an empty field both are
        // empty, so there is nothing to select.
        bool const canSelectAll = _field->SelectedText() != _field->Text();
        _cut->SetActive(canCopy && canWrite);
        _copy->SetActive(canCopy);
        _paste->SetActive(canPaste);
        _selectAll->SetActive(canSelectAll);
        return canCopy || canPaste || canSelectAll;
    }

    // The field itself knows what a press on it means.
    void OnUpdate() override
    {
        auto const& input = GetScene().GetInput();
        if (!input.WasPressed())
            return;
        auto const hit = Pointers::Hit(GetScene(), input.Position());
        // A press on the bar has to leave it open for its buttons. A press that hits nothing
        // counts as elsewhere.
        if (!hit || !(hit->IsChildOf(GetNode()) || hit->IsChildOf(_field->GetNode())))
            _field->HideActionBar();
    }

    // Above the selection, or below it when there is no room.
    void Follow() override
    {
        auto const field = _field->GetNode();
        auto selection = _field->SelectionRect();
        // In world coordinates, as the masks below belong to nodes with different local ones.
        selection = Rect::FromCorners(field->ToWorld(selection.Min()), field->ToWorld(selection.Max()));
        // Starts with the field itself and cuts the selection down to its visible part. Otherwise
        // text that is scrolled out of view would pull the bar away from the field.
        for (auto node = field; node; node = node->Parent()) {
            if (node->OwnMask())
                selection = Rect::Intersection(selection, node->WorldRect());
        }
        auto const canvas = GetNode()->Parent();
        auto const lower = canvas->ToLocal(selection.Min());
        auto const upper = canvas->ToLocal(selection.Max());
        auto const safe = DisplayManager::GetSafeArea();
        // The higher of the two limits counts, so that an open keyboard does not cover the bar.
        auto const floor = canvas->ToLocal({0, std::max(safe.Bottom(), DisplayManager::KeyboardHeight())}).Y;
        auto const ceiling = canvas->ToLocal({0, safe.Top()}).Y;

        // How far the bar's centre stays from the edges and, vertically, from the selection: half
        // its size plus the gap. A bar of 300 by 80 gives 198 by 56.
        auto const reach = GetNode()->Size() / 2 + Vec2{Margin, Distance};
        auto const side = Shell::AppCanvas::RefResolution.X / 2 - reach.X;
        // Twice the reach is the bar's height with a gap on both sides. At a height of 80, a
        // selection that ends at 500 needs a ceiling of at least 612.
        bool const isAbove = upper.Y + reach.Y * 2 <= ceiling;
        GetNode()->SetLocalPosition({
            // The position is limited on both axes even after a side is chosen. With little room
            // the bar would rather cover the selection than leave the page.
            Within(-side, side, (lower.X + upper.X) / 2),
            Within(floor + reach.Y, ceiling - reach.Y, isAbove ? upper.Y + reach.Y : lower.Y - reach.Y),
        });
    }

    Handle<EditableText> _field;
    Handle<Node> _cut;
    Handle<Node> _copy;
    Handle<Node> _paste;
    Handle<Node> _selectAll;
};

static ComponentType const Registered = ComponentType::Add<ActionBar>("ActionBar");
// The assignment is what matters here; the variable only makes it run during static
// initialisation.
static auto const Opened = EditableText::OpenActionBar = &ActionBar::Open;

}
