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

// Looks again each time that the signed-in user's record is another.
class UserGate : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnEnable() override { Refresh(); }

private:
    virtual bool IsOpen() const = 0;
    void Refresh();

    Handle<Stage::Node> _target;
    Subscription _userChange;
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
