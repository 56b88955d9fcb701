/*
 * Finds the display texts of game formats under keys made from the format id, and composes titles
 * and the options list from them. The plain getters share TextOf, while the composed titles call
 * the plain getters. For the options list, the defaults of the format decide which lines appear
 * and the config of the game supplies their values.
 */
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"

#include "Core/Format.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Formats/GameFormatOptions.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Game {

namespace {

// Format 5 with the part "Title" gives the key "GameFormat_5_Title".
std::string TermOf(int64_t formatId, std::string_view part)
{
    return Format::Text("GameFormat_{0}_{1}", formatId, part);
}

// Format 0 gives an empty text without any lookup, even if a default value is passed.
std::string TextOf(int64_t formatId, std::string_view part, std::string_view defaultValue = {})
{
    return formatId == 0 ? std::string() : Texts::ScriptLocalization::Get(TermOf(formatId, part), defaultValue);
}

std::string OnOrOff(bool isOn)
{
    return isOn ? Texts::ScriptLocalization::Get("GameFormatOption_On", "ON")
                : Texts::ScriptLocalization::Get("GameFormatOption_Off", "OFF");
}

}

std::string GameFormatLocalizer::GetTitle(int64_t formatId) const { return TextOf(formatId, "Title"); }

std::string GameFormatLocalizer::GetSubTitle(int64_t formatId) const { return TextOf(formatId, "SubTitle"); }

std::string GameFormatLocalizer::GetHeaderText(int64_t formatId) const { return TextOf(formatId, "Header"); }

std::string GameFormatLocalizer::GetDescription(int64_t formatId, std::string_view defaultValue) const
{
    return TextOf(formatId, "Description", defaultValue);
}

std::string GameFormatLocalizer::GetFullTitle(int64_t formatId) const
{
    auto const subtitle = GetSubTitle(formatId);
    // The blank is added only together with a subtitle, so a title that stands alone does not end
    // in one.
    return Text::IsBlank(subtitle) ? GetTitle(formatId) : GetTitle(formatId) + " " + subtitle;
}

std::string GameFormatLocalizer::GetGameSetupTitle(int64_t formatId) const
{
    // The result is tested before it is used: a format without settings is treated like one that
    // shows no subtitle.
    auto const format = GameFormatSettings::Get(formatId);
    return GetTitle(formatId) + " " + (format && format->ShowSubtitleInGameSetup ? GetSubTitle(formatId) : "");
}

std::string GameFormatLocalizer::GetTournamentTitle(int64_t formatId) const
{
    // Individual match play goes by another name in tournaments. Its normal title is not lost but
    // moves to GetTournamentSubTitle, so the two methods must be changed together.
    if (formatId == Game::GameFormat::MatchPlayIndividual)
        return Texts::ScriptLocalization::Get("RvB_Formats_Singles");
    return formatId == 0 ? "" : Texts::ScriptLocalization::Get(TermOf(formatId, "Title"));
}

std::string GameFormatLocalizer::GetTournamentSubTitle(int64_t formatId) const
{
    // Shows the title that GetTournamentTitle has replaced. The format's own subtitle is left out
    // here.
    if (formatId == Game::GameFormat::MatchPlayIndividual)
        return Texts::ScriptLocalization::Get(TermOf(formatId, "Title"));
    return formatId == 0 ? "" : GetSubTitle(formatId);
}

std::string GameFormatLocalizer::GetPlayersModeText(int64_t formatId) const
{
    // Pairs are a kind of team game, so this test has to come first; IsPairFormat is asked only
    // about formats that passed it.
    if (!GameFormatSettings::IsTeamGame({formatId}))
        return Texts::ScriptLocalization::Get("Individual");
    return GameFormatSettings::IsPairFormat({formatId}) ? Texts::ScriptLocalization::Get("Pair")
                                                        : Texts::ScriptLocalization::Get("Team");
}

