#include "game/run/adverts/PlaneModeController.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "base/Log.h"
#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rect.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/SceneLoader.h"
#include "sdk/ads/MorvikAds.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using sdk::MorvikTevla;

RECORD_FIELDS(PlaneModeConfig, PlaneModeEnabled, AllowedGames, InGamePopupEnabled, CheckConnectionInterval,
              AutoReconnectInterval, TopText, BottomText)

static Ref<PlaneModeController> instance;
Ref<PlaneModeController> PlaneModeController::Instance() { return instance; }

void PlaneModeController::OnCreated() {
  if (!KeepFirst(instance, *this)) return LogWarning("Two Plane Mode Controllers Present In Scene");
  Object().KeepBetweenScenes();
  if (popUpBlocker) popUpBlocker->SetActive(false);
  AppEvents::Frame.Add(this, &PlaneModeController::OfferWayHome);
  MorvikTevla::SubscribeOnInitFinishedEvent(this, &PlaneModeController::OnMorvikTevlaInitFinished);
  Routines::Start(ReadConfigLater(), this);  // runs even if the object is inactive
}

void PlaneModeController::OnDestroyed() {
  // The popup disappears, so the run must continue.
  if (instance == this) GamePause::Release(GamePause::Reason::Offline);
}

bool PlaneModeController::IsShown() { return instance && instance->popUpBlocker && instance->popUpBlocker->IsActive(); }

// ---- the way home ----

// False while the run is under way: leaving would lose the run, so the popup stays. A video may still revive the
// player.
bool PlaneModeController::CanGoHome() {
  if (sdk::MorvikAds::RewardedVideo::IsUnderWay()) return false;
  const Ref<FSMManager> phases = FSMManager::Instance();
  if (!phases || !SceneLoader::Instance() || SceneLoader::WillSkipSagaMapOnStart()) return false;
  return phases->CurrentPhase == GamePhase::MAIN_MENU || phases->CurrentPhase == GamePhase::FAILURE;
}

void PlaneModeController::GoHome() {
  if (!IsShown() || !CanGoHome()) return;
  isInGamePopupOpen_ ? HideInGamePopup(false) : ShowPopup(false);
  SceneLoader::Instance()->LevelOver(true, false, true);
}

// Called in each frame, since the popup may have opened while the level was still being prepared.
void PlaneModeController::OfferWayHome() {
  if (!IsShown()) return;
  if (homeButton) homeButton->Object().SetActive(CanGoHome());
  // Takes the key, since a screen below the popup would answer a question that the player does not see.
  if (Input::TakeBackPress()) GoHome();
}

Routine PlaneModeController::ReadConfigLater() {
  co_await ForegroundSeconds(3);
  if (!vsCompleted_) ReadConfig();
}

void PlaneModeController::ReadConfig() {
  vsCompleted_ = true;
  config_ = MorvikTevla::GetItemOrDefault<PlaneModeConfig>();
  ShowTexts(config_);
  LiftWhatIsSwitchedOff();
}

// Removes the popup if the tuning has just switched it off: a level may have begun with the default values.
void PlaneModeController::LiftWhatIsSwitchedOff() {
  if (!WatchesRuns()) {
    if (isInGamePopupOpen_) HideInGamePopup(true);
    StopWatching();
  }
  if (!NeedsConnection()) ShowPopup(false);
}

// Translates texts that the tuning has not changed.
void PlaneModeController::ShowTexts(const PlaneModeConfig& config) {
  const PlaneModeConfig usual;
  const auto show = [](const Ref<Label>& label, const std::string& text, const std::string& otherwise,
                       const char* key) {
    if (label) label->SetText(text == otherwise ? LocalizationManager::GetStringOr(key, text) : text);
  };
  show(topText, config.TopText, usual.TopText, "NOT_CONNECTED");
  show(bottomText, config.BottomText, usual.BottomText, "PLEASE_CONNECT");
}

// Takes a copy, since the callback may register other callbacks. Logs exceptions, so that the connection is still
// watched.
static void Call(std::function<void()> callback) {
  try {
    if (callback) callback();
  } catch (...) {
    LogException("PlaneModeController");
  }
}

static int GameCount() { return sdk::AnalyticsStorageHelper::Instance().GetGameCount(); }

bool PlaneModeController::NeedsConnection() const {
  return config_.PlaneModeEnabled && GameCount() >= config_.AllowedGames;
}
bool PlaneModeController::WatchesRuns() const { return NeedsConnection() && config_.InGamePopupEnabled; }

// ---- before a level ----

