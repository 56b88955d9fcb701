#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Stage/Component.h"

// Show or hide a node by settings and by the signed-in user.
namespace Lark::Controls {

// Shown while a setting of the application is true.
class EnableInAppSettings : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;

private:
    Handle<Stage::Node> _target;
    std::string _key;
};

// Checks again whenever the signed-in user's record or the settings change.
class UserGate : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnEnable() override { Refresh(); }

private:
    virtual bool IsOpen() const = 0;
    virtual Handle<Stage::Node> const& Target() const { return _target; }
    void Refresh();

    Handle<Stage::Node> _target;
    Subscriptions _changes;
};

// Shown where a setting names the user's country.
class EnableForCountryInAppSettings : public UserGate {
public:
    static MemberTable const& Members();

private:
    bool IsOpen() const override;

    std::string _key;
};

// Has one state for the listed countries and the other for all else.
class SetStateForCountries : public UserGate {
public:
    static MemberTable const& Members();

private:
    bool IsOpen() const override;

    std::vector<int64_t> _countryIds;
    bool _state = false;
};

}
