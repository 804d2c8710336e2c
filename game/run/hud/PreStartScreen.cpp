#include "game/run/hud/PreStartScreen.h"

#include <utility>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Group.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/MainCamera.h"

namespace game {
constexpr float ALPHA_MIN = 0, ALPHA_MAX = 1;
constexpr float SLIDER_MIN = 0, SLIDER_MAX = 1;  // the level, and the endless tower
constexpr float SLIDER_ANIM_TIME = 0.2f;
constexpr float SHINE_ANIM_TIME = 1, SHINE_POS_X = 500;
constexpr double cameraSeconds = 0.36;

static void AllowRotation(bool allowed) {
  if (const Ref<PlayerController> controls = Expected<PlayerController>()) controls->canRotate = allowed;
}

void PreStartScreen::OnCreated() {
  const EndlessModeConfig& config = Config<EndlessModeConfig>();
  if (std::exchange(*firstTime, false)) lastEndlessSelectedState = config.IsEnabled && config.SetAsDefaultState;
  UpdateState();  // the switch must be set before the level gets its colours
}

void PreStartScreen::OnEnabled() {
  if (transitionSuspended_) return;
  AllowRotation(false);
  DoShineAnim();
}

// ---- the choice ----

bool PreStartScreen::IsOffered() {
  return Config<EndlessModeConfig>().IsEnabled && LevelChoice::Type() == LevelType::NORMAL;
}

// Ignores the choice where the switch is not offered, since the player could not change it back.
float PreStartScreen::ChosenBefore() { return lastEndlessSelectedState && IsOffered() ? SLIDER_MAX : SLIDER_MIN; }

void PreStartScreen::UpdateState() {
  SetShown(true);
  SetText(levelText, LocalizationManager::GetString("LEVEL", Format("{}", Base::levelNumber())));
  SetSlider(ChosenBefore());
  ShowChoice(IsEndlessSelected());
  EndlessGenerator::OnStateChanged.Raise();
}

void PreStartScreen::SetShown(bool shown) {
  if (!canvasGroup) return;
  canvasGroup->SetAlpha(shown ? ALPHA_MAX : ALPHA_MIN);
  canvasGroup->SetInteractable(shown);
  canvasGroup->SetBlocksTouches(shown);
}

void PreStartScreen::ShowChoice(bool endless) {
  SetSprite(handleImage, endless ? endlessHandleIcon : normalHandleIcon);
  Show(normalImage, !endless);
  Show(endlessImage, endless);
}

void PreStartScreen::SetSlider(float value) {
  slider_ = value;
  if (handle) handle->SetPosition({handleWay * (2 * value - 1), handle->Position().y});
}

void PreStartScreen::DoSliderAnim() {
  if (transitionSuspended_ || playPending_ || IsSliderChanging()) return;
  const bool endless = slider_ <= SLIDER_MIN;
  Sequence slide;
  slide.Then(TweenTo(*this, &PreStartScreen::Slider, &PreStartScreen::SetSlider, endless ? SLIDER_MAX : SLIDER_MIN,
                     SLIDER_ANIM_TIME)
                 .Ease(Ease::InOutSine));
  slide.Call([this] {
    sliderTween_ = {};  // a subscriber may start the level
    lastEndlessSelectedState = IsEndlessSelected();
    EndlessGenerator::OnStateChanged.Raise();
  });
  sliderTween_ = slide.Play(this);
  ShowChoice(endless);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
}

void PreStartScreen::DoShineAnim() {
  if (!shine) return;
  if (!shineStartPosition_) shineStartPosition_ = shine->Position();
  shineTween_.Stop();
  shine->SetPosition(*shineStartPosition_);
  Sequence steps;
  steps.Then(shine->MoveTo({SHINE_POS_X, 0}, SHINE_ANIM_TIME).Ease(Ease::InOutSine));
  steps.Then(shine->MoveTo(*shineStartPosition_, 0)).Pause(1);
  shineTween_ = steps.Repeat(Tween::Forever).Play(this);
}

// ---- the start ----

void PreStartScreen::Play_OnClick() {
  if (!Object().IsActiveInScene() || transitionSuspended_ || playPending_ || IsSliderChanging()) return;
  playPending_ = true;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Play);
  StartRoutine(MoveToPlay());
}

Routine PreStartScreen::MoveToPlay() {
  SetShown(false);
  if (const Ref<Base> tower = Expected<Base>()) tower->PlayStart();
  if (const auto camera = Expected<MainCamera>()) camera->SetCameraBaseRotationAndPosition(true);
  co_await Seconds(cameraSeconds);
  AllowRotation(true);
  Object().SetActive(false);
}

void PreStartScreen::StopPresentation() {
  StopRoutines();
  playPending_ = false;
  sliderTween_.Stop();
  shineTween_.Stop();
  if (shine && shineStartPosition_) shine->SetPosition(*shineStartPosition_);
}

// ---- from level to level ----

void PreStartScreen::SuspendForLevelTransition() {
  transitionSuspended_ = true;
  StopPresentation();
}

void PreStartScreen::ResetForNewLevel() {
  SuspendForLevelTransition();
  Object().SetActive(IsOffered());
  UpdateState();
}

void PreStartScreen::ResumeAfterLevelTransition() {
  transitionSuspended_ = false;
  if (!IsAwake()) return;
  UpdateState();
  OnEnabled();
}

}  // namespace game
