/*
 * Declares the list of formats to choose from; the caller decides through FillRow what a row
 * shows, while this class decides where it goes.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Stage/Component.h"

namespace Lark::Stage {
class ScrollView;
}

namespace Lark::Setup {

class GameFormatListElement;

// Formats to choose from, under heads for singles, pairs and teams: UI/Setup/Formats/Sections.
class GameFormatSections final : public Stage::Component {
public:
    using FillRow = std::function<void(GameFormatListElement& row, int64_t formatId)>;

    static MemberTable const& Members();

    void Show(std::vector<int64_t> formats, FillRow const& fill);
    void ScrollToStart();

private:
    void MakeRows();

    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Node> _noSideGameContainer;
    std::vector<Handle<Stage::Node>> _containers; // By PlayersMode, each inside its section.
    Handle<Stage::Node> _gameFormatTemplate;
    Handle<Stage::Node> _noSideFormatTemplate;
    Handle<Stage::Node> _nothingOffered;
    // The formats that the present rows were made for. Show compares a new offer with them.
    std::vector<int64_t> _formats;
    // One row for each entry of _formats, in the same order.
    std::vector<Handle<GameFormatListElement>> _instantiated;
};

}
