using Engine.Audio;
using SDL;
using static SDL.SDL3;

namespace Engine.Platform.Sdl;

/// <summary>One stream to the default sound device; the device mixes the streams and changes their rate.</summary>
internal sealed unsafe class SdlVoice : IVoice
{
    private static bool toldOfNoDevice;
    private readonly SDL_AudioStream* stream;

    private SdlVoice(SDL_AudioStream* stream) => this.stream = stream;

    public int QueuedSamples => Math.Max(0, SDL_GetAudioStreamQueued(stream)) / sizeof(float);

    /// <summary>The device is only opened when there is something to play. Null when there is none.</summary>
    public static IVoice? Open(Sound sound)
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = sound.Channels, freq = sound.SampleRate };
        bool ready = SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) != 0 || (!toldOfNoDevice && SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO));
        var stream = ready ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0) : null;
        if (stream != null)
        {
            SDL_ResumeAudioStreamDevice(stream);
            return new SdlVoice(stream);
        }
        if (!toldOfNoDevice) Log.Message($"There is no sound device: {SDL_GetError()}");
        toldOfNoDevice = true;
        return null;
    }

    public void Set(float gain, float rate)
    {
        SDL_SetAudioStreamGain(stream, gain);
        SDL_SetAudioStreamFrequencyRatio(stream, rate);
    }

    public void Put(ReadOnlySpan<float> samples, bool last)
    {
        fixed (float* data = samples) SDL_PutAudioStreamData(stream, (nint)data, samples.Length * sizeof(float));

        // The resampler holds back the tail until it is told that nothing follows.
        if (last) SDL_FlushAudioStream(stream);
    }

    public void Clear() => SDL_ClearAudioStream(stream);

    public void Dispose() => SDL_DestroyAudioStream(stream);
}
