#pragma once

#include <optional>
#include <string>

#include "Core/DateTime.h"
#include "Core/Error.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Gender.h"
#include "Lark/Courses/Model/ClubObject.h"
#include "Lark/Courses/Model/CountryObject.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Account {

class RegisterView;

// The answers collected during registration, except name and password, which the form keeps.
class RegistrationProgress : public Trackable {
public:
    std::optional<Courses::CountryObject> SelectedCountry;
    std::optional<Courses::State> SelectedState;
    Courses::ClubObjectPtr SelectedClub;
    std::string Handicap; // As typed. Empty until then.
    std::optional<DateTime> BirthDate;
    Lark::Gender Gender = Lark::Gender::unknown;
    Stage::TexturePtr Picture; // Of the profile.

    // Creates the account, with the handicap from the keypad. A failure changes nothing.
    Task<ErrorPtr> Register(std::string handicap, RegisterView const& registerView);
    void Clear(); // Everything but the gender.
};

}
