#include "engine/platform/SoundDevice.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>

#include "base/Log.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"

namespace engine {
namespace {
std::atomic<SoundDevice::Fill> mixer = nullptr;
SDL_AudioDeviceID device = 0;
bool isWanted = false;  // from Open to Close

void Play(void*, Uint8* bytes, int size) {
  SDL_memset(bytes, 0, static_cast<std::size_t>(size));
  const int count = size / static_cast<int>(2 * sizeof(float));
  if (const SoundDevice::Fill fill = mixer) fill(reinterpret_cast<float*>(bytes), count);
}
}  // namespace

void SoundDevice::SetFill(Fill fill) { mixer = fill; }

static SDL_AudioDeviceID OpenDefault() {
  if (SDL_WasInit(SDL_INIT_AUDIO) == 0 && SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return 0;
  SDL_AudioSpec wanted{};
  wanted.freq = SoundDevice::Rate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 512;  // 11 ms: a bounce is heard when it is seen
  wanted.callback = Play;
  const SDL_AudioDeviceID opened = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (opened != 0) SDL_PauseAudioDevice(opened, 0);
  return opened;
}

// Headphones that are taken off may end the device, and a phone in a call refuses it. The game goes on over what there
// is now, or in silence.
static void ReplaceLost() {
  constexpr double shortest = 2, longest = 60;  // seconds between two tries
  static double pause = shortest, lastTry = -shortest;
  if (!isWanted) return;
  if (device == 0) SoundDevice::Step(Clock::RealFrameTime());  // unheard, but sounds end when they should
  const bool isLost = SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED;
  if (!isLost || Clock::ForegroundTime() < lastTry + pause) return;
  lastTry = Clock::ForegroundTime();
  const bool wasThere = device != 0;
  SDL_CloseAudioDevice(device);
  device = OpenDefault();
  pause = device == 0 ? std::min(2 * pause, longest) : shortest;
  if (device == 0 && wasThere) base::LogWarning("no sound until there is a device again: {}", SDL_GetError());
}

void SoundDevice::Open() {
  device = OpenDefault();
  if (device == 0) base::LogWarning("no sound: {}", SDL_GetError());
  isWanted = true;
  AppEvents::Frame.Add(ReplaceLost);
  AppEvents::Pause.Add([](bool paused) { SDL_PauseAudioDevice(device, paused); });
}

void SoundDevice::Close() {
  if (device != 0) SDL_CloseAudioDevice(device);
  device = 0;
  isWanted = false;
}

const std::vector<float>& SoundDevice::Step(double seconds) {
  static std::vector<float> samples;
  samples.assign(2 * static_cast<std::size_t>(seconds * Rate + 0.5), 0.0f);
  if (const Fill fill = mixer) fill(samples.data(), static_cast<int>(samples.size() / 2));
  return samples;
}

}  // namespace engine
