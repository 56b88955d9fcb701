#pragma once

#include "Lark/Controls/Layout/SettingGates.h"

namespace Lark::Ads {

// Shows the button of the web shop where there is one for the user's country.
class ExternalLinksElement : public Controls::UserGate {
public:
    static MemberTable const& Members();

    void OnClick_WebStore();

private:
    bool IsOpen() const override;
    Handle<Stage::Node> const& Target() const override { return _shopButton; }

    Handle<Stage::Node> _shopButton;
};

}
