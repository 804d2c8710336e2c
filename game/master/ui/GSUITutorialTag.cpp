#include "game/master/ui/GSUITutorialTag.h"

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "game/master/bus/GSEvents.h"

namespace game {

void GSUITutorialTag::OnCreated() {
  if (!button) button = Get<Button>();
  if (button) button->Clicked.Add(this, &GSUITutorialTag::OnUsed);
  if (!toggle) toggle = Get<Toggle>();
  if (toggle) toggle->Changed.Add(this, [this](bool) { OnUsed(); });
}

void GSUITutorialTag::OnUsed() {
  GSEvents::Tower().TriggerEvent("TUTORIAL", "CONTINUE", tag);
  if (OnClickAction) OnClickAction();
}

void GSUITutorialTag::ForceClick() {
  if (button) button->Clicked.Raise();
}

}  // namespace game
