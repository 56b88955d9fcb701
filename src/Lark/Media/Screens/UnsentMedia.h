#pragma once

#include <string>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Media/Model/MediaData.h"

// Keeps the photo or video that belongs to a text (Controls::UnsentText) until both have been sent, under the text's
// key. One that was taken for a post or a message is nowhere else.
namespace Lark::Media::UnsentMedia {

Task<> Keep(std::string key, MediaData media); // Not while another one is on its way.
MediaData Load(std::string const& key); // Without its picture. Of no type if there is none, or it is on its way.
void Drop(std::string const& key);
Task<ErrorPtr> DropOnceSent(std::string key, Task<ErrorPtr> sending); // The text, too.
bool IsOnItsWay(std::string const& key);

}
