/*
 * Translates the leading word of a generated name and keeps what follows.
 */
#include "Lark/Game/Model/Wording/NameLocalizer.h"

#include "Core/Text.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Game {

std::string NameLocalizer::GetLocalisedName(std::string_view full, std::span<std::string_view const> prefixes) const
{
    for (auto const prefix : prefixes) {
        // The prefix is both the key and the fallback text. Trimming the rest of "Group 2" to "2"
        // avoids a double blank.
        if (!full.empty() && full.starts_with(prefix))
            return Texts::ScriptLocalization::Get(prefix, prefix) + " "
                + std::string(Text::Trim(full.substr(prefix.size())));
    }
    return std::string(full);
}

}
