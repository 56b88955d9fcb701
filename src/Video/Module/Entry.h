#pragma once

#include "Video/Decoder.h"

// All that the module shows. The caller owns the decoder.
extern "C" __attribute__((visibility("default"))) Lark::Video::Decoder* LarkOpenVideo(
    std::shared_ptr<std::istream> const& file, Lark::Video::Options const& options);
