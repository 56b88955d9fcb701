/*
 * Registers two resets, sets up the engine bridge and the converter, and leaves a closing step
 * that clears the current game before it disposes of the converter.
 */
#include "Lark/Game/Start.h"

#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Engine/XMLConverter.h"
#include "Lark/Game/Model/Operations/MultiroundTeeboxUtils.h"

namespace Lark::Game {

void Start(Shell::Startup& app)
{
    app.AddReset(GameEngineBridge::ResetAll);
    app.AddReset(MultiroundTeeboxUtils::ResetAll);
    GameEngineBridge::Initialize();
    XMLConverter::EnsureInstance();
    app.AtEnd([] {
        GameEngineBridge::ClearCurrentGame();
        XMLConverter::DisposeInstance();
    });
}

}
