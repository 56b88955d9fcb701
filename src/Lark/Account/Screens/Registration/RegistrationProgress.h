#pragma once

#include <optional>
#include <string>

#include "Core/DateTime.h"
#include "Core/Error.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Api/Model/UserConfig.h"
#include "Lark/Courses/Model/ClubObject.h"
#include "Lark/Courses/Model/CountryObject.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Account {

class RegisterView;

// What somebody has answered on the way to an account, besides name and password, which the form keeps.
class RegistrationProgress : public Trackable {
public:
    std::optional<Courses::CountryObject> SelectedCountry;
    std::optional<Courses::State> SelectedState;
    Courses::ClubObjectPtr SelectedClub;
    std::optional<DateTime> BirthDate;
    Api::Gender Gender = Api::Gender::unknown;
    Stage::TexturePtr Picture; // Of the profile.

    // Makes the account. The handicap is that of the keypad. After a failure everything is as it was.
    Task<ErrorPtr> Register(std::string handicap, RegisterView const& registerView);
    void Clear(); // Everything but the gender.
};

}
