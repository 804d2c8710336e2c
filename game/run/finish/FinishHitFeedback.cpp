#include "game/run/finish/FinishHitFeedback.h"

#include "base/Log.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Group.h"
#include "engine/ui/Rect.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/effects/ParticleEffects.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/tower/Base.h"

namespace game {
using Events = LevelFinishFeelEvents;

void FinishHitFeedback::OnCreated() { HideText(); }

void FinishHitFeedback::OnEnabled() {
  if (!Events::Enabled()) return SetEnabled(false);
  if (!tuning) {
    LogError("{}: FinishHitFeedback has no tuning asset assigned.", LogName());
    return SetEnabled(false);
  }
  Events::FinishHit.Add(this, &FinishHitFeedback::OnFinishHit);
  Events::MultiplierStepped.Add(this, &FinishHitFeedback::OnMultiplierStepped);
  Events::MultiplierPlatformPassed.Add(this, &FinishHitFeedback::OnMultiplierPlatformPassed);
  Events::FinalHit.Add(this, &FinishHitFeedback::OnFinalHit);
}

void FinishHitFeedback::OnDisabled() {
  Events::FinishHit.Remove(this, &FinishHitFeedback::OnFinishHit);
  Events::MultiplierStepped.Remove(this, &FinishHitFeedback::OnMultiplierStepped);
  Events::MultiplierPlatformPassed.Remove(this, &FinishHitFeedback::OnMultiplierPlatformPassed);
  Events::FinalHit.Remove(this, &FinishHitFeedback::OnFinalHit);
  textSequence_.Stop();
  HideText();
  if (flashWhiteTimeline) flashWhiteTimeline->Rebind();
  for (const Ref<GameObject>& effect : spawned_) {
    if (effect) effect->Destroy();
  }
  spawned_.clear();
}

static Vec3 PlatformCenter(Vec3 ball) {
  const Ref<Base> tower = Base::Instance();
  if (!tower || tower->platforms.empty() || !tower->platforms.back()) return ball;
  const Vec3 last = tower->platforms.back()->Place().Position();
  return {last.x, ball.y, last.z};
}

void FinishHitFeedback::OnFinishHit(bool onFever, Vec3 position) {
  const FinishHitFeedbackTuning::HitIntensity& hit = onFever ? tuning->strongHit : tuning->lightHit;
  for (const HitVfx& effect : hit.vfx) Spawn(effect, position, std::nullopt);
  for (const HitVfx& effect : hit.platformVfx) Spawn(effect, PlatformCenter(position), std::nullopt);
  if (const Ref<MainCamera> camera = Expected<MainCamera>()) {
    camera->Shake(hit.shakeDuration, hit.shakeFrequency, hit.shakeAmplitude, hit.shakeType, false);
  }
  HapticController::Play(hit.haptic);
  ShowText(hit.textScale);
  FlashWhite();
}

void FinishHitFeedback::OnMultiplierPlatformPassed(Vec3 position, std::optional<Color> platformColor) {
  Spawn(tuning->multiplierPlatformPassed, position, platformColor);
}

static void ScaleDensity(ParticleStyle& style, float factor) {
  style.rate *= factor;
  style.burst = RoundToInt(static_cast<float>(style.burst) * factor);
}

// Scales the particles, since the scale of their object does not affect them.
static void Enlarge(ParticleStyle& style, float factor) {
  for (float* value : {&style.size, &style.endSize, &style.speed, &style.radius, &style.gravity}) *value *= factor;
}

void FinishHitFeedback::Spawn(const HitVfx& effect, Vec3 position, std::optional<Color> color) {
  if (!effect.prefab) return;
  std::erase_if(spawned_, [](const Ref<GameObject>& old) { return !old; });
  GameObject& object = effect.prefab.Copy(nullptr);
  object.Place().SetPosition(position + effect.offset);  // position of the effect; the prefab may have another one
  object.Place().SetScale(object.Place().Scale() * effect.scale);
  for (const Ref<Particles>& particles : object.FindAllBelow<Particles>()) {
    ParticleStyle style = particles->Style();
    if (color) {
      style.color = *color;
      style.colors.clear();
    }
    ScaleDensity(style, effect.densityMultiplier);
    Enlarge(style, effect.scale);
    particles->SetStyle(std::move(style));
  }
  PlayAll(object);
  object.DestroyAfter(effect.lifetime);
  spawned_.emplace_back(object);
}

void FinishHitFeedback::FlashWhite() {
  if (!tuning->flashScreenWhiteEnabled || !flashWhiteTimeline) return;
  // An inactive animator would flash later, when it becomes active.
  if (flashWhiteTimeline->IsAwake()) flashWhiteTimeline->Play("Flash");
}

// ---- the text ----

void FinishHitFeedback::ShowText(float scale) {
  if (!textRoot || !textGroup) return;
  textSequence_.Stop();
  HideText();
  textRoot->Object().SetActive(true);
  textHome_ = textRoot->Position();
  const Ref<LevelFinishFeelController> hud = Context();
  if (hud && hud->scoreAnchor && tuning->offsetFromScore) {
    textRoot->SetPosition(PositionAt(*textRoot, hud->ScorePoint(nullptr, {0.5f, 0})) + *tuning->offsetFromScore);
  }
  const Vec2 up = textRoot->Position() + Vec2{0, tuning->fadeOutRise};
  textRoot->Place().SetScale(tuning->textStartScale);
  textGroup->SetAlpha(0);
  Sequence steps;
  steps.Pause(tuning->textDelay);
  steps.Then(textRoot->Place().ScaleTo(scale, tuning->scaleInDuration).Ease(tuning->scaleInEase));
  steps.With(textGroup->FadeTo(1, tuning->scaleInDuration / 2));
  steps.Pause(tuning->holdDuration);
  steps.Then(textGroup->FadeTo(0, tuning->fadeOutDuration));
  steps.With(textRoot->MoveTo(up, tuning->fadeOutDuration).Ease(Ease::InQuad));
  steps.Call([this] { HideText(); });
  textSequence_ = steps.InRealTime().Play(this);
}

// Hides the text, since the multiplier appears at the same place.
void FinishHitFeedback::OnMultiplierStepped(int) {
  if (!textRoot || !textGroup || !textRoot->Object().IsActive()) return;
  textSequence_.Stop();
  Sequence steps;
  steps.Then(textGroup->FadeTo(0, tuning->makeRoomDuration));
  steps.Call([this] { HideText(); });
  textSequence_ = steps.InRealTime().Play(this);
}

void FinishHitFeedback::HideText() {
  if (textGroup) textGroup->SetAlpha(0);
  if (!textRoot) return;
  textRoot->Object().SetActive(false);
  if (textHome_) textRoot->SetPosition(*textHome_);  // the text has risen while it faded
  textHome_.reset();
}

}  // namespace game
