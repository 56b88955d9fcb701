/*
 * Reads an error with an inner one from JSON and checks which fields arrive and what the missing
 * ones become.
 */
#include "Core/ErrorWrapper.h"

#include <doctest/doctest.h>

#include "Core/Json.h"

using namespace Lark;

TEST_CASE("The error in an answer is recognised, with its chain")
{
    auto const answer = Json::Read<ErrorWrapper>(
        R"({"Error":{"Message":"No game","Code":400,"SubCode":1000,"StatusCode":-1,"Severity":1,"Metadata":{"a":1},)"
        R"("InternalError":{"Code":1}}})");

    // The value may only be used if reading succeeded.
    REQUIRE_FALSE(answer.HasError());
    auto const error = answer.Value().Error;
    CHECK(error == Error::InvalidGame());
    // Checked separately, as equality ignores the message.
    CHECK(error->Message == "No game");
    CHECK(error->IsWarning());
    CHECK(error->InternalError->Code == 1);
    // A missing subcode becomes 0, not the -1 that Error::Make uses.
    CHECK(error->InternalError->SubCode == 0);
    CHECK(error->InternalError->Severity == ErrorSeverity::Error);
    // The answer had metadata, but it isn't taken over.
    CHECK(error->Metadata().empty());
}
