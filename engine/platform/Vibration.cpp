#include "engine/platform/Vibration.h"

#include <SDL.h>

namespace engine {

static SDL_Haptic* FindMotor() {
  if (SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0 || SDL_NumHaptics() < 1) return nullptr;
  SDL_Haptic* found = SDL_HapticOpen(0);
  if (found && SDL_HapticRumbleInit(found) == 0) return found;
  if (found) SDL_HapticClose(found);
  return nullptr;
}

static SDL_Haptic* Motor() {
  static SDL_Haptic* const motor = FindMotor();
  return motor;
}

void Vibration::Prepare() { Motor(); }

void Vibration::Play(float strength, float seconds) {
  if (Motor()) SDL_HapticRumblePlay(Motor(), strength, static_cast<Uint32>(seconds * 1000));
}

}  // namespace engine
