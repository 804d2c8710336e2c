#include "game/master/ui/GSUITutorialTag.h"

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "game/master/bus/GSEvents.h"

namespace game {

void GSUITutorialTag::OnCreated() {
  if (!_button) _button = Get<Button>();
  if (_button) _button->Clicked.Add(this, &GSUITutorialTag::OnUsed);
  if (const Ref<Toggle> toggle = Get<Toggle>()) toggle->Changed.Add(this, [this](bool) { OnUsed(); });
}

void GSUITutorialTag::OnUsed() {
  GSEvents::Tower().TriggerEvent("TUTORIAL", "CONTINUE", _tag);
  if (OnClickAction) OnClickAction();
}

void GSUITutorialTag::ForceClick() {
  if (_button) _button->Clicked.Raise();
}

}  // namespace game
