#include "Lark/Handicaps/Screens/Linking/WHSInfoPage.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void WHSInfoPage::Init(WHSProvider provider)
{
    GetNode()->SetActive(!_isHiddenForLite || provider != WHSProvider::UHS);
    _badge->SetActive(!_isHiddenForLite || provider == WHSProvider::SGF);
}

MemberTable const& WHSInfoPage::Members()
{
    static auto const table = MemberTable::Of<WHSInfoPage>({
        Field<&WHSInfoPage::_badge>(),
        Field<&WHSInfoPage::_isHiddenForLite>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSInfoPage>("WHSInfoPage");

}
