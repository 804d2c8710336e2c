#include "game/run/tower/AutoPlayer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/ball/mc.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/pickups/PickupMissedTrigger.h"
#include "game/run/tower/Base.h"
#include "sdk/core/PlatformUtils.h"

namespace game {
namespace {
constexpr int steps = 128;
constexpr float stepAngle = 360.0f / steps;
constexpr int widestLead = 12;  // steps from the edge of a gap up to which a finger would aim
}  // namespace

void AutoPlayer::OnCreated() {
  Autoplay::FindWay = [] {
    Autoplay::Way way;
    const Ref<AutoPlayer> player = Instance();
    const Ref<PlayerController> drag = PlayerController::Instance();
    if (!player || !drag) return way;
    way.degrees = player->DegreesToMiddleOfGap();
    way.degreesPerScreen = drag->rotationSpeed * Config<PlayerControlls>().sensitivty;
    return way;
  };
}

void AutoPlayer::ToggleAutoPlay() {
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->HideNavBar();
  autoPlayActive = !autoPlayActive;
}

// True while a popup covers the tower, since a player could not turn the tower, either.
static bool IsCovered() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return popups && popups->IsBlocking();
}

// True on the home screen, where the loaded level also receives the key P, and would hide the navigation bar.
static bool IsAtHome() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  return scenes && !scenes->IsInLevel();
}

void AutoPlayer::OnFrame() {
  if (Input::WasKeyPressed('p') && !sdk::PlatformUtils::IsForStores && !IsAtHome()) ToggleAutoPlay();
  if (!autoPlayActive && !Autoplay::isOn) return;
  const bool isStuck = isCareful && IsStuck();
  if (isCareful && (IsCovered() || (isStuck && IsBesideRing()))) return;
  const Ref<PlayerController> drag = PlayerController::Instance();
  const std::optional<int> aim = Autoplay::loses ? StepsToGround(true) : isCareful ? StepsToPickUp() : std::nullopt;
  const int way = aim ? *aim : isStuck ? StepsIntoGap() : StepsToGap();
  if (!drag || way == 0 || (isCareful && !Autoplay::loses && WouldLandOnDanger(way > 0 ? 1 : -1))) return;
  const float toGap = static_cast<float>(std::abs(way)) * stepAngle;
  float degrees = autoRotSpeed * Clock::FrameTime();
  if (isCareful) degrees = std::min(degrees, std::max(toGap, autoRotSpeed / 60));
  drag->Rotate(way > 0 ? degrees : -degrees);
}

// True if the ball would land beside danger. In this case the ball waits for its next bounce, and passes the danger
// while it is higher.
bool AutoPlayer::WouldLandOnDanger(int way) const {
  constexpr float soon = 6;
  constexpr int ahead = 5;  // steps
  const Ref<mc> ball = mc::Instance();
  if (!ball || ball->isInFever || ball->m_rigidbody().Velocity().y > 0) return false;
  const auto isDanger = [&](int step) {
    const Hit ground = CastBelow(step, soon);
    return ground && ground.collider->Object().Tag() == tags::Fail;
  };
  return !isDanger(0) && (isDanger(way) || isDanger(way * ahead));
}

// True if the ball has bounced on one ring for too long. This happens if the next ring is so close that the ball turns
// toward its gap too early and touches the edge of the first gap again and again. In this case the ball aims for the
// middle of the gap, and turns again only after it has passed its own ring.
bool AutoPlayer::IsStuck() {
  constexpr double patience = 8;
  const Ref<mc> ball = mc::Instance();
  if (!ball) return false;
  if (ring_ != ball->currentPlatformId) ringSince_ = Clock::GameTime();
  ring_ = ball->currentPlatformId;
  return Clock::GameTime() - ringSince_ >= patience;
}

