#pragma once

#include "Lark/AppTest.h"

namespace Lark::Handicaps {

// These two begin on the page that introduces the federation, and end on the confirmation if the login is right.

inline void SignInWithGolfId(Testing::AppTest& app, std::string const& birthday, std::string const& number)
{
    app.Tap("Link account");
    app.TapNode("Prefix");
    app.Type(birthday);
    app.Type(number); // The focus has moved on.
    app.TapNode("Password");
    app.Type(app.Server.Password());
    app.TapNode("LoginButton");
}

inline void SignInWithGolferId(Testing::AppTest& app, std::string const& id)
{
    app.Tap("Link account");
    app.TapNode("UserName");
    app.Type(id);
    app.TapNode("Password");
    app.Type(app.Server.Password());
    app.TapNode("LoginButton");
}

}
