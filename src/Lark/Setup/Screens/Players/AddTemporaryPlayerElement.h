#pragma once

#include <functional>

#include "Stage/Component.h"

namespace Lark::Setup {

// The row of a list that leads to the form for a temporary player: UI/Setup/Players/AddTemporary.
class AddTemporaryPlayerElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::function<void()> onClick) { _onClick = std::move(onClick); }

private:
    void OnClick_Add() { _onClick(); }

    std::function<void()> _onClick;
};

}
