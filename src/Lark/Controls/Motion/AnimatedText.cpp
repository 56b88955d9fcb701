#include "Lark/Controls/Motion/AnimatedText.h"

#include <algorithm>

#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void AnimatedText::UpdateProgress(float progress)
{
    _progress = progress;
    auto const share = std::clamp(progress, 0.f, 1.f);
    auto const node = _targetText->GetNode();
    auto const start = _start->GetNode();
    auto const end = _end->GetNode();
    node->SetAnchoredPosition(Lerp(start->AnchoredPosition(), end->AnchoredPosition(), share));
    node->SetSizeDelta(Lerp(start->SizeDelta(), end->SizeDelta(), share));
    _targetText->ChangeStyle([&](TextStyle& style) {
        style.Size = std::lerp(_start->Style().Size, _end->Style().Size, share);
        style.CharacterSpacing = std::lerp(_start->Style().CharacterSpacing, _end->Style().CharacterSpacing, share);
    });
    _targetText->SetColor(Lerp(_start->Color(), _end->Color(), share));
}

void AnimatedText::SetText(std::string_view text) { _targetText->SetText(text); }

void AnimatedText::OnUpdate()
{
    if (_enableInPlayMode)
        UpdateProgress(_progress);
    else
        SetEnabled(false);
}

MemberTable const& AnimatedText::Members()
{
    static auto const table = MemberTable::Of<AnimatedText>({
        Field<&AnimatedText::_targetText>(),
        Field<&AnimatedText::_start>(),
        Field<&AnimatedText::_end>(),
        Field<&AnimatedText::_progress>(),
        Field<&AnimatedText::_enableInPlayMode>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<AnimatedText>("AnimatedText");

}
