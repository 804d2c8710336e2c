#include "game/island/panels/EventCollectionBar.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/VortelMaster.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/texts/Formatter.h"
#include "game/parts/widgets/CurrencyFlyFx.h"

namespace game {
using RewardType = DiskLuckReward::RewardType;

void EventCollectionBar::OnCreated() {
  if (wholeBarButton) wholeBarButton->Clicked.Add(this, &EventCollectionBar::OnInfoClick);
}
void EventCollectionBar::OnEnabled() {
  if (Config<VortelMasterConfig>().IsSymbolEventEnabled) StartTimer();
}

void EventCollectionBar::StartTimer() {
  timerCoroutine_.Stop();
  const bool isRunning = SymbolCollectionEvent::Instance().IsUnlocked;
  if (isRunning && eventTimerText && Object().IsActiveInScene()) timerCoroutine_ = StartRoutine(ShowTime());
}

Routine EventCollectionBar::ShowTime() {
  for (;;) {
    eventTimerText->SetText(SymbolCollectionEvent::Instance().GetRemainingTime());
    co_await ForegroundSeconds(0.2);
  }
}

void EventCollectionBar::OnInfoClick() {
  const Ref<VortelMaster> master = First<VortelMaster>();
  if (isAnimation_ || !master || master->currentSubMenu != "lobby") return;
  GSEvents::Tower().TriggerEvent("UI", "OPEN", "PanelCollectionEventSagaPopup");
}

void EventCollectionBar::SetTakesTouches(bool takesTouches) {
  if (touches) touches->SetBlocksTouches(takesTouches);
}

void EventCollectionBar::Init(bool hasTimer) {
  const SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const Prize prize = PrizeOf(std::max(event.currentRewardIndex, 0));
  Init(event.currentRewardCollected, prize.effort, "icons/" + event.GetCurrentSymbolEvent().iconAsString + "!",
       prize.sprite, prize.amount, hasTimer);
}

void EventCollectionBar::Init(int value, int maximum, const std::string& leftSprite, const std::string& rightSprite,
                              double rightValue, bool hasTimer) {
  if (std::exchange(isAnimation_, false)) {
    StopTweens(this);
    rightIcon->Place().SetScale(iconScale_);
    rightIcon->SetColor(rightIcon->Color().WithAlpha(1));
    rightIconText->SetColor(rightIconText->Color().WithAlpha(1));
  }
  leftIcon->SetSprite(leftSprite);
  UpdateBarValues(value, maximum, rightSprite, rightValue);
  hasTimer_ = hasTimer;
  if (eventTimerParent) eventTimerParent->SetActive(hasTimer);
  if (wholeBarButton) wholeBarButton->Object().SetActive(hasTimer);
  StartTimer();
  std::exchange(onCollected_, {}).Raise();  // the run waits for this callback
}

void EventCollectionBar::UpdateBarValues(int value, int maximum, const std::string& rightSprite, double rightValue) {
  value_ = value;
  maxValue_ = std::max(maximum, 1);
  slider->SetValue(static_cast<float>(value) / static_cast<float>(maxValue_));
  barText->SetText(Format("{}/{}", value, maxValue_));
  rightIcon->SetSprite(rightSprite);
  rightIconText->SetText(Formatter::FormatNumber(rightValue));
}

EventCollectionBar::Prize EventCollectionBar::PrizeOf(int step) {
  const SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const SymbolEventReward reward = event.GetCurrentSymbolEvent().GetSymbolEventReward(step);
  const RewardType type = reward.GetRewardType();
  const int level = PlayerInfo::Instance().currentTowerLevel;
  const int worth =
      type == RewardType::CASH ? static_cast<int>(Economy::Current().RewardOf(level).energyToCoinRatio) : 1;
  return {.effort = reward.effort,
          .sprite = event.GetRewardSprite(type) + "!",
          .amount = static_cast<double>(reward.GetRewardAmount()) * worth};
}

// The delayed call belongs to `flights`, so that Init does not stop it.
void EventCollectionBar::PlayParticles(int amount) {
  CallAfter(flights, RealSeconds(0.1), [self = Ref<EventCollectionBar>(this), amount] {
    if (self) self->LetFly(amount);
  });
}

void EventCollectionBar::LetFly(int amount) {
  const SymbolCollectionData& event = SymbolCollectionEvent::Instance().GetCurrentSymbolEvent();
  CurrencyFlyAnimationConfig config = flights->defaultConfig;
  config.maxParticles = 30;
  config.emitDuration = 0.1f;
  config.visual.texture = "icons/" + event.iconAsString;
  config.visual.trail = Color::Hex(event.particleColor).WithAlpha(config.visual.trail.a);
  const auto onHit = [](int, int) { GSEvents::Tower().TriggerEvent("SOUND", "PLAY_SFX", "SYMBOL_REWARD_FLY"); };
  const Vec2 from = Get<Rect>()->Center() - Vec2{0, 500};
  flights->PlayFromScreen(from, leftIcon, amount, {.config = &config, .onParticleHit = onHit});
}

Tween EventCollectionBar::CountTo(int value, float seconds) {
  const auto show = [this](double shown) {
    slider->SetValue(static_cast<float>(shown) / static_cast<float>(maxValue_));
    barText->SetText(Format("{}/{}", static_cast<int>(shown), maxValue_));
  };
  return Change(value_, value, seconds, show).Ease(Ease::Linear);
}

void EventCollectionBar::CollectSymbols(int amount, float delay, int step, int depth,
                                        std::function<void()> onComplete) {
  if (!std::exchange(isAnimation_, true)) iconScale_ = rightIcon->Place().Scale().x;
  if (onComplete) onCollected_.Add(this, std::move(onComplete));
  const int rest = amount + value_ - maxValue_;
  if (rest >= 0) return Fill(rest, delay, step, depth);
  const int end = value_ + amount;
  Sequence steps;
  steps.Then(CountTo(end, end == 0 ? 0.3f : depth == 0 ? barFillTimer : 0.8f));
  steps.Call([this] { Init(hasTimer_); });
  steps.Play(this);
}

void EventCollectionBar::Burst() {
  EmitterMotion sparks;
  sparks.emitDuration = 0.08f;
  sparks.circleRadius = 30;
  sparks.lifetime = {0.45f, 0.8f};
  sparks.startSpeed = {380, 760};
  sparks.startSize = {26, 60};
  sparks.startRotation = {0, 180};
  sparks.sizeOverLifetime = {{{0, 0.5f}, {0.2f, 1}, {1, 0}}};
  sparks.speedOverLifetime = {{{0, 1}, {1, 0.15f}}};
  sparks.attractorLerp = {{{0, 0}, {1, 0}}};
  sparks.gravityEnabled = true;
  sparks.gravity = 500;
  const Ref<Rect> area = fireWorksFx->Get<Rect>();
  fireWorksFx->Play(26, area->FromCanvas(rightIcon->Area().Center()), sparks, {.texture = "icons/star"});
}

// Completes the step: its reward grows, bursts, and is replaced by the next one.
void EventCollectionBar::Fill(int rest, float delay, int step, int depth) {
  const bool hurries = depth >= 3;
  const float seconds = std::min(static_cast<float>(maxValue_ - value_) * 0.055f, 0.55f) / (hurries ? 1.6f : 1);
  const float swelling = hurries ? 0.6f : 0.8f, fading = hurries ? 0.3f : 0.4f;
  GSEvents* events = &GSEvents::Tower();
  Sequence steps;
  steps.Pause(delay).Then(CountTo(maxValue_, seconds));
  steps.Call([events] { events->TriggerEvent("SOUND", "PLAY_HAPTIC", "2"); });
  const float full = delay + seconds;
  const Color icon = rightIcon->Color(), worth = rightIconText->Color();
  steps.At(full, rightIcon->Place().ScaleTo(2 * iconScale_, swelling).Ease(Ease::OutBounce));
  steps.At(full + fading / 2, rightIconText->ColorTo(worth.WithAlpha(0), fading).Ease(Ease::Linear));
  steps.At(full + fading, rightIcon->ColorTo(icon.WithAlpha(0), fading).Ease(Ease::Linear));
  steps.CallAt(full + (hurries ? 0.15f : 0.25f), [this] { Burst(); });
  steps.CallAt(full + swelling - 0.425f, [events] { events->TriggerEvent("SOUND", "PLAY_SFX", "SYMBOL_NEW_REWARD"); });
  steps.CallAt(full + swelling, [this, step] {
    const Prize next = PrizeOf(step + 1);
    UpdateBarValues(0, next.effort, next.sprite, next.amount);
  });
  steps.Then(rightIcon->Place().ScaleTo(iconScale_, 0.1f).Ease(Ease::Linear));
  steps.With(rightIcon->ColorTo(icon.WithAlpha(1), 0.1f).Ease(Ease::Linear));
  steps.With(rightIconText->ColorTo(worth.WithAlpha(1), 0.1f).Ease(Ease::Linear));
  steps.Call([this, rest, step, depth] { CollectSymbols(rest, 0, step + 1, depth + 1, nullptr); });
  steps.Play(this);
}

}  // namespace game
