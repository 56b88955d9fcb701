#pragma once

#include "Core/Error.h"

// Whose failure an error is. It has the number of the session in which its work began, so that nobody else is told of it.
namespace Lark::SessionErrors {

int CurrentNumber(); // Another one when the user, or the server, has changed.
ErrorPtr Mark(ErrorPtr error, int sessionNumber);
bool IsOfFormerSession(Error const& error);
ErrorPtr Ended(); // For work that can't go on because its user has gone.

}
