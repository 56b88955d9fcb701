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

// Publishes the file that came for the target under a new path and returns that. None has come: returns nothing.
std::optional<std::string> TakeUpload(Request const& request, std::string const& target, Wanted wanted);

// Deletes the published files whose paths begin like this, "users/7/", once the call has succeeded.
void DeleteMedia(Request& request, std::string const& start);

}