void PlaneModeController::TryStartGame(std::function<void()> onStart) {
  if (!instance || !instance->NeedsConnection() || Device::IsOnline()) {
    if (onStart) onStart();
    return;
  }
  instance->TrackPopup("offline_mode_popup");
  instance->ShowPopup(true);
}

void PlaneModeController::ManualRetryConnection() {
  if (Device::IsOnline()) {
    if (isInGamePopupOpen_) return HideInGamePopup(true);
    ShowPopup(false);
    return Call(onInGameReconnection_);
  }
  if (shake_.IsRunning() && popupTryAgainButton) popupTryAgainButton->SetPosition(popupTryAgainButtonAnchoredPos_);
  shake_.Stop();
  if (popupTryAgainButton) popupTryAgainButtonAnchoredPos_ = popupTryAgainButton->Position();
  shake_ = StartRoutine(ShakeTryAgainButton());
}

Routine PlaneModeController::ShakeTryAgainButton() {
  constexpr double duration = 0.5, period = 0.15, width = 40;
  const double start = Clock::RealTime();
  for (double time = 0; popupTryAgainButton && time < duration; time = Clock::RealTime() - start) {
    const double swing = width * std::cos(2 * std::numbers::pi * time / period) * (1 - std::min(1.0, time / duration));
    popupTryAgainButton->SetPosition(popupTryAgainButtonAnchoredPos_ + Vec2{static_cast<float>(swing), 0});
    co_await NextFrame();
  }
  if (popupTryAgainButton) popupTryAgainButton->SetPosition(popupTryAgainButtonAnchoredPos_);
}

// ---- during a level ----

// True from the finish line until the next level begins. The win is certain, so the player needs no connection to go
// on.
static bool IsWon() {
  const Ref<mc> ball = mc::Instance();
  return ball && ball->PlayerRunFlowSystem().hasReachedFinishLine();
}

void PlaneModeController::RegisterToInGameDisconnection(std::function<void()> onDisconnected,
                                                        std::function<void()> onReconnected) {
  if (!instance || !instance->WatchesRuns()) return;
  if (!instance->tracker_.IsRunning()) instance->tracker_ = instance->StartRoutine(instance->WatchConnection());
  instance->onInGameDisconnection_ = std::move(onDisconnected);
  instance->onInGameReconnection_ = std::move(onReconnected);
}

void PlaneModeController::UnregisterFromInGameDisconnection() {
  if (!instance || !instance->config_.InGamePopupEnabled) return;
  instance->HideInGamePopup(false);
  instance->StopWatching();
}

void PlaneModeController::StopWatching() {
  tracker_.Stop();
  onInGameDisconnection_ = onInGameReconnection_ = nullptr;
}

Routine PlaneModeController::WatchConnection() {
  for (;;) {
    const bool wasOnline = std::exchange(isCurrentlyOnline_, Device::IsOnline());
    if (!wasOnline && isCurrentlyOnline_ && isInGamePopupOpen_) HideInGamePopup(true);
    if (!wasOnline && !isCurrentlyOnline_ && !isInGamePopupOpen_ && !IsWon()) ShowInGamePopup();
    const bool isSettled = wasOnline || isCurrentlyOnline_;
    co_await ForegroundSeconds(isSettled ? config_.CheckConnectionInterval : config_.AutoReconnectInterval);
  }
}

void PlaneModeController::ShowInGamePopup() {
  TrackPopup("offline_mode_ingame_popup_on");
  isInGamePopupOpen_ = true;
  ShowPopup(true);
  Call(onInGameDisconnection_);
}

void PlaneModeController::HideInGamePopup(bool callBack) {
  TrackPopup("offline_mode_ingame_popup_off");
  isInGamePopupOpen_ = false;
  ShowPopup(false);
  if (callBack) Call(onInGameReconnection_);
}

// Pauses the game while the popup is shown: the ball would otherwise fall on without the player.
void PlaneModeController::ShowPopup(bool show) {
  constexpr float dissolveSeconds = 0.15f;
  if (!popUpBlocker) return;
  if (popUpBlocker->IsActive() != show) {
    LogInfo("Connection: {}", show ? "none, the game waits for it" : "back");
    Graphics::Dissolve(dissolveSeconds);
  }
  popUpBlocker->SetActive(show);
  if (show) {
    GamePause::Hold(GamePause::Reason::Offline);
  } else {
    GamePause::Release(GamePause::Reason::Offline);
  }
}

void PlaneModeController::TrackPopup(const std::string& name) const {
  using Provider = MorvikTevla::AnalyticsProvider;
  MorvikTevla::TrackCustomEventWithContext(name, {{"Game_count", std::to_string(GameCount())}}, "custom",
                                           {Provider::GameAnalytics, Provider::MorvikAnalytics});
}

}  // namespace game
