#include "game/run/hud/FeedbackUIManager.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PoolManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/hud/FeedbackUI.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "game/run/tower/EndlessGenerator.h"

namespace game {
constexpr const char* levelUpPool = "levelUpFeedback";

void FeedbackUIManager::OnEnabled() {
  EndlessGenerator::OnEndlessLevelIncrease.Add(this, &FeedbackUIManager::OnLevelIncrease);
}
void FeedbackUIManager::OnDisabled() {
  EndlessGenerator::OnEndlessLevelIncrease.Remove(this, &FeedbackUIManager::OnLevelIncrease);
}

void FeedbackUIManager::OnLevelIncrease() {
  const Ref<EndlessGenerator> endless = EndlessGenerator::Instance();
  if (endless) SpawnLevelUpFeedbackUI(Format(LocalizationManager::GetString("LEVEL_UP"), endless->level));
}

void FeedbackUIManager::SpawnLevelUpFeedbackUI(const std::string& text) {
  const Ref<PoolManager> pool = PoolManager::Instance();
  const Ref<UI> ui = UI::Instance();
  const Ref<GameObject> popup = pool && ui && ui->safeArea ? pool->GetInstance(levelUpPool) : nullptr;
  if (!popup) return;
  if (const auto hud = First<GameplayHudController>()) hud->HidePraise();
  const auto finished = [popup] {
    if (const Ref<PoolManager> owner = Expected<PoolManager>()) owner->FreeInstance(levelUpPool, *popup);
  };
  const Ref<FeedbackUI> feedback = popup->Get<FeedbackUI>();
  shown_ = feedback;
  feedback->Show(levelUpPosition, text, *ui->safeArea, finished);
}

bool FeedbackUIManager::IsCalling() const { return shown_ && shown_->IsShown(); }

}  // namespace game
