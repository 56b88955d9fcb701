#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

// Rows and headers that only show texts.
namespace Lark::Controls {

class TwoTextElement : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(std::string_view title, std::string_view content);

private:
    Handle<Stage::Label> titleField;
    Handle<Stage::Label> contentField;
};

// Sets the texts of the active descendant nodes whose names match.
class GenericElementTextPopulater : public Stage::Component {
public:
    void SetData(std::map<std::string, std::string> const& texts);
};

// Shows the application's version on its node's label.
class VersionText : public Stage::Component {
protected:
    void OnEnable() override;
};

// The title above a part of a page, with a button for more.
class WidgetHeader : public Stage::Component {
public:
    static MemberTable const& Members();

    // The values stand for {0}, {1}... in the title's text.
    void Setup(bool showButton, std::vector<std::string> const& values = {});

protected:
    void OnCreate() override;

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Node> _button;
    std::string _term; // That of the title.
};

}
