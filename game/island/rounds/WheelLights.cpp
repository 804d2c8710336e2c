/*
 * Swaps white and pink between the two bulbs each time at least 0.12 seconds of frame time have
 * gathered while the wheel turns.
 */
#include "game/island/rounds/WheelLights.h"

#include "engine/platform/Clock.h"
#include "engine/render/Renderer.h"
#include "game/run/finish/FinalDiskLuck.h"

namespace game {

void WheelLights::Show() {
  const Color colors[] = {Color::White, Color::Hex("FF5D7E")};
  for (std::size_t i = 0; i < bulbs.size(); ++i) {
    // With white_ at 1, bulb 0 takes colors[1] and bulb 1 colors[0]. The remainder counts bulbs,
    // so there must be a colour for each bulb.
    const Color color = colors[(i + white_) % bulbs.size()];
    bulbs[i]->overrides.SetColor("_MidColor", color);
    bulbs[i]->overrides.SetColor("_ColorMain", Mix(color, Color::Hex("7466D6"), 0.3f));
  }
}

void WheelLights::OnFrame() {
  constexpr float pause = 0.12f;
  if (!wheel || wheel->IsStopped()) return;
  seconds_ += Clock::FrameTime();
  if (seconds_ < pause) return;
  // Drops the excess, so a long frame causes one swap, not several.
  seconds_ = 0;
  white_ = 1 - white_;
  Show();
}

}  // namespace game
