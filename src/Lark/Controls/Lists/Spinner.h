#pragma once

#include <vector>

#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;

}

namespace Lark::Controls {

// The spinner above a list that is pulled down far enough. It is part of the pulled content.
class Spinner : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    bool IsPulled() const;

    float _threshold = 150;
    float _rotateSpeed = -300; // Degrees per second.
    Handle<Stage::Graphic> _image;
    bool _rotate = false;
};

// Shows extra elements when loading takes a while, such as a message or a cancel button.
class LoadingSpinnerComponent : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<Handle<Stage::Node>> _extraElements;
    float _delayBeforeShowingExtraElements = 0; // Seconds.
};

}
