/*
 * Creates the popup manager if there is none and couples it to scene changes and to the navigation
 * bar. Initialize puts the manager and the blocker on one object, because the blocker looks for
 * the manager beside itself. From then on PresentationChanged drives the bar, and a scene that is
 * loaded alone resumes the popups.
 */
#include "game/home/startup/PopupBootstrap.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {

void PopupBootstrap::OnSceneLoaded(Scene&) {
  const Ref<PopupManager> popups = PopupManager::Instance();
  if (popups && Scenes::Loaded().size() == 1) popups->Resume();
}

void PopupBootstrap::Initialize(PopupCatalog catalog) {
  static bool subscribed = false;
  if (!std::exchange(subscribed, true)) Scenes::SceneLoaded.Add(OnSceneLoaded);
  if (PopupManager::Instance()) return;
  GamePopupRequests::ResetRequests();
  GameObject& object = Scenes::Active().AddObject("PopupManager");
  object.Add<PopupManager>().Initialize(std::move(catalog));
  object.Add<PopupGameUIBlocker>();
}

void PopupGameUIBlocker::OnEnabled() {
  Get<PopupManager>()->PresentationChanged.Add(this, &PopupGameUIBlocker::Follow);
}

void PopupGameUIBlocker::Follow(PopupManager& manager) {
  // The event may arrive without a change of this state; acting only on a change avoids repeated
  // block and unblock calls.
  if (manager.IsBlocking() == blocked_) return;
  blocked_ = manager.IsBlocking();
  if (blocked_) return NavBarManager::BlockNavBarVisibility(this);
  NavBarManager::UnblockNavBarVisibility(this, !manager.IsSuspended());
}

void PopupGameUIBlocker::OnDisabled() {
  if (const Ref<PopupManager> popups = Get<PopupManager>()) {
    popups->PresentationChanged.Remove(this, &PopupGameUIBlocker::Follow);
  }
  // No later event can lift the block once the handler is removed, so it is released here.
  NavBarManager::UnblockNavBarVisibility(this, false);
  blocked_ = false;
}

}  // namespace game
