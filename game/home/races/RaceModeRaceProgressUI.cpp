#include "game/home/races/RaceModeRaceProgressUI.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>
#include <tuple>

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Collections.h"
#include "game/home/races/RaceHost.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "game/parts/widgets/Confetti.h"

namespace game {

static Ease RandomEase() {
  constexpr Ease eases[] = {Ease::Linear, Ease::OutQuad, Ease::OutSine, Ease::OutCubic};
  return eases[Random::OfDecoration().Below(4)];
}

void RaceModeRaceProgressUI::SetupProgressUI(RaceHost& of) {
  ForceHideRaceModeUI();
  host_ = of;
  Object().SetActive(true);
}

void RaceModeRaceProgressUI::ForceHideRaceModeUI() {
  Object().SetActive(false);
  host_ = nullptr;
  leaves_ = false;
}

void RaceModeRaceProgressUI::HideWithScreen() {
  leaves_ = IsAwake();
  if (!leaves_) ForceHideRaceModeUI();
}

static double Rested() { return Clock::ForegroundTime() - Clock::RealTime(); }

// Also called when the whole screen is shown again.
void RaceModeRaceProgressUI::OnEnabled() {
  rested_ = Rested();
  if (!host_) return ForceHideRaceModeUI();  // there is no race
  if (secondsToSetUp <= 0) return ShowRace();
  setUp_ = CallAfter(this, Seconds(secondsToSetUp), [this] { ShowRace(); });
}

void RaceModeRaceProgressUI::ShowRace() {
  if (!host_) return;
  host_->updateRaceUI.Add(this, &RaceModeRaceProgressUI::UpdateUI);
  for (std::size_t i = 0; i < levels.size(); ++i) {
    if (levels[i].number) levels[i].number->SetText(std::to_string(Race::StartLevel() + static_cast<int>(i) + 1));
  }
  for (std::size_t i = 0; i < racersView.size(); ++i) {
    const Race::Racer& racer = host_->race.racers[i];
    if (racersView[i]) racersView[i]->Show(racer.profile);
    climbs_[i].ease = RandomEase();
    climbs_[i].height = HeightOf(racer);
    firstFinish_ |= racer.levelRemaining <= 0;
  }
  UpdateUI(-1);
  PlaceRivals(1);
}

void RaceModeRaceProgressUI::OnLateFrame() {
  if (setUp_.IsPlaying()) return;  // before ShowRace, the rivals stay at their positions in the scene
  const double rested = Rested();
  if (rested - std::exchange(rested_, rested) > 0.5) CatchUp();
  PlaceRivals(leastDistance > 0 ? std::min(Clock::RealFrameTime() * 8, 1.0f) : 1);
}

// Moves the rivals to the current state of the race.
void RaceModeRaceProgressUI::CatchUp() {
  if (!host_) return;
  for (std::size_t i = 0; i < racersView.size(); ++i) {
    const Race::Racer& racer = host_->race.racers[i];
    climbs_[i].tween.Stop();
    climbs_[i].height = HeightOf(racer);
    if (racer.levelRemaining <= 0) ShowFinish(RaceRules::Get().raceLenght);
  }
  UpdateUI(-1);
}

void RaceModeRaceProgressUI::OnDisabled() {
  setUp_.Stop();
  for (Climb& climb : climbs_) climb.tween.Stop();
  if (host_) host_->updateRaceUI.Remove(this, &RaceModeRaceProgressUI::UpdateUI);
  firstFinish_ = false;
  if (raceFirstOverFX) raceFirstOverFX->Clear();
  if (leaves_) ForceHideRaceModeUI();
}

float RaceModeRaceProgressUI::MarkHeight(int level) const { return GetClamped(levels, level).place->Position().y; }

float RaceModeRaceProgressUI::HeightOf(const Race::Racer& racer) const {
  const int won = RaceRules::Get().raceLenght - racer.levelRemaining;
  const float from = MarkHeight(won), to = MarkHeight(won + 1) - 50;
  if (to < from || racer.timePerLevel - racer.levelTimeRemaining <= 1) return from;
  const float left = static_cast<float>(racer.levelTimeRemaining) / static_cast<float>(racer.timePerLevel);
  return from + (1 - left) * (to - from);
}

void RaceModeRaceProgressUI::UpdateUI(int fromRacer) {
  if (!host_ || !IsAwake()) return;
  ShowPlayer();
  for (std::size_t i = 0; i < racersView.size(); ++i) {
    if (static_cast<int>(i) == fromRacer) climbs_[i].ease = RandomEase();
    const bool isRunning = host_->race.racers[i].levelRemaining > 0 && !host_->race.allRacersFinished;
    if (isRunning) Send(i);
  }
}

void RaceModeRaceProgressUI::ShowPlayer() {
  const int won = host_->race.GetPlayerProgress();
  if (playerSlider) playerSlider->SetFill(static_cast<float>(won) / static_cast<float>(levels.size() - 1));
  if (player) {
    player->Show(host_->realPlayerProfile);
    Rect& area = *player->Get<Rect>();
    area.SetPosition({area.Position().x, MarkHeight(won)});
  }
  for (std::size_t i = 0; i < levels.size(); ++i) {
    const bool isComplete = static_cast<int>(i) <= won;
    if (levels[i].background && i > 0) levels[i].background->SetColor(isComplete ? completeColor : notCompleteColor);
    if (levels[i].number) levels[i].number->SetColor(isComplete ? completeNumberColor : notCompleteNumberColor);
  }
}

// Moves the rival to the next level. In a long level, the rival fails once, falls back to the beginning of the level
// and tries again.
void RaceModeRaceProgressUI::Send(std::size_t index) {
  Climb& climb = climbs_[index];
  const Race::Racer& racer = host_->race.racers[index];
  const int level = host_->race.GetRacerProgress(static_cast<int>(index)) + 1;
  const float from = MarkHeight(level - 1), to = MarkHeight(level);
  const auto time = static_cast<float>(racer.levelTimeRemaining);
  const auto set = [&climb](double height) { climb.height = static_cast<float>(height); };
  const auto move = [&set](float begin, float end, float seconds, Ease ease) {
    return Change(begin, end, seconds, set).Ease(ease);
  };

  Sequence way;
  if (time > 40) {
    const float highest = to - static_cast<float>(Random::OfDecoration().Between(50, 100));
    way.Then(move(climb.height, highest, time / 2, climb.ease));
    way.Then(move(highest, from, 1, Ease::InCubic));
    way.Then(move(from, to, time / 2 - 1, climb.ease));
  } else if (racer.timePerLevel > 40 && time > 20) {
    const float delay = Random::OfDecoration().Between(0.2f, 2.5f);
    climb.ease = Ease::Linear;
    way.Pause(delay);
    way.Then(move(climb.height, from, 1, Ease::InCubic));
    way.Then(move(from, to, time - 1 - delay, climb.ease));
  } else {
    way.Then(move(climb.height, to, time, climb.ease));
  }
  way.Call([this, level] { ShowFinish(level); });
  climb.tween.Stop();
  climb.tween = way.InRealTime().Play(this);
}

void RaceModeRaceProgressUI::ShowFinish(int level) {
  if (level < RaceRules::Get().raceLenght || std::exchange(firstFinish_, true)) return;
  if (raceFirstOverFX) raceFirstOverFX->Play();
}

// Among rivals at the finish, the first one stays on top.
void RaceModeRaceProgressUI::PlaceRivals(float share) {
  std::array<std::size_t, Race::RacerCount> rivals;
  std::size_t count = 0;
  for (std::size_t i = 0; i < racersView.size(); ++i) {
    if (racersView[i]) rivals[count++] = i;
  }
  if (count == 0) return;
  const float across = racersView[rivals.front()]->Get<Rect>()->Position().x;
  const std::span order(rivals.data(), count);
  std::ranges::sort(order, {}, [this](std::size_t i) {
    const int rank = host_ ? host_->race.racers[i].rank : 0;
    return std::tuple(climbs_[i].height, -rank, i);
  });

  std::array<float, Race::RacerCount> places;
  const std::span heights(places.data(), count);
  for (std::size_t i = 0; i < count; ++i) heights[i] = climbs_[order[i]].height;
  if (leastDistance > 0) MakeRoom(heights);
  for (std::size_t i = 0; i < count; ++i) {
    float& shown = climbs_[order[i]].shown;
    shown += (heights[i] - shown) * share;
    Rect& area = *racersView[order[i]]->Get<Rect>();
    area.SetPosition({across, std::round(shown)});  // rounded: most frames change nothing
    if (leastDistance > 0) area.Place().SetScale(std::round(SizeOf(heights, i) * 50) / 50);
    if (order[i] < pointers.size()) Point(order[i]);
  }
}

void RaceModeRaceProgressUI::MakeRoom(std::span<float> heights) const {
  for (int round = 0; round < 8; ++round) {
    for (std::size_t i = 1; i < heights.size(); ++i) {
      const float missing = leastDistance - (heights[i] - heights[i - 1]);
      if (missing <= 0) continue;
      heights[i] += missing / 2;
      heights[i - 1] -= missing / 2;
    }
  }
  float least = lowest, most = uppermost;  // keeps all rivals on the bar
  for (float& height : heights) least = (height = std::max(height, least)) + leastDistance;
  for (float& height : heights | std::views::reverse) most = (height = std::min(height, most)) - leastDistance;
}

float RaceModeRaceProgressUI::SizeOf(std::span<const float> heights, std::size_t rival) const {
  const float down = rival > 0 ? heights[rival] - heights[rival - 1] : fullDistance;
  const float up = rival + 1 < heights.size() ? heights[rival + 1] - heights[rival] : fullDistance;
  return std::clamp(std::min(down, up) / fullDistance, 0.7f, 1.0f);
}

void RaceModeRaceProgressUI::Point(std::size_t racer) {
  const Vec2 face = racersView[racer]->Get<Rect>()->Position();
  const Vec2 track = {levels.front().place->Position().x, std::round(climbs_[racer].height)}, way = face - track;
  Rect& pointer = *pointers[racer];
  pointer.SetPosition(track);
  pointer.SetSize({std::round(way.Length()), pointer.GetLayout().size.y});
  pointer.Place().SetLocalRotation(Rotation::Euler(0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>));
}

}  // namespace game
