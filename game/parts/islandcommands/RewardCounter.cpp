#include "game/parts/islandcommands/RewardCounter.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"

namespace game {

double RewardCounter::SecondsFor(int multiplier) {
  const Ref<RewardCounter> counter = First<RewardCounter>();
  return multiplier == 1 && counter ? counter->secondsWithoutBet : 3;
}

void RewardCounter::OnStart() {
  if (isShown_) return;
  Write(0);
  Object().SetActive(false);
}

void RewardCounter::Write(int amount) {
  const std::string sign = picture.empty() ? "" : Format("<sprite name=\"{}\"> ", picture);
  text->SetText(amount == 0 ? "" : Format("{}{}", sign, amount));
}

void RewardCounter::Appear(int most) {
  isShown_ = true;
  Object().SetActive(true);
  StopTweens(Place());
  tweenAmount_.Stop();
  Write(most);
  const float room = widest > 0 ? widest / std::max(text->TextSize().x, 1.0f) : 3;
  const float size = std::min(1.5f, 0.9f * room);
  swollen_ = std::min(size + 1.5f, room);
  Write(0);
  Place().SetScale(0);
  Place().ScaleTo(size, 0.3f).Ease(Ease::OutBack).Play(Place());
}

Tween RewardCounter::CountTo(int from, int to, float seconds) {
  return Change(from, to, seconds, [this](double amount) { Write(static_cast<int>(amount)); });
}

void RewardCounter::Leave(float after) {
  Sequence steps;
  steps.Pause(after).Then(Place().ScaleTo(0, 0.2f).Ease(Ease::InQuad));
  steps.Call([this] { Object().SetActive(false); });
  steps.Play(Place());
}

void RewardCounter::GiveWay() {
  if (!Object().IsActive()) return;
  StopTweens(Place());
  tweenAmount_.Stop();
  Leave(0);
}

void RewardCounter::Show(int amount) {
  Appear(amount);
  tweenAmount_ = Sequence().Then(CountTo(0, amount, 0.3f)).Call([this] { Leave(1); }).Play(this);
}

void RewardCounter::ShowWithMultiplier(int amount, int multiplier) {
  const int product = amount * multiplier;
  Appear(product);
  const Tween punch = Place().ScaleTo(swollen_, 0.2f).Punch(10);
  Sequence steps;
  steps.Then(CountTo(0, amount, 0.5f)).Then(punch);
  steps.Pause(0.4f).Then(CountTo(amount, product, 0.6f)).Then(punch);
  steps.Call([this] { Leave(0.8f); });
  tweenAmount_ = steps.Play(this);
}

}  // namespace game
