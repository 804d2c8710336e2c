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
bool isWanted = false;                                  // true between Open and Close
constexpr double shortestPause = 2, longestPause = 10;  // seconds between two attempts to open a missing device
double pause = shortestPause;
double nextTry = 0;  // in Clock::ForegroundTime

void Play(void*, Uint8* bytes, int size) {
  SDL_memset(bytes, 0, static_cast<std::size_t>(size));
  const int count = size / static_cast<int>(2 * sizeof(float));
  if (const SoundDevice::Fill fill = mixer) fill(reinterpret_cast<float*>(bytes), count);
}
}  // namespace

void SoundDevice::SetFill(Fill fill) { mixer = fill; }

static SDL_AudioDeviceID OpenDefault() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return 0;
  SDL_AudioSpec wanted{};
  wanted.freq = SoundDevice::Rate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 512;  // 11 ms, so that sounds match the picture
  wanted.callback = Play;
  const SDL_AudioDeviceID opened = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (opened != 0) {
    SDL_PauseAudioDevice(opened, 0);
  } else {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);  // so that the next try searches for a sound server again
  }
  return opened;
}

static bool TryToOpen() {
  device = OpenDefault();
  if (device != 0) pause = shortestPause;
  nextTry = Clock::ForegroundTime() + pause;
  pause = std::min(2 * pause, longestPause);
  return device != 0;
}

// Call when the player returns to the game: the call that took the device has probably ended.
static void HurryUp() {
  pause = shortestPause;
  nextTry = 0;
}

// Tries to open a device again: unplugging headphones may close it, and a phone refuses it during a call. Until then,
// sounds advance silently, so that they end on time.
static void ReplaceMissing() {
  if (!isWanted) return;
  if (device == 0) SoundDevice::Step(Clock::RealFrameTime());
  const bool isMissing = SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED;
  if (!isMissing || Clock::ForegroundTime() < nextTry) return;
  const bool wasThere = device != 0;
  if (wasThere) {
    SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  if (!TryToOpen() && wasThere)
    base::LogWarning("no sound until a sound device is available again: {}", SDL_GetError());
}

void SoundDevice::Open() {
  isWanted = true;
  if (!TryToOpen()) base::LogWarning("no sound until a sound device is available: {}", SDL_GetError());
  AppEvents::Frame.Add(ReplaceMissing);
  AppEvents::Focus.Add([](bool isFocused) {
    if (isFocused) HurryUp();
  });
  AppEvents::Pause.Add([](bool paused) {
    SDL_PauseAudioDevice(device, paused);
    if (!paused) HurryUp();
  });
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
