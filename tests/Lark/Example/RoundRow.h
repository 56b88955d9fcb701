/*
 * Declares a row of the round history, which gets its labels from a template and their texts from
 * Setup.
 */
#pragma once

#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Stage/Text/Label.h"

namespace Lark::Example {

class RoundRow final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(Results::LegacyRoundObject const& round);

private:
    Handle<Stage::Label> _club;
    Handle<Stage::Label> _date;
    Handle<Stage::Label> _score;
};

}