std::string GameFormatLocalizer::BuildGameFormatOptionsList(
    int64_t formatId, GameFormatConfig const& config, bool isEighteenHoles) const
{
    constexpr std::string_view Line = "{0}: <b>{1}</b>\n";
    // An empty optional or a None among the defaults means that the format does not have the
    // setting. Its line is then left out, whatever the config holds.
    auto const defaults = GameFormatSettings::GetDefaultSettings(formatId);
    std::string text;
    auto const add = [&](bool isOffered, GameFormatSettingType type) {
        if (isOffered)
            text += GetLocalizedOptionWithValue(Line, type, config);
    };
    add(defaults.TieBreakRule != TieBreakRule::None, GameFormatSettingType::TieBreakRule);
    // Both defaults must be there for the format to have lives at all. The length of the round
    // then picks one of the two settings, so there is never a line for each.
    add(defaults.RudevLivesFor9 && defaults.RudevLivesFor18,
        isEighteenHoles ? GameFormatSettingType::RudevLives18 : GameFormatSettingType::RudevLives9);
    add(defaults.SkinsValue.has_value(), GameFormatSettingType::SkinsWagerValue);
    add(defaults.UseSkinsCarryover.has_value(), GameFormatSettingType::SkinsCarryOver);
    add(defaults.StablefordFormatType != StablefordFormatType::None, GameFormatSettingType::StablefordType);
    add(defaults.NumberOfResultsToSelect.has_value(), GameFormatSettingType::NumOfResultsToSelect);
    // Written out here instead of through add, which would show the value from the config; this
    // format shows ON even if the config says otherwise.
    if (formatId == Game::GameFormat::StrokePlayLowScratchNet) // Always played with handicaps.
        text += Format::Text(Line, GetLocalizedOption(GameFormatSettingType::UseHandicaps), OnOrOff(/*isOn=*/true));
    else
        add(/*isOffered=*/true, GameFormatSettingType::UseHandicaps);
    // These settings only refine play with handicaps, so they are skipped when the config has
    // handicaps off.
    if (config.UseHandicaps) {
        add(/*isOffered=*/true, GameFormatSettingType::UsePlayingHandicaps);
        add(/*isOffered=*/true, GameFormatSettingType::HandicapPercentage);
        add(defaults.UseMatchPlayHandicaps.has_value(), GameFormatSettingType::UseMatchplayHandicaps);
    }
    return text;
}

std::string GameFormatLocalizer::GetLocalizedOption(GameFormatSettingType type) const
{
    // The name is part of the key: a setting called X has its label under
    // "GameFormatOption_X_Label". A type without a name gets an empty label and no lookup.
    auto const name = Game::GameFormatSettingTypeExtensions::GetGeParamKey(type);
    return name.empty() ? "" : Texts::ScriptLocalization::Get(Format::Text("GameFormatOption_{0}_Label", name));
}

std::string GameFormatLocalizer::GetLocalizedValueForOption(
    GameFormatSettingType type, GameFormatConfig const& config) const
{
    using namespace GameFormatSettingTypeExtensions;
    // On/off settings read a bool from the config, the others an integer. A percentage of 85
    // becomes "85%"; any type not listed gets the text that its option has for the integer, or an
    // empty text when there is no such option.
    switch (type) {
    case GameFormatSettingType::UseHandicaps:
    case GameFormatSettingType::UsePlayingHandicaps:
    case GameFormatSettingType::SkinsCarryOver:
    case GameFormatSettingType::UseMatchplayHandicaps:
        return OnOrOff(GetConfigBoolValue(type, config));
    case GameFormatSettingType::HandicapPercentage:
        return Format::Text("{0}%", GetConfigIntValue(type, config));
    default:
        auto const option = Game::GameFormatOptions::GetOptionByName(GetGeParamKey(type));
        return option ? option->GetValueByGEValue(GetConfigIntValue(type, config)) : "";
    }
}

std::string GameFormatLocalizer::GetLocalizedOptionWithValue(
    std::string_view pattern, GameFormatSettingType type, GameFormatConfig const& config) const
{
    return Format::Text(pattern, GetLocalizedOption(type), GetLocalizedValueForOption(type, config));
}

}
