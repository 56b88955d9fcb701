/*
 * Sets the text, colour, size and mark of a single score, each on its own, so a caller changes
 * just what differs. The colour of the template is kept as a member, apart from the label, and can
 * therefore be restored.
 */
#include "Lark/Results/Screens/ScorecardSticker.h"

#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

using namespace Stage;

void ScorecardSticker::SetStickerText(std::string_view text) { _stickerText->SetText(text); }

void ScorecardSticker::SetTextColor(std::optional<Color> color)
{
    // No colour means going back to the template's, not keeping the last one set.
    _stickerText->SetColor(color.value_or(_defaultColor));
}

void ScorecardSticker::SetFontSize(float size) { _stickerText->SetFontSize(size); }

void ScorecardSticker::SetRudev(bool isUsed) { SceneNodeExtensions::SetActiveIfNeeded(_rudevCancelButton, isUsed); }

MemberTable const& ScorecardSticker::Members()
{
    static auto const table = MemberTable::Of<ScorecardSticker>({
        Field<&ScorecardSticker::_stickerText>(),
        Field<&ScorecardSticker::_rudevCancelButton>().Optional(),
        Field<&ScorecardSticker::_defaultColor>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ScorecardSticker>("ScorecardSticker");

}
