/*
 * Repaints a whole list of tab parts for one selected index, so callers needn't remember which tab
 * was selected before. The selected entry gets the active look and the rest the inactive one. An
 * index that matches no entry, such as -1, therefore deselects them all.
 */
#pragma once

#include <vector>

#include "Stage/ComponentExtensions.h"
#include "Stage/Drawing/Image.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Text/Label.h"

// Helpers that highlight the selected tab. Entry i of each list belongs to tab i, and may be missing.
namespace Lark::Controls::TabLooks {

inline void ShowOnly(std::vector<Handle<Stage::Node>> const& nodes, int index)
{
    // Deselects the others first, in case two tabs share a node.
    for (int i = 0; i < int(nodes.size()); ++i)
        if (i != index)
            Stage::SceneNodeExtensions::SetActiveIfNeeded(nodes[std::size_t(i)], false);
    // With nodes A, A, B and index 0, the loop switches A off for tab 1 and this turns it on
    // again. In a single pass A would end up hidden.
    if (index >= 0 && index < int(nodes.size()))
        Stage::SceneNodeExtensions::SetActiveIfNeeded(nodes[std::size_t(index)], true);
}

template<typename T>
void EnableOnly(std::vector<Handle<T>> const& graphics, int index)
{
    for (int i = 0; i < int(graphics.size()); ++i)
        Stage::ComponentExtensions::SetEnabled(graphics[std::size_t(i)], i == index);
}

template<typename T>
void Colour(std::vector<Handle<T>> const& graphics, int index, Stage::Color const& active, Stage::Color const& inactive)
{
    for (int i = 0; i < int(graphics.size()); ++i) {
        if (auto const& graphic = graphics[std::size_t(i)])
            graphic->SetColor(i == index ? active : inactive);
    }
}

inline void SwapSprites(std::vector<Handle<Stage::Graphic>> const& graphics, int index, Stage::SpritePtr const& active,
    Stage::SpritePtr const& inactive)
{
    for (int i = 0; i < int(graphics.size()); ++i) {
        // The cast gives null for a missing entry and for a graphic that isn't an Image, so both
        // are skipped.
        if (auto const image = dynamic_cast<Stage::Image*>(graphics[std::size_t(i)].Get()))
            image->SetSprite(i == index ? active : inactive);
    }
}

inline void SetWeights(std::vector<Handle<Stage::Label>> const& texts, int index, int active, int inactive)
{
    for (int i = 0; i < int(texts.size()); ++i) {
        if (auto const& text = texts[std::size_t(i)])
            text->ChangeStyle([&](Stage::TextStyle& style) { style.Weight = i == index ? active : inactive; });
    }
}

}
