#pragma once

#include <optional>
#include <string>

#include "Backend/Api.h"

namespace Lark::Backend {

// The record of a picture or film on the static server.
JsonObject ShowMedia(Request const& request, std::string const& path);

// An address that takes one file for `target`, a path without its extension ("users/7/Avatar").
JsonObject OfferUpload(Request const& request, std::string const& target);

enum class Wanted { Picture, PictureOrFilm };

// Publishes the file that came for the target under a new path and returns that. Nothing if a former call has done so,
// whose answer may have got lost. Refuses if none has come: a phone believes what the login page of a network says.
std::optional<std::string> TakeUpload(Request& request, std::string const& target, Wanted wanted);

// Deletes all files that have come for the target, but for the one under the path `kept`, once the call has succeeded.
// Whoever deletes or replaces what shows a file calls it.
void DeleteMedia(Request& request, std::string const& target, std::string const& kept = {});

}
