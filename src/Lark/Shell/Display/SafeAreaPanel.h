#pragma once

#include "Core/Event.h"
#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;

}

namespace Lark::Shell {

// Covers what notches and system bars cover at one edge of the screen.
class SafeAreaPanel : public Stage::Component {
public:
    enum class Type { Top = 0, Right = 1, Bottom = 2, Left = 3 };

    float Size() const { return _size; } // Canvas units; 0 while it is disabled.
    void SetColor(Stage::Color const& color);
    void SetupSafeAreaPanel();

    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Type _panelType = Type::Top;
    float _minForcedSize = 0;
    bool _keepsAnchors = false; // Those of the template.
    Handle<Stage::Graphic> _panelImage;
    float _size = 0;
    Subscription _safeAreaChange;
};
EnumNames const& NamesOf(SafeAreaPanel::Type);

// Fits its node into the part of the screen that nothing covers. The parent fills the screen.
class SafeAreaRect : public Stage::Component {
public:
    void Refresh();

    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override { _changes.Clear(); }

private:
    bool _conformX = true;
    bool _conformY = true;
    Subscriptions _changes;
};

}
