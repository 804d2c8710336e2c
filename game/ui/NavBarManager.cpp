#include "game/ui/NavBarManager.h"

#include <set>

#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"

namespace game {
constexpr float fadeSeconds = 0.4f;

static std::set<const Referable*>& Blockers() {
  static std::set<const Referable*> blockers;
  return blockers;
}

void NavBarManager::ShowNavBar() {
  navBarVisibilityRequested = true;
  if (!bar || !Blockers().empty()) return;
  StopTweens(bar);
  bar->SetInteractable(true);
  bar->SetBlocksTouches(true);
  bar->FadeTo(1, fadeSeconds).InRealTime().Play(this);
}

void NavBarManager::HideNavBar() {
  navBarVisibilityRequested = false;
  if (!bar) return;
  StopTweens(bar);
  bar->SetInteractable(false);
  bar->SetBlocksTouches(false);
  bar->FadeTo(0, fadeSeconds).InRealTime().Play(this);
}

void NavBarManager::HideNavBarImmediately() {
  if (!bar) return;
  StopTweens(bar);
  bar->SetInteractable(false);
  bar->SetBlocksTouches(false);
  bar->SetAlpha(0);
}

void NavBarManager::BlockNavBarVisibility(const Referable* owner) {
  if (!owner || !Blockers().insert(owner).second) return;
  if (const auto manager = Instance()) manager->HideNavBarImmediately();
}

void NavBarManager::UnblockNavBarVisibility(const Referable* owner, bool showNavBar) {
  if (Blockers().erase(owner) == 0 || !Blockers().empty()) return;
  if (!showNavBar) {
    navBarVisibilityRequested = false;
  } else if (const auto manager = Instance(); manager && navBarVisibilityRequested) {
    manager->ShowNavBar();
  }
}

}  // namespace game
