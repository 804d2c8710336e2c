#include "game/run/hud/DragHint.h"

#include <cmath>

#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/tower/Base.h"

namespace game {
constexpr float enough = 0.1f, fadeSeconds = 0.15f;

void DragHint::OnCreated() { FSMManager::onGamePhaseChanged.Add(this, &DragHint::OnPhaseChanged); }

void DragHint::OnPhaseChanged(GamePhase, GamePhase phase) {
  if (phase == GamePhase::GAME) return;
  const bool isDue = phase == GamePhase::MAIN_MENU && Base::currentLevel() < LastLevel;
  group->Object().SetActive(isDue);
  if (!isDue) return;
  dragged_ = 0;
  group->SetAlpha(1);
}

void DragHint::OnFrame() {
  const Ref<PlayerController> controls = PlayerController::Instance();
  if (!controls || dragged_ > enough || !group->Object().IsActive()) return;
  dragged_ += std::abs(controls->GetLastDeltaDrag());
  if (dragged_ > enough) group->FadeTo(0, fadeSeconds).Play(group);
}

}  // namespace game
