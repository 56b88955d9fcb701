#pragma once

#include <cstdint>
#include <string>

#include "Core/Task.h"
#include "Stage/Drawing/Texture.h"

// Where the picture of a measured shot goes. Each tells the golfer when it fails, and then gives false.
namespace Lark::Maps::ShotPicture {

Task<bool> PostToFeed(Stage::TexturePtr picture, int64_t roundId, std::string text, std::string draft);
Task<bool> SaveToGallery(Stage::TexturePtr picture);

}
