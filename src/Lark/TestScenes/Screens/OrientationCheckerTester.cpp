/*
 * Listens to the orientation checker beside it for as long as the component is enabled, and logs
 * each change it hears of.
 */
#include "Lark/TestScenes/Screens/OrientationCheckerTester.h"

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::TestScenes {

void OrientationCheckerTester::OnEnable()
{
    // On a node without a checker the component does nothing.
    if (auto const checker = GetComponent<Shell::OrientationChecker>())
        checker->OnOrientationChange.Add(this, &OrientationCheckerTester::OnOrientationChange);
}

void OrientationCheckerTester::OnDisable()
{
    // Names the same object and method as Add did, which pairs the two calls.
    if (auto const checker = GetComponent<Shell::OrientationChecker>())
        checker->OnOrientationChange.Remove(this, &OrientationCheckerTester::OnOrientationChange);
}

void OrientationCheckerTester::OnOrientationChange(Shell::Orientation orientation)
{
    Log::Info("OrientationCheckerTester: Current device orientation set to: " + EnumText(orientation));
}

static Stage::ComponentType const Registered =
    Stage::ComponentType::Add<OrientationCheckerTester>("OrientationCheckerTester");

}
