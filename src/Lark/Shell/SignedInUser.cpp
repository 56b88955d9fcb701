/*
 * Answers who is signed in by asking the registered services, and gives 0 or null if the service
 * is absent.
 */
#include "Lark/Shell/SignedInUser.h"

#include "Lark/Api/Session.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Shell {

int64_t SignedInUserId()
{
    auto const session = Services::Get<Api::ISession>();
    return session && session->Data().IsValid() ? session->Data().UserId : 0;
}

Api::UserObjectPtr SignedInUser()
{
    auto const current = Services::Get<CurrentUser>();
    return current ? current->User() : nullptr;
}

}
