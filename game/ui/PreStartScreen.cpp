#include "game/ui/PreStartScreen.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"
#include "engine/ui/Slider.h"
#include "game/config/ModeConfigs.h"
#include "game/flow/MainCamera.h"
#include "game/meta/saga/SagaMapSoundManager.h"
#include "game/tower/Base.h"
#include "game/tower/EndlessGenerator.h"
#include "game/tower/PlayerController.h"

namespace game {
constexpr double cameraSeconds = 0.36;

static void AllowRotation(bool allowed) {
  if (const Ref<PlayerController> controls = PlayerController::Instance()) controls->canRotate = allowed;
}

void PreStartScreen::OnCreated() {
  static bool firstTime = true;
  const EndlessModeConfig& config = Config<EndlessModeConfig>();
  if (std::exchange(firstTime, false)) lastEndlessSelectedState = config.IsEnabled && config.SetAsDefaultState;
  m_slider->Changed.Add(this, &PreStartScreen::OnSwitched);
}

void PreStartScreen::OnEnabled() {
  if (!m_transitionSuspended) AllowRotation(false);
}
void PreStartScreen::OnDisabled() { m_playPending = false; }

bool PreStartScreen::IsEndlessSelected() const { return m_slider && m_slider->IsOn(); }

// ---- the choice ----

void PreStartScreen::UpdateState() {
  m_canvasGroup->SetAlpha(1);
  m_canvasGroup->SetInteractable(true);
  m_canvasGroup->SetBlocksTouches(true);
  m_slider->SetOn(lastEndlessSelectedState);
  ShowChoice();
  EndlessGenerator::OnStateChanged.Raise();
}

void PreStartScreen::ShowChoice() {
  m_normalImage->SetActive(!lastEndlessSelectedState);
  m_endlessImage->SetActive(lastEndlessSelectedState);
}

void PreStartScreen::OnSwitched(bool endless) {
  lastEndlessSelectedState = endless;
  ShowChoice();
  EndlessGenerator::OnStateChanged.Raise();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
}

// ---- the start ----

void PreStartScreen::Play_OnClick() {
  if (m_transitionSuspended || std::exchange(m_playPending, true)) return;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Play);
  StartRoutine(MoveToPlay());
}

Routine PreStartScreen::MoveToPlay() {
  m_canvasGroup->SetAlpha(0);
  m_canvasGroup->SetInteractable(false);
  m_canvasGroup->SetBlocksTouches(false);
  if (const Ref<Base> tower = Base::Instance()) tower->PlayStart();
  if (MainCamera::instance) MainCamera::instance->SetCameraBaseRotationAndPosition(true);
  co_await Seconds(cameraSeconds);
  AllowRotation(true);
  Object().SetActive(false);
}

// ---- from level to level ----

void PreStartScreen::SuspendForLevelTransition() {
  m_transitionSuspended = true;
  m_playPending = false;
  StopRoutines();
}

void PreStartScreen::ResetForNewLevel() {
  SuspendForLevelTransition();
  Object().SetActive(Config<EndlessModeConfig>().IsEnabled);
  UpdateState();
}

void PreStartScreen::ResumeAfterLevelTransition() {
  m_transitionSuspended = false;
  if (!IsAwake()) return;
  UpdateState();
  AllowRotation(false);
}

}  // namespace game
