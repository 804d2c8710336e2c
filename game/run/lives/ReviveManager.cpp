#include "game/run/lives/ReviveManager.h"

#include "base/Text.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/flow/GameManager.h"
#include "game/run/lives/ReviveViewSimple.h"
#include "game/run/missions/MissionsManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char* popupId = GamePopupRequests::Revive;

void ReviveManager::OnCreated() { RemainingRevives = Config<ReviveAmountsConfig>().MaxAmount; }

void ReviveManager::Show() {
  offer_.Stop();
  if (secondsToSeeDeath <= 0) return Offer();
  offer_ = CallAfter(this, Seconds(secondsToSeeDeath), [this] { Offer(); });
}

void ReviveManager::Offer() {
  const auto opened = [this](ReviveViewSimple& offer) {
    offer.Show();
    OnShow.Raise();  // a subscriber may hide the offer
  };
  if (!ScenePopupBindings::Show<ReviveViewSimple>(*this, popupId, opened)) return OnShow.Raise();
  if (!PopupManager::Instance()) return;  // in a scene without popups
  const auto goOn = [this] {
    if (const Ref<GameManager> game = Expected<GameManager>(); game && game->finished) Restart();
  };
  // If the popup cannot open, restarts, since nothing else leads out of the lost run. Waits until the phase has
  // changed.
  ScenePopupBindings::WhenItFails(*this, popupId, [this, goOn] { CallAfter(this, RealSeconds(0), goOn); });
}

void ReviveManager::Hide() {
  offer_.Stop();
  OnHide.Raise();
  ScenePopupBindings::Hide(*this, popupId);
}

static bool HasActiveAttempt() {
  const Ref<GameManager> game = GameManager::Instance();
  return game && game->HasActiveAttempt();
}

void ReviveManager::TriggerRevive(bool success) {
  if (!HasActiveAttempt()) return;
  if (success) return TriggerRevive();
  OnReviveAdError.Raise();
}

void ReviveManager::TriggerRevive() {
  if (!HasActiveAttempt()) return;
  offer_.Stop();  // the player continues, so a delayed offer is not needed
  using Names = Constants::Tracking;
  constexpr const char* event = Names::Level::c_LEVEL_RETRY_ID;
  sdk::MorvikTevla::TrackCustomEventWithContext(
      event, {{Names::c_EVENT_CATEGORY_ID, "GAMEPLAY"},
              {Names::c_EVENT_NAME_ID, event},
              {Names::Level::c_LEVEL_NUMBER_ID, Format("{}", GameManager::Instance()->AttemptLevelNumber())}});
  OnRevive.Raise();
}

void ReviveManager::Restart() {
  const Ref<GameManager> game = GameManager::Instance();
  if (game && game->IsAttemptCurrent(game->AttemptGeneration())) OnRestart.Raise();
}

void ReviveManager::RefreshExoticLevelTestData() { LevelChoice::TryAgain(); }

void ReviveManager::RefreshMissionTestData() {
  if (const Ref<MissionsManager> missions = Expected<MissionsManager>()) missions->PlayAgain();
}

}  // namespace game
