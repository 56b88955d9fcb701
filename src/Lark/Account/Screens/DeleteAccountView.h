#pragma once

#include "Core/Task.h"
#include "Stage/Component.h"

namespace Lark::Account {

// Asks before an account is deleted, and deletes it. The settings open "UI/Views/DeleteAccountView" over themselves.
class DeleteAccountView : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> OnClick_Delete();
    void OnClick_Cancel() { Close(); }
    void Close();

private:
    Task<> Delete();
};

}
