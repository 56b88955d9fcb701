/*
 * Declares the screen for the birthday, which is opened through TryOpen and left through
 * OnClick_Confirm.
 */
#pragma once

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Api/Model/UserObject.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class DatePicker;

}

namespace Lark::Account {

// Asks for the birthday if the account has none, at most once per run.
class AddBirthday : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();
    // Lets TryOpen ask again within the same run.
    static void ResetAll() { _tempAsked = false; }

    static void TryOpen(Api::UserObjectPtr const& user);

    Task<> OnClick_Confirm();
    void OnClick_Info();

    // Together with the empty back handler this keeps the screen up until OnClick_Confirm releases
    // it.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override {}

private:
    void Setup();

    Handle<Controls::DatePicker> _picker;
    // Static, because it must outlast the screen, which is released after each answer.
    static inline bool _tempAsked = false;
    Stage::LatestLoad _saving{this, Stage::LatestLoad::Until::Released};
};

}
