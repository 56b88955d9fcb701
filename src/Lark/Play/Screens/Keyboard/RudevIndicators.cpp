/*
 * Shows lives as dots, creating them on demand and recolouring them on each call.
 */
#include "Lark/Play/Screens/Keyboard/RudevIndicators.h"

#include "Stage/Drawing/Graphic.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using namespace Stage;

void RudevIndicators::SetValue(int livesLeft, int lives)
{
    // Dots are added but never removed. Going from 5 lives to 3 keeps all five, and the loop below
    // deactivates the last two for later use.
    while (std::ssize(_dots) < lives)
        _dots.emplace_back(PoolingExtensions::AddChildren(GetNode(), _dotTemplate->GetNode())->GetComponent<Graphic>());
    for (int index = 0; auto const& dot : _dots) {
        dot->GetNode()->SetActive(index < lives);
        // With 3 lives and 1 left, the first dot gets the unused colour and the other two the used
        // one.
        dot->SetColor(index < livesLeft ? _rudevUnusedColor : _rudevUsedColor);
        ++index;
    }
}

MemberTable const& RudevIndicators::Members()
{
    static auto const table = MemberTable::Of<RudevIndicators>({
        Field<&RudevIndicators::_dotTemplate>(),
        Field<&RudevIndicators::_rudevUnusedColor>(),
        Field<&RudevIndicators::_rudevUsedColor>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<RudevIndicators>("RudevIndicators");

}
