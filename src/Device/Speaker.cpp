/*
 * Feeds samples to an SDL audio device that Queue opens with the first block and Stop closes, so a
 * new format takes effect only after Stop.
 */
#include "Device/Speaker.h"

#include <SDL.h>

#include "Core/Log.h"

namespace Lark::Device {

namespace {

class SystemSpeaker final : public Speaker {
public:
    ~SystemSpeaker() override { Stop(); }

    void Queue(std::span<float const> samples, Format format) override
    {
        // Once opening has failed, _isMissing prevents further attempts until Stop; otherwise each
        // block would look for a device and log again.
        if (_device == 0 && !_isMissing)
            Open(format);
        // SDL counts in bytes: 960 floats are 3840.
        if (_device != 0)
            SDL_QueueAudio(_device, samples.data(), Uint32(samples.size_bytes()));
    }

    void Stop() override
    {
        if (_device != 0)
            SDL_CloseAudioDevice(std::exchange(_device, 0));
        _isMissing = false; // Headphones may have come.
    }

private:
    void Open(Format format)
    {
        SDL_AudioSpec const wanted{
            .freq = format.SampleRate, .format = AUDIO_F32SYS, .channels = Uint8(format.Channels), .samples = 1024};
        if (SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
            _device = SDL_OpenAudioDevice(nullptr, /*iscapture=*/0, &wanted, nullptr, /*allowed_changes=*/0);
        _isMissing = _device == 0;
        // SDL opens a device paused; without the call below, the queued samples would wait in
        // silence.
        if (_isMissing)
            Log::Info(std::string("There is no sound: ") + SDL_GetError());
        else
            SDL_PauseAudioDevice(_device, /*pause_on=*/0);
    }

    SDL_AudioDeviceID _device = 0;
    bool _isMissing = false;
};

}

std::unique_ptr<Speaker> Speaker::Create() { return std::make_unique<SystemSpeaker>(); }

}
