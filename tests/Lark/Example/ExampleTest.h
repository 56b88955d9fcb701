#pragma once

#include "Lark/AppTest.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/Languages.h"
#include "Stage/Resources.h"

namespace Lark::Example {

// The application with what the example would add to resources/: its route and its texts.
struct ExampleTest : Testing::AppTest {
    ExampleTest()
    {
        Shell::Router::AddRoute({.Path = "/example/rounds/:userid", .Template = "UI/Example/RoundHistory"});
        auto const texts = Stage::Resources::Read(Stage::Resources::Folder() + "/../tests/Lark/Example/Example.csv");
        REQUIRE_FALSE(Texts::Languages::Import(texts));
    }
};

}
