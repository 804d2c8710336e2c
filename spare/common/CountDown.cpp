/*
 * Finds a label, then drives its text and colour through the events of a separate delay object.
 */
#include "spare/common/CountDown.h"

#include "base/Text.h"
#include "engine/input/Pointer.h"
#include "engine/ui/Label.h"
#include "spare/common/Delay.h"

namespace game {

void CountDown::OnCreated() { timer_ = FindBelow<Label>(); }

void CountDown::OnStart() {
  // The callbacks hold the label, not this component, because the delay lives on its own object
  // and may outlast both.
  const Ref<Label> timer = timer_;
  const auto say = [timer](const std::string& text) {
    if (timer) timer->SetText(text);
  };
  DelayAction& delay = DelayManager::CreateDelayer([say] { say("TIME'S UP"); }, 10);
  delay.SkipIf(Pointer::WasPressed).Frequency(1).Timescale(TimeScale::Scaled);
  // A skipped delay still completes, so the label changes colour and then shows the final text as
  // well.
  delay.OnDelaySkipped.Add([timer] {
    if (timer) timer->SetColor({1, 0.92156863f, 0.015686275f, 1});
  });
  delay.OnDelayRunning.Add([say](float remaining) { say(Format("{:.0f}\ntap to skip", remaining)); });
  delay.Begin();
}

}  // namespace game
