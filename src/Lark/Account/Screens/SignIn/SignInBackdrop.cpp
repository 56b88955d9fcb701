/*
 * Lays out a picture and a sheet over it from one number, the sheet's upper edge. MoveSheet stores
 * the edge and tweens from the place last shown to the one that GetPlace computes. Show writes
 * each step to the nodes and remembers it, so that a new move can start from the middle of an old
 * one. When the rectangle changes, the tween is dropped and the final place computed anew.
 */
#include "Lark/Account/Screens/SignIn/SignInBackdrop.h"

#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Templates/ComponentType.h"

#include <algorithm>

namespace Lark::Account {

using namespace Stage;

namespace {

// Of the drawing, in its own units.
constexpr float PictureWidth = 1080;
constexpr float PictureHeight = 1200;
constexpr float GreenBelowFlag = 746; // Where a sheet may begin without covering the green.
constexpr float SkyHeight = 400;
constexpr float SheetRadius = 56;
constexpr float BackButtonRoom = 166; // Between the status bar and the highest sheet.

}

void SignInBackdrop::MoveSheet(float top, Node* content)
{
    constexpr float MovingTime = 0.24f;
    _top = top;
    _content = content;
    auto const from = _shown;
    auto const to = GetPlace();
    // Shifts the new content before the tween's first step, so that it starts out level with the
    // sheet.
    Show(from);
    _movement = Tweens::Value(0, 1, MovingTime,
        [this, from, to](float share) {
            auto const between = [share](float a, float b) { return a + (b - a) * share; };
            Show({between(from.SheetTop, to.SheetTop), between(from.PictureTop, to.PictureTop),
                between(from.PictureHeight, to.PictureHeight)});
        })
                    ->SetEase(Ease::OutCubic)
                    ->SetOwner(this);
}

SignInBackdrop::Place SignInBackdrop::GetPlace() const
{
    auto const height = GetNode()->Height();
    // On a screen 1920 high, a top of -500 gives 1420, and no top gives 1920, which leaves nothing
    // of the sheet in sight.
    auto const wanted = !_top ? height : *_top < 0 ? height + *_top : *_top;
    auto const top = std::max(wanted, Shell::DisplayManager::GetCoverOf(*GetNode()).Top + BackButtonRoom);
    auto const pictureTop = top > SkyHeight ? std::min(top - GreenBelowFlag, 0.f) : 0.f;
    // On tall screens the picture takes the extra height.
    return {top, pictureTop, std::max(PictureHeight, std::min(top + SheetRadius, height) - pictureTop)};
}

void SignInBackdrop::Show(Place const& place)
{
    _shown = place;
    // The content is laid out for the final place. If the sheet is still at 900 on its way to 600,
    // the content hangs 300 lower, and the difference ends at 0.
    if (_content)
        _content->SetAnchoredY(GetPlace().SheetTop - place.SheetTop);
    _sheet->SetOffsetMax({0, -place.SheetTop});
    _picture->SetSize({place.PictureHeight * PictureWidth / PictureHeight, place.PictureHeight});
    _picture->SetAnchoredY(-place.PictureTop);
}

void SignInBackdrop::OnRectChanged()
{
    // The running tween aims at a place computed for the old rectangle and would overwrite the new
    // one.
    _movement.Kill();
    Show(GetPlace());
}

MemberTable const& SignInBackdrop::Members()
{
    static auto const table = MemberTable::Of<SignInBackdrop>({
        Field<&SignInBackdrop::_picture>(),
        Field<&SignInBackdrop::_sheet>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SignInBackdrop>("SignInBackdrop");

}
