#pragma once

#include "Core/Task.h"

namespace Lark::Settings {

struct SettingConfig;

}

namespace Lark::Account {

// A row of a settings page. resources/UserSettingsConfig.json names its template and the pages that have it.
class ISettingsRow {
public:
    virtual ~ISettingsRow() = default;

    // The row comes from the pool and is active by now; it may hide itself. The entry outlives it.
    virtual void Init(Settings::SettingConfig const& config) = 0;

    // Ends once the last edit has been checked. False if it was refused: the golfer has been told, and stays.
    virtual Task<bool> CheckEdit() { return Task<bool>::FromValue(true); }
};

}
