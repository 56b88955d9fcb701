#pragma once

#include <vector>

#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;

}

namespace Lark::Controls {

// Turns above a list that is pulled down far enough. It lies in what the pull moves.
class Spinner : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    bool IsPulled() const;

    float _threshold = 150;
    float _rotateSpeed = -300; // Degrees a second.
    Handle<Stage::Graphic> _image;
    bool _rotate = false;
};

// Shows more once the loading has taken a while: a word of patience, or a way out.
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
