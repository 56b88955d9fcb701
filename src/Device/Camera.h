#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Device/Provided.h"

namespace Lark::Device {

enum class CameraSide { Default = -1, Rear = 0, Front = 1 }; // The front camera faces the user.

struct CameraFrame {
    int Width = 0;
    int Height = 0;
    std::vector<uint32_t> Pixels; // R, G, B, A; the first row is the top one.
};

// The device's camera. Using it needs a permission.
class Camera : public Provided<Camera> {
public:
    // False when it can't be opened: it is open already, here or in another application, or there is none.
    virtual bool Open(CameraSide side) = 0;
    virtual void Close() = 0;
    virtual bool IsOpen() const = 0;

    // The latest frame, at preview size. Null if there is no new frame since the last call.
    virtual CameraFrame const* NextFrame() = 0;
    virtual CameraFrame TakePhoto() = 0; // In full size.

    static std::unique_ptr<Camera> Create(); // The machine's own if it has one.
    static std::unique_ptr<Camera> CreatePainted(); // It sees a golf course.
};

// A camera for tests, which supply its frames.
class SimulatedCamera final : public Camera {
public:
    bool Open(CameraSide side) override
    {
        if (IsBusy || _isOpen)
            return false;
        Side = side;
        _isOpen = _isNew = true;
        return true;
    }
    void Close() override { _isOpen = false; }
    bool IsOpen() const override { return IsBusy || _isOpen; }
    CameraFrame const* NextFrame() override { return std::exchange(_isNew, IsMoving) ? &Frame : nullptr; }
    CameraFrame TakePhoto() override { return Frame; }

    CameraFrame Frame{4, 4, std::vector<uint32_t>(16, 0xff408020)};
    CameraSide Side = CameraSide::Default; // Which was opened last.
    bool IsMoving = false; // There is always a newer frame.
    bool IsBusy = false; // Another application has it.

private:
    bool _isOpen = false;
    bool _isNew = false;
};

}
