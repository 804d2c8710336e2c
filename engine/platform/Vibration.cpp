#include "engine/platform/Vibration.h"

#include <SDL.h>

namespace engine {

static SDL_Haptic* OpenMotor() {
  if (SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0 || SDL_NumHaptics() < 1) return nullptr;
  SDL_Haptic* motor = SDL_HapticOpen(0);
  if (motor && SDL_HapticRumbleInit(motor) == 0) return motor;
  if (motor) SDL_HapticClose(motor);
  return nullptr;
}

void Vibration::Play(float strength, float seconds) {
  static SDL_Haptic* const motor = OpenMotor();
  if (motor) SDL_HapticRumblePlay(motor, strength, static_cast<Uint32>(seconds * 1000));
}

}  // namespace engine
