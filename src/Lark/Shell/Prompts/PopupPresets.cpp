/*
 * Looks up popup presets by id in a list that is read from Popups.json once, at the first lookup,
 * and kept for the rest of the run.
 */
#include "Lark/Shell/Prompts/PopupPresets.h"

#include <algorithm>

#include "Core/Json.h"
#include "Core/Log.h"
#include "Stage/Resources.h"

namespace Lark::Shell::PopupPresets {

UIPopupPreset const* Find(std::string_view id)
{
    static auto const presets = [] {
        std::vector<UIPopupPreset> read;
        if (auto const error = Json::ReadInto(read, Stage::Resources::Read(Stage::Resources::Find("Popups.json"))))
            Log::Error("Popups.json: " + error->Message);
        return read;
    }();
    auto const preset = std::ranges::find(presets, id, &UIPopupPreset::Id);
    // The pointer leads into the kept list, which never changes after the reading.
    return preset == presets.end() ? nullptr : &*preset;
}

}
