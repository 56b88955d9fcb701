#pragma once

#include "Stage/Drawing/Texture.h"

namespace Lark::Media::Qr {

// Where a Decoder gets its pictures.
class ISource {
public:
    virtual ~ISource() = default;

    // The latest picture, readable, or null. It is never changed afterwards, so a worker may read it.
    virtual Stage::TexturePtr Texture() const = 0;
};

// The device's rear camera.
class PhoneCameraSource final : public ISource {
public:
    ~PhoneCameraSource() override { Stop(); }

    bool Play(); // False when the camera can't be opened.
    void Stop();
    bool Update(); // True when there is a new picture.
    Stage::TexturePtr Texture() const override { return _texture; } // Null while it is stopped.

private:
    bool _isRunning = false;
    Stage::TexturePtr _texture;
};

}
