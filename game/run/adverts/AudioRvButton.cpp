#include "game/run/adverts/AudioRvButton.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/SceneLoader.h"

namespace game {
constexpr const char* placement = "ReviveRV";

void AudioRvButton::OnCreated() {
  const auto showInfo = [this](bool shown) { return [this, shown] { Show(reviveInfo, shown); }; };
  FSMManager::LifeGain.Add(this, showInfo(true));
  FSMManager::LifeUsed.Add(this, showInfo(false));
  FSMManager::LifeRemoved.Add(this, showInfo(false));
  FSMManager::onGamePhaseChanged.Add(this, &AudioRvButton::OnPhaseChanged);
  if (const Ref<GameManager> game = Expected<GameManager>()) game->OnRestart.Add(this, &AudioRvButton::OnRestart);
  if (button) button->Clicked.Add(this, &AudioRvButton::OnClicked);
  Show(reviveInfo, FSMManager::HasLife());
  if (timeSinceStarted_ < 0) HideButton();
}

// Returns true if the player is about to play a level in which an extra life can help.
static bool IsLifeUseful() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  return LevelChoice::Type() != LevelType::ASRM && !(scenes && scenes->IsForScreenOnly());
}

void AudioRvButton::OnPhaseChanged(GamePhase, GamePhase phase) {
  using enum GamePhase;
  if (phase == SUCCESS || phase == FAILURE || phase == END) HideButton();
  PayLife(phase);
  if (phase != MAIN_MENU || !IsLifeUseful()) return;  // the offer waits for the next level
  if (!std::exchange(*hasFailed, false) || FSMManager::HasLife()) return;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (ads && ads->IsVideoReady()) ShowAgain();  // the scene may be that of the previous attempt
}

void AudioRvButton::ShowButton() {
  if (timeSinceStarted_ >= 0) return;
  timeSinceStarted_ = 0;
  Show(buttonObject, true);
}
void AudioRvButton::HideButton() { Show(buttonObject, false); }

void AudioRvButton::OnFrame() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  const bool isCounting = timeSinceStarted_ >= 0 && timeSinceStarted_ < DURATION_SHOWN;
  if (!isCounting || (popups && popups->IsBlocking())) return;
  timeSinceStarted_ += Clock::FrameTime();
  if (timerImage) timerImage->SetFill(1 - timeSinceStarted_ / DURATION_SHOWN);
  if (timeSinceStarted_ >= DURATION_SHOWN) HideButton();
}

void AudioRvButton::OnClicked() {
  HideButton();
  const Ref<VortelAdsManager> ads = Expected<VortelAdsManager>();
  if (!ads) return;
  const auto reward = [self = Ref<AudioRvButton>(this)](bool watched) {
    isOwed = isOwed || watched;
    const Ref<FSMManager> phases = FSMManager::Instance();
    if (!self || !phases) return;
    self->PayLife(phases->CurrentPhase);
    if (!watched && phases->CurrentPhase == GamePhase::MAIN_MENU) self->ShowAgain();
  };
  ads->ShowVideo(reward, placement);
}

void AudioRvButton::ShowAgain() {
  timeSinceStarted_ = -1;
  ShowButton();
}

void AudioRvButton::PayLife(GamePhase phase) {
  if (phase != GamePhase::MAIN_MENU && phase != GamePhase::GAME) return;
  if (std::exchange(*isOwed, false)) FSMManager::Instance()->SetLife(true);
}

}  // namespace game
