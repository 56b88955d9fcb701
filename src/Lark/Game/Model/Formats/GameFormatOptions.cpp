/*
 * Reads the choices for format settings from a JSON resource and translates between three views of
 * a choice: its position in the list, the scoring engine's number and the shown text. Values and
 * GEValues are parallel lists, so entry i of one belongs to entry i of the other.
 */
#include "Lark/Game/Model/Formats/GameFormatOptions.h"

#include <algorithm>

#include "Core/Format.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Resources.h"

namespace Lark::Game::GameFormatOptions {

int Option::GetValueIndexByGEValue(int geValue) const
{
    // With GEValues of 2, 1, 3 the number 3 gives index 2. An unknown 9 gives 0, the same as the
    // number 2 does.
    auto const found = std::ranges::find(GEValues, geValue);
    return found == GEValues.end() ? 0 : int(found - GEValues.begin());
}

std::vector<std::string> Option::GetLocalizedValues() const
{
    std::vector<std::string> texts;
    // The key is made from the engine's number, not from the position, so reordering both lists
    // together keeps the texts. For GEValues of 1, 3 the second key ends in "Value3".
    for (size_t i = 0; i < Values.size(); ++i)
        texts.push_back(Texts::ScriptLocalization::Get(
            Format::Text("GameFormatOption_{0}_Value{1}", Name, GetGEValue(int(i))), Values[i]));
    return texts;
}

std::string Option::GetValueByGEValue(int geValue) const
{
    auto const texts = GetLocalizedValues();
    size_t const index = size_t(GetValueIndexByGEValue(geValue));
    // Empty when there are no values, or fewer of them than engine numbers.
    return index < texts.size() ? texts[index] : std::string();
}

int Option::GetGEValue(int valueIndex) const
{
    return valueIndex >= 0 && size_t(valueIndex) < GEValues.size() ? GEValues[size_t(valueIndex)] : -1;
}

MemberTable const& Option::Members()
{
    static auto const table = MemberTable::Of<Option>({
        Field<&Option::Name>(),
        Field<&Option::Values>(),
        Field<&Option::GEValues>(),
    });
    return table;
}

Option const* GetOptionByName(std::string_view name)
{
    static std::vector<Option> options;
    // A failed load leaves the list empty, so the next call reads the resource again. Once filled,
    // the list doesn't change, and the returned pointers stay valid.
    if (options.empty()) {
        auto loaded =
            Json::Read<std::vector<Option>>(Stage::Resources::Read(Stage::Resources::Find("GameFormatOptions.json")));
        if (loaded.HasError())
            Log::Error("GameFormatOptions.json: " + loaded.Error()->Message);
        else
            options = std::move(loaded).Value();
    }
    auto const found = std::ranges::find(options, name, &Option::Name);
    return found == options.end() ? nullptr : &*found;
}

}
