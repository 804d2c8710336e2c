/*
 * Sends copies of a coin outwards in a circle and then on to a target. PlayAnim starts one Fly
 * routine per coin, and each routine looks up its target through EndFor after its burst. coins_
 * holds the coins in flight, so that OnDisabled can remove them if the object becomes inactive.
 */
#include "spare/home/CoinAnimScript.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Rect.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/hud/UI.h"

namespace game {
constexpr Vec2 screenEnd{490, 1225}, endWithoutUi{1006.1f, 1660.9f};
constexpr float homingSeconds = 0.5f;
constexpr double secondsBetweenTicks = 0.05;

void CoinAnimScript::OnCreated() {
  instance_ = this;
  Place().SetLocalRotation({});
}
void CoinAnimScript::OnDisabled() {
  if (Object().IsActiveInScene()) return;  // only the component is disabled: coins in flight still arrive
  for (const Ref<Rect>& flying : std::exchange(coins_, {})) {
    if (flying) flying->Object().Destroy();
  }
}

// The second child of the coin display, or its only child.
static Ref<Rect> PurseOf(const Ref<UI>& ui) {
  if (!ui || !ui->currencyBlock || !Camera::Main()) return nullptr;
  const std::vector<Transform*>& parts = ui->currencyBlock->Place().Children();
  return parts.empty() ? ui->currencyBlock : parts[parts.size() > 1 ? 1 : 0]->Get<Rect>();
}

// Relative to the middle of this object's area.
Vec2 CoinAnimScript::EndFor(bool screenSpace, const Ref<Rect>& target) const {
  // The fixed place wins even if a target was given.
  if (screenSpace) return screenEnd;
  const Ref<Rect> purse = target ? target : PurseOf(UI::Instance());
  const Rect& area = *Get<Rect>();
  // Taking off half the size moves the origin from the corner to the middle: in an area of 1000 by
  // 2000, (700, 1500) becomes (200, 500).
  return area.FromCanvas(purse ? purse->Center() : endWithoutUi) - area.Size() * 0.5f;
}

void CoinAnimScript::PlayAnim(int coinCount, bool screenSpace, Ref<Rect> targetOverride,
                              std::function<void()> onComplete) {
  playing = true;
  if (!coin || !Object().IsActiveInScene()) return;  // coins would be invisible, and would not move
  for (int i = 0; i < coinCount; ++i) {
    // Spreads the coins evenly: four of them leave at 0, 90, 180 and 270 degrees.
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(coinCount);
    const Ref<Rect> flying = coin.Copy(Place()).Get<Rect>();
    const bool isLast = i == coinCount - 1;
    const auto end = [this, screenSpace, targetOverride] { return EndFor(screenSpace, targetOverride); };
    // The callback goes with the coin started last. Burst times differ, so other coins may still
    // be flying when it runs.
    StartRoutine(Fly(flying, {std::cos(angle), std::sin(angle)}, end, isLast ? onComplete : nullptr));
  }
}

// Parameters are taken by value because the routine goes on after PlayAnim has returned.
Routine CoinAnimScript::Fly(Ref<Rect> flying, Vec2 direction, std::function<Vec2()> findEnd,
                            std::function<void()> onArrived) {
  coins_.push_back(flying);
  // Centred, so that positions count from the middle of the parent, as the results of EndFor do.
  flying->SetLayout(Layout::Center(flying->Size()));
  flying->Object().SetActive(true);
  Random& random = Random::OfDecoration();
  const Vec2 burst = direction * static_cast<float>(100 + random.Below(400));
  const float burstSeconds = random.Between(0.5f, 0.9f);
  for (float elapsed = 0; elapsed < burstSeconds; elapsed += Clock::SmoothedFrameTime()) {
    // Covers a tenth of the remaining way each frame: towards 300 it goes 30, 57, 81.3. The coin
    // slows down without quite arriving, so the next stage starts from its actual position.
    flying->SetPosition(flying->Position() + (burst - flying->Position()) * 0.1f);
    co_await NextFrame();
  }
  const Vec2 start = flying->Position(), end = findEnd();  // the end may have moved since the burst
  for (float elapsed = 0; elapsed < homingSeconds; elapsed += Clock::SmoothedFrameTime()) {
    const float share = std::clamp(curve.At(elapsed / homingSeconds), 0.0f, 1.0f);
    flying->SetPosition(start + (end - start) * share);
    co_await NextFrame();
  }
  HapticController::Play(HapticPreset::Light, HapticPreset::Selection);
  // Taken off the list before it is destroyed, so OnDisabled does not handle it again.
  std::erase(coins_, flying);
  flying->Object().Destroy();
  if (Clock::GameTime() - lastSound_ > secondsBetweenTicks) {
    lastSound_ = Clock::GameTime();
    HapticController::Play(HapticPreset::Light, HapticPreset::Selection);
  }
  // Runs last, when this coin is already gone, so the callback may start another burst.
  if (onArrived) onArrived();
}

}  // namespace game
