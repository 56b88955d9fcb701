#pragma once

#include "Lark/AppTest.h"

#include "Device/Links.h"
#include "Lark/Api/RequestWrapper.h"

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

// Fills in the form that Lark has opened in the browser, and follows the link back.
inline void SignInInBrowser(Testing::AppTest& app, std::string const& number)
{
    auto& opened = app.Phone<Device::SimulatedLinks>().Opened;
    REQUIRE(app.WaitUntil([&] { return !opened.empty(); }));
    Api::RequestWrapper form(std::exchange(opened, {}).back(), Device::HTTPMethod::POST, APILogging::Error);
    auto const page = app.Await(form.SetField("number", number).SetField("password", app.Server.Password()).Send());
    auto const& html = page.Value()->Body;
    auto const start = html.find("corvelapp://");
    app.Open(html.substr(start, html.find('"', start) - start));
}

// On the screen that sends a card in.
inline void SendWithMarker(Testing::AppTest& app)
{
    app.Tap("Choose marker");
    app.TapNode("FirstName");
    app.Type("Owen");
    app.TapNode("LastName");
    app.Type("Hartley");
    app.Tap("Confirm");
    app.Tap("Send scorecard");
}

}
