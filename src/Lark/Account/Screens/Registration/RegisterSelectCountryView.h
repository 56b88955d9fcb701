/*
 * Declares a step that lists the countries and, after a short pause, moves on with the chosen one.
 */
#pragma once

#include "Core/Task.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Stage/LatestLoad.h"

namespace Lark::Account {

class CountriesContentFiller;

// The registration step that asks for the user's country.
class RegisterSelectCountryView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void OnPrevious(MainViewController* host) override;

    static MemberTable const& Members();

private:
    Task<> SelectCountry(Courses::CountryObject country);

    Handle<CountriesContentFiller> _countriesContentFiller;
    int _selectionPostDelay = 150;
    // Waiting while the pause after a tap runs; SelectCountry checks this to drop further taps.
    Stage::LatestLoad _selection{this};
};

}
