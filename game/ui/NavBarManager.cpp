#include "game/ui/NavBarManager.h"

#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"

namespace game {
constexpr float fadeSeconds = 0.4f;

void NavBarManager::ShowNavBar() {
  if (!bar) return;
  StopTweens(bar);
  bar->SetInteractable(true);
  bar->SetBlocksTouches(true);
  bar->FadeTo(1, fadeSeconds).InRealTime().Play(this);
}

void NavBarManager::HideNavBar() {
  if (!bar) return;
  StopTweens(bar);
  bar->SetInteractable(false);
  bar->SetBlocksTouches(false);
  bar->FadeTo(0, fadeSeconds).InRealTime().Play(this);
}

}  // namespace game
