#include "game/run/finish/BonusEndController.h"

#include <algorithm>
#include <numbers>

#include "base/Random.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/ball/mc.h"
#include "game/run/finish/BonusEndFinishPlatformVariant.h"
#include "game/run/finish/BonusEndPlatformView.h"

namespace game {

void BonusEndController::OnCreated() {
  const Ref<BonusEndPlatformView> first = Platforms.empty() ? nullptr : Platforms.front();
  if (InitialOriginalPlatformParent && InitialBrokenPlatformParent) {
    initialBrokenPlatformList_ = InitialBrokenPlatformParent->FindAllBelow<Body>();
    InitialBrokenPlatformParent->SetActive(false);
  }
  if (first) initialPlatformVariant_ = first->FindBelow<BonusEndFinishPlatformVariant>();
  if (!initialPlatformVariant_ && InitialOriginalPlatformParent) {
    initialPlatformVariant_ = InitialOriginalPlatformParent->FindBelow<BonusEndFinishPlatformVariant>();
  }
  if (!initialPlatformVariant_) return;
  useGeneratedInitialPlatform_ =
      EndPlatformBreakConfig().UseGeneratedFinishPlatform && initialPlatformVariant_->generatedVisual;
  initialPlatformVariant_->Select(useGeneratedInitialPlatform_);
}

// ---- building ----

const BonusEndProgress& BonusEndController::Config() { return game::Config<BonusEndProgress>(); }
const EndPlatformBreakConfig& BonusEndController::EndPlatformBreakConfig() {
  return game::Config<game::EndPlatformBreakConfig>();
}

int BonusEndController::MaxProgressCount() const {
  if (!Config().IsEnabled) return static_cast<int>(Platforms.size());
  const int stored = PlayerPrefsKeys::BONUSEND_PLATFORMS.Get(Config().StartSteps);
  return stored < 1 ? std::max(Config().StartSteps, 0) : stored;  // a save from another device may contain 0
}
void BonusEndController::SetMaxProgressCount(int count) { PlayerPrefsKeys::BONUSEND_PLATFORMS.Set(count); }

bool BonusEndController::IsShown(int index) const {
  return index == static_cast<int>(Platforms.size()) - 1 || index <= MaxProgressCount();
}

std::vector<Ref<BonusEndPlatformView>> BonusEndController::Create(Vec3 position) {
  constexpr int goldBonus = 10;  // added to the golden multiplier while BonusEndProgress is enabled
  Place().SetPosition(position);
  const int last = static_cast<int>(Platforms.size()) - 1;
  int shown = 0;
  for (int i = 0; i <= last; ++i) {
    if (!Platforms[static_cast<std::size_t>(i)]) continue;
    BonusEndPlatformView& platform = *Platforms[static_cast<std::size_t>(i)];
    platform.Active = IsShown(i);
    if (!platform.Active) {
      platform.Object().SetActive(false);
      continue;
    }
    if (i > 0 && i == last) {
      platform.SetAsFinishPlatform();
      platform.Setup(shown + 1 + (Config().IsEnabled ? goldBonus : 0), nullptr);
    } else if (i > 0) {
      const auto color = static_cast<std::size_t>(i - 1);
      platform.Setup(shown + 1, color < Colors.size() ? Colors[color] : nullptr);
    }
    if (i > 0) platform.Object().SetActive(false);
    platform.Place().SetPosition(position - Vec3{0, GapDistance * static_cast<float>(shown), 0});
    platform.Place().SetRotation(Rotation::Yaw(Random::Shared().Between(0.0f, 360.0f)));
    ++shown;
  }
  return Platforms;
}

// ---- after the ball has reached the finish ----

void BonusEndController::StartSequence() {
  if (!Platforms.empty() && Platforms.front()) ClearInitialPlatform(*Platforms.front());
  StartRoutine(PopIn());
}

void BonusEndController::ClearInitialPlatform(BonusEndPlatformView& first) {
  const bool breaks = useGeneratedInitialPlatform_ && EndPlatformBreakConfig().IsEnabled;
  first.isBroken = !breaks;  // false only if the ball breaks it; otherwise the platform disappears by itself
  if (breaks) return;
  if (!useGeneratedInitialPlatform_) return HideInitialPlatform(first.Object());
  for (const Ref<MeshCollider>& surface : initialPlatformVariant_->generatedVisual->FindAllBelow<MeshCollider>()) {
    surface->SetEnabled(false);
  }
  Sequence steps;
  steps.Then(StretchTo(first.Place(), first.Place().Scale() * 3, 1));
  steps.Call([platform = Ref<GameObject>(first.Object())] { platform->SetActive(false); });
  steps.Play(first.Object());
}

template <class T>
static Ref<T> FirstAwake(const GameObject& object) {
  for (const Ref<T>& component : object.FindAllBelow<T>()) {
    if (component->IsAwake()) return component;
  }
  return nullptr;
}

void BonusEndController::HideInitialPlatform(GameObject& platform) {
  if (const auto surface = FirstAwake<MeshCollider>(platform)) surface->SetEnabled(false);
  Transform& place = platform.Place();
  if (!place.Children().empty() && !place.Children().front()->Children().empty()) {
    place.Children().front()->Children().front()->Object().SetActive(false);
  }
  Sequence steps;
  steps.Then(StretchTo(place, place.Scale() * 3, 1));
  if (const auto look = FirstAwake<Renderer>(platform)) {
    if (FinishMaterial) look->SetMaterial(FinishMaterial);
    steps.With(look->OwnMaterial().NumberTo("_Transparency", 0, 0.5f));
  }
  steps.Call([object = Ref<GameObject>(platform)] { object->SetActive(false); });
  steps.Play(platform);
}

bool BonusEndController::IsBallNear(const BonusEndPlatformView& platform) const {
  const Ref<mc> ball = popInReach > 0 ? mc::Instance() : nullptr;
  const bool falls = ball && !ball->setUpvelocity && ball->m_rigidbody().Velocity().y < 0;
  return falls && ball->Place().Position().y - platform.Place().Position().y < popInReach;
}

// Shows the platforms one after another.
Routine BonusEndController::PopIn() {
  bool isFirst = true;
  for (std::size_t i = 1; i < Platforms.size(); ++i) {
    if (!Platforms[i] || !Platforms[i]->Active) continue;
    const double due = Clock::GameTime() + (std::exchange(isFirst, false) ? 0 : 0.25);
    while (Platforms[i] && Clock::GameTime() < due && !IsBallNear(*Platforms[i])) co_await NextFrame();
    if (Platforms[i]) PopIn(Platforms[i]->Object());
  }
}

void BonusEndController::PopIn(GameObject& platform) {
  const Vec3 scale = platform.Place().Scale();
  platform.SetActive(true);
  platform.Place().SetScale(1e-8f);
  StretchTo(platform.Place(), scale, 0.5f).Ease(Ease::OutBack).Play(platform);
}

void BonusEndController::BreakInitialPlatform(bool isBigImpact) {
  if (initialPlatformBreaking_) return;
  if (!useGeneratedInitialPlatform_) return ThrowPieces(isBigImpact);
  const Ref<Transform> fragments =
      initialPlatformVariant_ ? initialPlatformVariant_->GeneratedFragmentsRoot() : nullptr;
  if (Platforms.empty() || !Platforms.front() || !fragments) return;
  initialPlatformBreaking_ = true;
  if (const Ref<mc> ball = Expected<mc>()) ball->ForceDestroyVisual(Platforms.front()->Object(), fragments);
}

// Throws the piece away from a blast near the middle of the platform. The blast is weaker at a greater distance.
void BonusEndController::Throw(Body& piece, bool isBigImpact) const {
  constexpr float blast = 400, push = 15, blastHeight = 0.5f, lift = 0.3f;
  constexpr float degreesPerRadian = 180 / std::numbers::pi_v<float>;
  Random& random = Random::OfDecoration();
  Vec3 offset = random.InUnitSphere() * 0.3f, aside;
  if (isBigImpact) {
    offset.x = random.Between(-2.0f, 2.0f);
    offset.y = random.Between(0.0f, 0.5f);
    offset.z = random.Between(-2.0f, 2.0f);
    aside = Vec3{offset.x, 0, offset.z} * push;
  }
  const Vec3 away = piece.Place().Position() - (Place().Position() + Vec3{0, blastHeight, 0} + offset);
  const float part = std::max(1 - away.Length() / blastRadius, 0.0f);
  const Vec3 way = (away + Vec3{0, lift, 0}).Normalized();
  piece.SetKinematic(false);
  piece.SetVelocity((aside + way * (blast * part)) * (1 / pieceWeight));
  piece.SetSpin(random.InUnitSphere() * ((isBigImpact ? 10 : 5) * degreesPerRadian));
}

void BonusEndController::ThrowPieces(bool isBigImpact) {
  constexpr double secondsToLive = 2;
  if (initialBrokenPlatformList_.empty() || !InitialBrokenPlatformParent || !InitialOriginalPlatformParent) return;
  initialPlatformBreaking_ = true;
  InitialBrokenPlatformParent->SetActive(true);
  InitialOriginalPlatformParent->SetActive(false);
  for (const Ref<Body>& piece : initialBrokenPlatformList_) {
    if (!piece) continue;
    Throw(*piece, isBigImpact);
    CallAfter(piece, RealSeconds(secondsToLive), [object = Ref<GameObject>(piece->Object())] {
      if (object) object->SetActive(false);
    });
  }
}

void BonusEndController::FullComplete() {
  if (Config().IsEnabled) SetMaxProgressCount(MaxProgressCount() + Config().IncreaseSteps);
}

}  // namespace game
