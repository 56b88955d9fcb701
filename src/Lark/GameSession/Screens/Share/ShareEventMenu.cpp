#include "Lark/GameSession/Screens/Share/ShareEventMenu.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Controls/Overlays/InfoPopup.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameSharingUtils.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::GameSession {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// One of the two codes. The template says which.
class ShareEventMenuCodeElement final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ShareEventMenuCodeElement>({
            Field<&ShareEventMenuCodeElement::_code>(),
            Field<&ShareEventMenuCodeElement::_titleTerm>(),
            Field<&ShareEventMenuCodeElement::_infoTerm>(),
            Handler<&ShareEventMenuCodeElement::OnClick_Info>(),
            Handler<&ShareEventMenuCodeElement::OnClick_Share>(),
        });
        return table;
    }

    void Setup(std::string code)
    {
        _code->SetText(Texts::Outside(code));
        _value = std::move(code);
    }

private:
    void OnClick_Info()
    {
        Shell::AppCanvas::Instance()
            ->OpenResourceToView<Controls::InfoPopup>("Controls/InfoPopup", /*ignoreStatusBarAndSafeArea=*/true)
            ->Setup(Get(_titleTerm), Get(_infoTerm));
    }

    void OnClick_Share() { TaskUtils::Forget(Media::SharingService::Share(_value, "share_event")); }

    Handle<Label> _code;
    std::string _titleTerm;
    std::string _infoTerm;

    std::string _value;
};

void ShareEventMenu::Open(Game::GameEventPtr const& game)
{
    if (!game)
        return;
    auto const codes = GameSharingUtils::GetGameCodes(GameManager::Current());
    _joinCodeElement->Setup(codes.GameCode);
    _viewCodeElement->Setup(codes.ViewCode);
    _sheet->Open();
}

MemberTable const& ShareEventMenu::Members()
{
    static auto const table = MemberTable::Of<ShareEventMenu>({
        Field<&ShareEventMenu::_sheet>(),
        Field<&ShareEventMenu::_joinCodeElement>(),
        Field<&ShareEventMenu::_viewCodeElement>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ShareEventMenu>("ShareEventMenu");
static auto const RegisteredRow = ComponentType::Add<ShareEventMenuCodeElement>("ShareEventMenuCodeElement");

}
