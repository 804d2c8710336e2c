/*
 * Counts frames and, once at least half a second of real time has passed, writes their average
 * rate and starts a new count.
 */
#include "debugger/FrameRateCounter.h"

#include "engine/platform/Clock.h"
#include "scenes/kit/Kit.h"

namespace debugger {

void FrameRateCounter::AddTo(Rect& screen) {
  engine::Label& text = kit::AddText(screen, "Frame rate", Layout::Top({300, 44}, 6), kit::Title(34));
  instance = text.Object().Add<FrameRateCounter>();
  instance->text_ = text;
  Show(false);
}
bool FrameRateCounter::IsShown() { return instance && instance->Object().IsActive(); }
void FrameRateCounter::Show(bool shown) {
  if (instance) instance->Object().SetActive(shown);
}

void FrameRateCounter::OnEnabled() {  // restarts the count
  frames_ = 0;
  since_ = Clock::RealTime();
}

void FrameRateCounter::OnFrame() {
  ++frames_;
  const double passed = Clock::RealTime() - since_;
  if (passed < 0.5) return;
  // Divides by the time really passed, which can exceed half a second: 45 frames in 0.75 seconds
  // give "60 fps".
  text_->SetText(Format("{:.0f} fps", frames_ / passed));
  frames_ = 0;
  since_ = Clock::RealTime();
}

}  // namespace debugger
