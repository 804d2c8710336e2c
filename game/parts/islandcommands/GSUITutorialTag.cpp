#include "game/parts/islandcommands/GSUITutorialTag.h"

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "game/parts/islandcommands/GSEvents.h"

namespace game {

void GSUITutorialTag::OnEnabled() {
  if (!events) events = &GSEvents::Tower();
  if (!button) button = Get<Button>();
  if (button) button->Clicked.Add(this, &GSUITutorialTag::OnUsed);
  if (!toggle) toggle = Get<Toggle>();
  if (toggle) toggle->Changed.Add(this, &GSUITutorialTag::OnToggled);
}
void GSUITutorialTag::OnDisabled() {
  if (button) button->Clicked.Remove(this, &GSUITutorialTag::OnUsed);
  if (toggle) toggle->Changed.Remove(this, &GSUITutorialTag::OnToggled);
}

void GSUITutorialTag::OnUsed() {
  events->TriggerEvent("TUTORIAL", "CONTINUE", tag);
  if (OnClickAction) OnClickAction();
}

void GSUITutorialTag::ForceClick() {
  if (const Ref<Button> used = button ? button : Get<Button>()) used->Clicked.Raise();
}

}  // namespace game
