#pragma once

#include <vector>

#include "Core/Task.h"
#include "Stage/Component.h"

namespace Lark::Settings {

struct PageConfig;

}

namespace Lark::Account {

// The column with the rows of one page of the settings. Rows that follow each other share a card; a template with
// Tag="alone" stands between the cards.
class SettingsList final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(Settings::PageConfig const& page);
    void Clear();
    Task<bool> CheckEdits(); // False if one was refused.

private:
    Stage::Node* AddCard(); // Returns the parent of its rows.

    Handle<Stage::Node> _cardTemplate;
    std::vector<Handle<Stage::Node>> _instantiated;
};

}
