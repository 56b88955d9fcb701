// The machine's first camera, through the kernel's video interface. It has never been run with a real camera.
#include <fcntl.h>
#include <linux/videodev2.h>
#include <sys/ioctl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <span>

#include "Device/Camera.h"

namespace Lark::Device {

namespace {

constexpr char Path[] = "/dev/video0";
constexpr auto Capture = V4L2_BUF_TYPE_VIDEO_CAPTURE;

// Whole-number arithmetic in which 256 stands for one; the added 128 rounds. Without colour, where
// u and v are 128, y = 16 gives 128 / 256 = 0 and y = 235 gives 65390 / 256 = 255 in each channel.
// Red ends up in the lowest byte and alpha, always 255, in the highest.
uint32_t ToRgba(int y, int u, int v)
{
    auto const channel = [light = 298 * (y - 16) + 128](
                             int colour) { return uint32_t(std::clamp((light + colour) / 256, 0, 255)); };
    u -= 128;
    v -= 128;
    return channel(409 * v) | channel(-100 * u - 208 * v) << 8 | channel(516 * u) << 16 | 0xff000000;
}

// The driver fills mapped buffers in turn; NextFrame takes a filled one, converts it into _frame
// and queues it again. As there is one _frame, the pointer that NextFrame returns shows the new
// picture after the next successful call.
class Webcam final : public Camera {
public:
    ~Webcam() override { Close(); }

    bool Open(CameraSide) override
    {
        if (IsOpen())
            return false;
        // Without O_NONBLOCK, NextFrame would wait for the camera; with it, the request fails when
        // no picture is ready, and the caller gets null.
        _file = open(Path, O_RDWR | O_NONBLOCK | O_CLOEXEC);
        auto type = Capture;
        // The order matters: the format determines how large the buffers must be, and they are
        // queued before the stream starts. If a step fails, Close undoes the earlier ones.
        if (IsOpen() && !(ChooseFormat() && MapBuffers() && ioctl(_file, VIDIOC_STREAMON, &type) == 0))
            Close();
        return IsOpen();
    }

    void Close() override
    {
        for (auto const buffer : std::exchange(_buffers, {}))
            munmap(buffer.data(), buffer.size());
        if (IsOpen())
            close(std::exchange(_file, -1));
    }

    bool IsOpen() const override { return _file >= 0; }

    CameraFrame const* NextFrame() override
    {
        v4l2_buffer filled{.type = Capture, .memory = V4L2_MEMORY_MMAP};
        if (!IsOpen() || ioctl(_file, VIDIOC_DQBUF, &filled) != 0)
            return nullptr;
        auto pixel = _frame.Pixels.begin();
        for (int y = 0; y < _frame.Height; ++y) {
            auto const row = _buffers.at(filled.index).subspan(size_t(y) * _rowBytes);
            // Four bytes describe two pixels: light, u, light, v. Pixel 5 takes its light from
            // byte 10 and its colour from bytes 9 and 11, as does pixel 4 with light from byte 8.
            for (size_t x = 0; x < size_t(_frame.Width); ++x) // Two neighbours share their colour.
                *pixel++ = ToRgba(row[x * 2], row[x / 2 * 4 + 1], row[x / 2 * 4 + 3]);
        }
        // Only after the conversion, since the driver may then overwrite the buffer.
        ioctl(_file, VIDIOC_QBUF, &filled);
        return &_frame;
    }

    CameraFrame TakePhoto() override { return _frame; }

private:
    bool ChooseFormat()
    {
        v4l2_format format{.type = Capture};
        auto& chosen = format.fmt.pix;
        chosen = {.width = 1280, .height = 720, .pixelformat = V4L2_PIX_FMT_YUYV}; // The driver takes the nearest size.
        // A driver may accept the call and put another pixel format in its place.
        if (ioctl(_file, VIDIOC_S_FMT, &format) != 0 || chosen.pixelformat != V4L2_PIX_FMT_YUYV)
            return false;
        // Rows can end in padding, so they are found by this distance and not by the width.
        _rowBytes = std::max(chosen.bytesperline, chosen.width * 2);
        _frame = {int(chosen.width), int(chosen.height), std::vector<uint32_t>(chosen.width * chosen.height)};
        return true;
    }

    bool MapBuffers()
    {
        v4l2_requestbuffers request{.count = 2, .type = Capture, .memory = V4L2_MEMORY_MMAP};
        if (ioctl(_file, VIDIOC_REQBUFS, &request) != 0)
            return false;
        for (uint32_t index = 0; index < request.count; ++index) {
            v4l2_buffer buffer{.index = index, .type = Capture, .memory = V4L2_MEMORY_MMAP};
            // NextFrame reads the whole picture, so a smaller buffer is refused.
            if (ioctl(_file, VIDIOC_QUERYBUF, &buffer) != 0 || buffer.length < _rowBytes * size_t(_frame.Height))
                return false;
            auto const start = mmap(nullptr, buffer.length, PROT_READ, MAP_SHARED, _file, buffer.m.offset);
            if (start == MAP_FAILED)
                return false;
            // Recorded at once, so that Close unmaps it even if a later buffer fails.
            _buffers.emplace_back(static_cast<uint8_t*>(start), buffer.length);
            ioctl(_file, VIDIOC_QBUF, &buffer);
        }
        return true;
    }

    int _file = -1;
    size_t _rowBytes = 0;
    std::vector<std::span<uint8_t>> _buffers;
    CameraFrame _frame;
};

}

std::unique_ptr<Camera> Camera::Create()
{
    if (access(Path, R_OK | W_OK) == 0)
        return std::make_unique<Webcam>();
    return CreatePainted();
}

}
