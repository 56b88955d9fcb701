/*
 * Chooses a term by narrowing down the rules and taking the least shown of their variations. The
 * constructor drops unusable rules and loads the counts. Pick filters by the round and then by the
 * highest priority, PickSingle by prefix alone, and both end in TakeLeastShown, which raises the
 * count of its choice in _showCounts.
 */
#include "Lark/Achievements/Services/MotivationalEngine.h"

#include <algorithm>
#include <limits>

#include "Core/CollectionExtensions.h"
#include "Core/Format.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Achievements {

namespace {

constexpr char TimesShownKey[] = "MotivationalEngine.LastUsedCounts";

// Without a crash reporter the message is dropped.
void Report(std::string const& message)
{
    if (auto const reporter = Services::Get<Analytics::CrashReport>())
        reporter->LogError(message);
}

// The checks don't exclude each other, so one rule can bring several reports. The result depends
// on the prefix alone.
bool CheckRule(MotivationalRule const& rule)
{
    if (rule.MaxValue < rule.MinValue)
        Report(Format::Text(
            "RS::MotivationalRule: Invalid range on MotivationalRule {0}: min > max", EnumText(rule.Type)));
    if (rule.Type == RuleType::None)
        Report("RS::MotivationalRule: RuleType is None for (" + rule.Prefix + "), cannot evaluate rule.");
    if (rule.Prefix.empty())
        Report("RS::MotivationalRule: LokaliseKey is null or empty, cannot evaluate rule.");
    return !rule.Prefix.empty();
}

}

MotivationalEngine::MotivationalEngine(Storage::AppData& appData, std::vector<MotivationalRule> rules)
    : _appData(appData), _rules(std::move(rules)), _showCounts(appData.Get<std::map<std::string, int>>(TimesShownKey))
{
    std::erase_if(_rules, [](auto const& rule) { return !CheckRule(rule); });
    for (auto const& rule : _rules) {
        auto const terms = rule.Variations();
        // One unknown variation resets the whole rule: counts of 7 and 7 next to a new term become
        // 0, 0 and 0.
        if (std::ranges::all_of(terms, [this](auto const& term) { return _showCounts.contains(term); }))
            continue;
        for (auto const& term : terms) // Otherwise a new variation would be the only one shown until it has caught up.
            _showCounts[term] = 0;
    }
    _appData.Set(TimesShownKey, _showCounts);
}

std::optional<std::string> MotivationalEngine::Pick(UserRoundContext const& round)
{
    auto rules = _rules;
    std::erase_if(rules, [&](auto const& rule) { return !rule.IsApplicable(round); });
    if (rules.empty())
        return std::nullopt;
    // Needs at least one rule, hence the return above. The value is copied from one of them, so
    // the exact comparison below finds that rule again.
    float const top = std::ranges::max(rules, {}, &MotivationalRule::Priority).Priority;
    std::erase_if(rules, [top](auto const& rule) { return rule.Priority != top; });
    auto const term = TakeLeastShown(rules);
    _appData.Set(TimesShownKey, _showCounts);
    return term;
}

std::optional<std::string> MotivationalEngine::PickSingle(std::string_view prefix)
{
    auto rules = _rules;
    std::erase_if(rules, [prefix](auto const& rule) { return !rule.Prefix.starts_with(prefix); });
    if (rules.empty())
        Report(Format::Text("RS::MotivationalEngine:PickSingle No candidates found for prefix '{0}'", prefix));
    return TakeLeastShown(rules);
}

std::optional<std::string> MotivationalEngine::TakeLeastShown(std::vector<MotivationalRule> const& rules)
{
    std::vector<std::string> pool;
    for (auto const& rule : rules)
        std::ranges::move(rule.Variations(), std::back_inserter(pool));
    // Taking the minimum of an empty pool would be undefined. This also covers a PickSingle
    // without candidates.
    if (pool.empty())
        return std::nullopt;
    // The minimum is the first of equals, so the shuffle decides between ties: with counts 2, 1
    // and 1 either of the last two can win.
    std::ranges::shuffle(pool, CollectionExtensions::RandomNumbers());
    auto const term = std::ranges::min(pool, {}, [this](auto const& candidate) { return _showCounts[candidate]; });
    // Stops at the largest int, since going past it would be undefined.
    if (int& count = _showCounts[term]; count < std::numeric_limits<int>::max())
        ++count;
    return term;
}

}