bool AutoPlayer::IsBesideRing() {
  constexpr float lowestOnRing = 3.1f;
  const Ref<mc> ball = mc::Instance();
  const Ref<Base> tower = Base::Instance();
  if (!ball || !tower) return false;
  return std::ranges::any_of(tower->platforms, [&](const Ref<GameObject>& one) {
    return one && std::abs(ball->Place().Position().y - one->Place().Position().y) < lowestOnRing;
  });
}

// Aims for the pick-up while the ball rises, since there is enough time. Aims for safe ground while the ball falls.
std::optional<int> AutoPlayer::StepsToPickUp() {
  constexpr float above = 8, below = 7;  // reach above and below the pick-up; the ball bounces on the ring below it
  constexpr double patience = 4;         // gives up after this time, since some pick-ups cannot be reached
  const Ref<mc> ball = mc::Instance();
  const Ref<Base> tower = Base::Instance();
  if (!ball || !tower || ball->isInFever) return {};
  const Vec3 center = tower->Place().Position(), at = ball->Place().Position() - center;
  for (const Ref<PickupMissedTrigger>& found : PickupMissedTrigger::latest) {
    if (!found || !found->IsAwake()) continue;
    const Ref<SphereCollider> reach = found->Object().FindBelow<SphereCollider>();
    const Vec3 place = reach->Place().Position() - center;
    if (at.y > place.y + above || at.y < place.y - below) continue;
    Fetching& mine = fetching_[static_cast<std::size_t>(found->currentPickupType)];
    if (mine.pickUp != found) mine = {found, Clock::GameTime()};
    if (Clock::GameTime() - mine.since > patience) continue;
    if (ball->m_rigidbody().Velocity().y <= 0) return StepsToGround(false);
    constexpr float turn = 2 * std::numbers::pi_v<float>;
    const float angle = std::remainder(std::atan2(place.x, place.z) - std::atan2(at.x, at.z), turn);
    return static_cast<int>(std::lrint(angle / turn * steps));
  }
  return {};
}

std::optional<int> AutoPlayer::StepsToGround(bool isDeadly) const {
  for (int step = 0; step <= steps / 2; ++step) {
    for (const int way : {step, -step}) {
      const Hit ground = CastBelow(way, raycastDistance);
      if (ground && (ground.collider->Object().Tag() == tags::Fail) == isDeadly) return way;
    }
  }
  return {};
}

bool AutoPlayer::HitsPlatform(int step) const { return static_cast<bool>(CastBelow(step, raycastDistance)); }

Hit AutoPlayer::CastBelow(int step, float distance) const {
  const Ref<mc> ball = mc::Instance();
  const Ref<Base> tower = Base::Instance();
  if (!ball || !tower) return {};
  const Vec3 at = ball->Place().Position(), center = {tower->Place().Position().x, at.y, tower->Place().Position().z};
  const Vec3 from = center + Rotation::Yaw(stepAngle * static_cast<float>(step)) * (at - center);
  return CastSphere(from, castRadius, -Vec3::Up, distance, Layer::Platform);
}

int AutoPlayer::StepsToGap() const {
  if (!HitsPlatform(0)) return 0;
  for (int step = 1; step <= steps / 2; ++step) {
    if (step < steps / 2 && !HitsPlatform(step)) return step;
    if (!HitsPlatform(-step)) return -step;
  }
  return 0;
}

// Returns the way to the middle of the gap if the ball is above it, otherwise the way to the nearest gap.
int AutoPlayer::StepsIntoGap() const {
  if (HitsPlatform(0)) return StepsToGap();
  int left = 0, right = 0;
  while (right < widestLead && !HitsPlatform(right + 1)) ++right;
  while (left < widestLead && !HitsPlatform(-left - 1)) ++left;
  return (right - left) / 2;
}

float AutoPlayer::DegreesToMiddleOfGap() const {
  const int edge = StepsToGap(), way = edge > 0 ? 1 : -1;
  int width = 0;
  while (edge != 0 && width < widestLead && !HitsPlatform(edge + way * width)) ++width;
  return stepAngle * static_cast<float>(edge + way * width / 2);
}

}  // namespace game
