/*
 * Ties a pooled overlay to the bottom sheet on its root. Closing by the button lets the sheet
 * slide out, and its OnClosed event then leads to Release.
 */
#include "Lark/Handicaps/Screens/HandicapSheet.h"

#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void HandicapSheet::OnCreate()
{
    auto const sheet = GetComponent<Controls::BottomSheet>();
    sheet->OnClosing.Add(this, [this] { OnClosing(); });
    sheet->OnClosed.Add(this, &HandicapSheet::Release);
}

void HandicapSheet::SlideIn() { GetComponent<Controls::BottomSheet>()->Open(); }

void HandicapSheet::OnClick_Close() { GetComponent<Controls::BottomSheet>()->Close(); }

void HandicapSheet::InstantClose()
{
    // Skips the slide and releases directly, so Release and its OnClosed hook aren't involved.
    GetNode()->GetComponentInChildren<Controls::SlideAnimationComponent>()->Close(/*skipAnimation=*/true);
    PoolingSystem::Release(this);
}

void HandicapSheet::Release()
{
    // The release comes first, so an override of OnClosed runs when this overlay is already back
    // in the pool.
    PoolingSystem::Release(this);
    OnClosed();
}

MemberTable const& HandicapSheet::Members()
{
    static auto const table = MemberTable::Of<HandicapSheet>({
        Handler<&HandicapSheet::OnClick_Close>(),
    });
    return table;
}

}
