#pragma once

#include <memory>
#include <span>

#include "Device/Provided.h"

namespace Lark::Device {

// Plays one stream of sound. Without a sound device nothing happens.
class Speaker : public Provided<Speaker> {
public:
    struct Format {
        int SampleRate = 0;
        int Channels = 0;
    };

    // Plays the interleaved samples after those that are waiting. The format stays the same until Stop.
    virtual void Queue(std::span<float const> samples, Format format) = 0;
    virtual void Stop() = 0; // At once; what waits is dropped.

    static std::unique_ptr<Speaker> Create();
};

// Makes no sound, and keeps count.
class SimulatedSpeaker final : public Speaker {
public:
    void Queue(std::span<float const> samples, Format format) override
    {
        Seconds += double(samples.size()) / format.Channels / format.SampleRate;
        IsPlaying = true;
    }
    void Stop() override { IsPlaying = false; }

    double Seconds = 0; // Of all that was ever queued.
    bool IsPlaying = false;
};

}
