#include "game/run/flow/LegacyUIModifier.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/GameplaySceneLifecycle.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {

void LegacyUIModifier::OnStart() {
  if (SceneLoader::IsGameplayPrewarming()) {
    StartRoutine(HoldPrewarmedScene());
  } else {
    CompleteGameplayEntry();
  }
}

Routine LegacyUIModifier::HoldPrewarmedScene() {
  co_await EndOfFrame();
  if (const auto scenes = Expected<SceneLoader>()) scenes->CompleteGameplayPrewarm(Object().HomeScene());
}

void LegacyUIModifier::CompleteGameplayEntry() {
  CheckForNavBar();
  CheckForSagaMap();
  GameplaySceneLifecycle::Register(Object().HomeScene());
  if (const auto scenes = Expected<SceneLoader>()) scenes->CompleteGameplayEntry();
}

void LegacyUIModifier::CheckForNavBar() {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!bar || !scenes) return;
  DeactivateLegacyMainMenu();
  bar->FadeToPlayEnd();
  bar->ShowNavBar();
  if (!scenes->HasRequests()) bar->SetFocusOn(NavBarButtonType::Play, true);
}

void LegacyUIModifier::CheckForSagaMap() {
  Scenes::SetActive(Object().HomeScene());
  if (const auto game = Expected<GameManager>()) game->mainSceneReloadInProgress = false;
  const Ref<SceneLoader> scenes = Expected<SceneLoader>();
  if (!scenes) return;
  scenes->EndGameplayLoading();
  if (std::exchange(scenes->shouldSkipLegacyMainMenu, false)) DeactivateLegacyMainMenu();
}

void LegacyUIModifier::DeactivateLegacyMainMenu() {
  if (!deactivateEverythingInList) return Object().SetActive(false);
  SetActiveAll(deactivateList, false);
}

}  // namespace game
