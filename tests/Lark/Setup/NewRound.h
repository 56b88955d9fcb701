#pragma once

#include "Lark/AppTest.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup {

// From the menu of "Play golf" to the set-up of a round with friends.
inline void TapNewRound(Testing::AppTest& test)
{
    test.Tap(Texts::ScriptLocalization::Get("Play_Single_Button"));
    test.Settle();
    if (test.FindNode("SkipPromotion")) // Of a challenge, once on a phone.
        test.TapNode("SkipPromotion");
}

}
