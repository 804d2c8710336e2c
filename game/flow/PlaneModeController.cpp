#include "game/flow/PlaneModeController.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "base/Log.h"
#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rect.h"
#include "game/flow/GamePause.h"
#include "game/kits/KeepFirst.h"
#include "game/texts/LocalizationManager.h"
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
  if (_popupTryAgainButton) _popupTryAgainButtonAnchoredPos = _popupTryAgainButton->Position();
  if (_PopUpBlocker) _PopUpBlocker->SetActive(false);
  AppEvents::Frame.Add(this, &PlaneModeController::KeepBackKey);
  MorvikTevla::SubscribeOnInitFinishedEvent(this, &PlaneModeController::OnMorvikTevlaInitFinished);
  StartRoutine(ReadConfigLater());
}

// It would answer a question that the popup covers.
void PlaneModeController::KeepBackKey() {
  if (_PopUpBlocker && _PopUpBlocker->IsActive()) Input::TakeBackPress();
}

Routine PlaneModeController::ReadConfigLater() {
  co_await RealSeconds(3);
  if (!VSCompleted) ReadConfig();
}

void PlaneModeController::ReadConfig() {
  VSCompleted = true;
  _config = MorvikTevla::GetItemOrDefault<PlaneModeConfig>();
  ShowTexts(_config);
}

// Texts that nobody has changed are shown in the player's language.
void PlaneModeController::ShowTexts(const PlaneModeConfig& config) {
  const PlaneModeConfig usual;
  const auto show = [](const Ref<Label>& label, const std::string& text, const std::string& otherwise,
                       const char* key) {
    if (label) label->SetText(text == otherwise ? LocalizationManager::GetStringOr(key, text) : text);
  };
  show(_topText, config.TopText, usual.TopText, "NOT_CONNECTED");
  show(_bottomText, config.BottomText, usual.BottomText, "PLEASE_CONNECT");
}

static int GameCount() { return sdk::AnalyticsStorageHelper::Instance().GetGameCount(); }

// ---- before a level ----

void PlaneModeController::TryStartGame(std::function<void()> onStart) {
  const bool blocked = instance && instance->_config.PlaneModeEnabled &&
                       GameCount() >= instance->_config.AllowedGames && !Device::IsOnline();
  if (!blocked) return onStart();
  instance->TrackPopup("offline_mode_popup");
  instance->ShowPopup(true);
}

void PlaneModeController::ManualRetryConnection() {
  if (Device::IsOnline()) {
    _isInGamePopupOpen = false;
    ShowPopup(false);
    if (_onInGameReconnection) _onInGameReconnection();
    return;
  }
  shake.Stop();
  if (_popupTryAgainButton) _popupTryAgainButton->SetPosition(_popupTryAgainButtonAnchoredPos);
  shake = StartRoutine(ShakeTryAgainButton());
}

Routine PlaneModeController::ShakeTryAgainButton() {
  constexpr double duration = 0.5, period = 0.15, width = 40;
  const double start = Clock::RealTime();
  for (double time = 0; _popupTryAgainButton && time < duration; time = Clock::RealTime() - start) {
    const double swing = width * std::cos(2 * std::numbers::pi * time / period) * (1 - std::min(1.0, time / duration));
    _popupTryAgainButton->SetPosition(_popupTryAgainButtonAnchoredPos + Vec2{static_cast<float>(swing), 0});
    co_await NextFrame();
  }
  if (_popupTryAgainButton) _popupTryAgainButton->SetPosition(_popupTryAgainButtonAnchoredPos);
}

// ---- during a level ----

void PlaneModeController::RegisterToInGameDisconnection(std::function<void()> onDisconnected,
                                                        std::function<void()> onReconnected) {
  if (!instance || !instance->_config.PlaneModeEnabled || !instance->_config.InGamePopupEnabled) return;
  if (GameCount() < instance->_config.AllowedGames) return;
  instance->_onInGameDisconnection = std::move(onDisconnected);
  instance->_onInGameReconnection = std::move(onReconnected);
  if (!instance->tracker.IsRunning()) instance->tracker = instance->StartRoutine(instance->WatchConnection());
}

void PlaneModeController::UnregisterFromInGameDisconnection() {
  if (!instance || !instance->_config.InGamePopupEnabled) return;
  instance->HideInGamePopup(false);
  instance->tracker.Stop();
  instance->_onInGameDisconnection = instance->_onInGameReconnection = nullptr;
}

Routine PlaneModeController::WatchConnection() {
  for (;;) {
    const bool wasOnline = std::exchange(_isCurrentlyOnline, Device::IsOnline());
    if (!wasOnline && _isCurrentlyOnline && _isInGamePopupOpen) HideInGamePopup(true);
    if (!wasOnline && !_isCurrentlyOnline && !_isInGamePopupOpen) ShowInGamePopup();
    const bool isSettled = wasOnline || _isCurrentlyOnline;
    co_await RealSeconds(isSettled ? _config.CheckConnectionInterval : _config.AutoReconnectInterval);
  }
}

void PlaneModeController::ShowInGamePopup() {
  TrackPopup("offline_mode_ingame_popup_on");
  _isInGamePopupOpen = true;
  ShowPopup(true);
  if (_onInGameDisconnection) _onInGameDisconnection();
}

void PlaneModeController::HideInGamePopup(bool callBack) {
  TrackPopup("offline_mode_ingame_popup_off");
  _isInGamePopupOpen = false;
  ShowPopup(false);
  if (callBack && _onInGameReconnection) _onInGameReconnection();
}

// The game waits below it: a ball that fell on would play a level that nobody has started.
void PlaneModeController::ShowPopup(bool show) {
  constexpr float dissolveSeconds = 0.15f;
  if (!_PopUpBlocker) return;
  if (_PopUpBlocker->IsActive() != show) Graphics::Dissolve(dissolveSeconds);
  _PopUpBlocker->SetActive(show);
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
