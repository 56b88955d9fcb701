/*
 * Ties the life of a prompt to its slider. Enabling it slides the sheet in, and OnClick_Close only
 * tells the slider to close. The slider's OnClose event then calls Release, so the pool gets the
 * prompt back through that event.
 */
#include "Lark/Account/Screens/PasswordOverlay.h"

#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

void PasswordOverlay::OnCreate() { _slider->OnClose.Add(this, &PasswordOverlay::Release); }
void PasswordOverlay::OnEnable() { _slider->Open(); }
void PasswordOverlay::OnClick_Close() { _slider->OnClick_Close(); }

void PasswordOverlay::Release() { PoolingSystem::Release(this); }

MemberTable const& PasswordOverlay::Members()
{
    static auto const table = MemberTable::Of<PasswordOverlay>({
        Field<&PasswordOverlay::_slider>(),
        Handler<&PasswordOverlay::OnClick_Close>(),
    });
    return table;
}

}
