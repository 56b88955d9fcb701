#include "Lark/Play/Services/HoleInPlay.h"

#include <algorithm>
#include <vector>

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"

namespace Lark::Play {

namespace GameManager = GameSession::GameManager;
using GameSession::OpenHole;

namespace {

bool IsAwaited(std::vector<OpenHole> const& holes, int number)
{
    return std::ranges::any_of(holes, [&](OpenHole const& hole) { return hole.IsAwaited && hole.Number == number; });
}

std::vector<OpenHole> GetOpenHoles()
{
    return GameSession::GameScoringUtils::GetOpenHoles(
        GameManager::Current(), GameManager::CurrentRound(), GameManager::CurrentGroup());
}

}

void HoleInPlay::Watch()
{
    int const hole = GameManager::CurrentHole();
    _watched = IsAwaited(GetOpenHoles(), hole) ? hole : 0;
}

void HoleInPlay::Begin()
{
    _watched = GameManager::CurrentHole();
    GoOn();
}

bool HoleInPlay::GoOn()
{
    int const hole = GameManager::CurrentHole();
    if (hole == _watched && !IsAwaited(GetOpenHoles(), hole))
        GameManager::SetCurrentHole(Next());
    Watch();
    return GameManager::CurrentHole() != hole;
}

int HoleInPlay::Next() const
{
    auto const holes = GetOpenHoles();
    int next = GameManager::CurrentHole();
    if (std::ranges::none_of(holes, &OpenHole::IsAwaited))
        return next;
    do
        next = Game::HolesTypeExtensions::GetNextHole(GameManager::CurrentRound()->HolesType(), next);
    while (!IsAwaited(holes, next));
    return next;
}

}
