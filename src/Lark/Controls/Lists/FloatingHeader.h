#pragma once

#include <vector>

#include "Stage/Component.h"

namespace Lark::Stage {

class ScrollView;

}

namespace Lark::Controls {

class TextElement;

// A sticky section header above a list. Its screen calls UpdateElement at the end of every frame.
class FloatingHeader : public Stage::Component {
public:
    static MemberTable const& Members();

    // The heads are children of the view's content, anchored at its top.
    void Setup(std::vector<Handle<TextElement>> headers, Stage::ScrollView* scrollRect);
    void Clear();
    void UpdateElement();

protected:
    void OnCreate() override;

private:
    Handle<TextElement> _textElement; // The copy.
    Handle<Stage::ScrollView> _scrollRect;
    std::vector<Handle<TextElement>> _headers;
    int _currentHeader = -1;
    float _restingY = 0;
};

}
