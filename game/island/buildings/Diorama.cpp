#include "game/island/buildings/Diorama.h"

#include <algorithm>

#include "engine/input/Pointer.h"
#include "engine/render/Camera.h"
#include "engine/render/Cutout.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"

namespace game {

namespace {
constexpr Vec2 groundSize = {1080, 660}, buildingSize = {520, 560}, buildingFoot = {200, 490};

std::string Picture(const std::string& name) { return "sprites/moulded/" + name; }
}  // namespace

void Diorama::KeepScales() {
  originalScales_.clear();
  for (const Ref<Cutout>& building : itemContainers) originalScales_.push_back(building->Place().Scale().x);
}

void Diorama::Dress(const DioramaInfo& info) {
  info_ = &info;
  if (ground) ground->SetSprite(Picture(info.ground), groundSize, groundSize * 0.5f);
  for (std::size_t i = 0; i < std::min(itemContainers.size(), info.segments.size()); ++i) {
    const DioramaElement& segment = info.segments[i];
    const auto row = std::ranges::find(info.backToFront, segment.name) - info.backToFront.begin();
    const float nearer = 0.1f * static_cast<float>(row + 1);
    const Vec3 foot = {segment.foot.at(0) - groundSize.x / 2, groundSize.y / 2 - segment.foot.at(1), -nearer};
    for (const std::vector<Ref<Cutout>>* pictures : {&itemContainers, &plots}) {
      if (i >= pictures->size()) continue;
      (*pictures)[i]->Place().SetLocalPosition(foot);
      (*pictures)[i]->Place().SetScale(segment.foot.at(2));
    }
  }
  KeepScales();
}

void Diorama::SetData(const std::vector<int>& segmentLevels, const std::vector<DamageBuildingData>& damages) {
  levels_ = segmentLevels;
  levels_.resize(itemContainers.size());
  for (std::size_t i = 0; i < itemContainers.size(); ++i) {
    const bool isDamaged = std::ranges::any_of(
        damages, [&](const DamageBuildingData& damage) { return damage.segmentIndex == static_cast<int>(i); });
    const std::vector<std::string>& items = info_->segments.at(i).items;
    const int level = std::min(levels_[i], static_cast<int>(items.size()));
    if (level > 0) {
      itemContainers[i]->SetSprite(Picture(items[static_cast<std::size_t>(level - 1)]), buildingSize, buildingFoot);
    }
    itemContainers[i]->Object().SetActive(level > 0 && !isDamaged);
    if (i < plots.size()) {
      plots[i]->SetSprite(Picture(isDamaged ? "rubble" : "plot"), buildingSize, buildingFoot);
      plots[i]->Object().SetActive(level <= 0 || isDamaged);
    }
    if (i < targets.size()) {
      targets[i]->SetPosition(MiddleOf(static_cast<int>(i)));
      targets[i]->Object().SetActive(level > 0 && !isDamaged);
    }
  }
  KeepTargetsApart();
}

void Diorama::KeepTargetsApart() {
  constexpr float apart = 144;  // width of a mark, on the picture of the ground
  for (std::size_t i = 0; i < targets.size(); ++i) {
    for (std::size_t other = i + 1; other < targets.size(); ++other) {
      Transform &one = *targets[i], &two = *targets[other];
      if (one.Object().IsActive() != two.Object().IsActive()) continue;  // never visible together
      const Vec3 between = two.LocalPosition() - one.LocalPosition();
      const Vec3 way = {between.x, between.y, 0};
      const Vec3 aside = way.Normalized() * (std::max(apart - way.Length(), 0.0f) / 2);
      one.SetLocalPosition(one.LocalPosition() - aside);
      two.SetLocalPosition(two.LocalPosition() + aside);
    }
  }
}

GameObject& Diorama::GetItem(int segmentIndex) const {
  return itemContainers.at(static_cast<std::size_t>(segmentIndex))->Object();
}

float Diorama::HeightOf(std::size_t segment) const {
  const std::vector<float>& heights = info_->segments.at(segment).heights;
  const auto level = static_cast<std::size_t>(std::max(levels_.at(segment), 1)) - 1;
  return level < heights.size() ? heights[level] : 200;
}
Vec3 Diorama::MiddleOf(int segmentIndex) const {
  const float height = HeightOf(static_cast<std::size_t>(segmentIndex));
  return GetItem(segmentIndex).Place().ToWorld({0, height / 2, 0});
}

// ---- movement ----

void Diorama::OnEnabled() {
  // Relative, since the island may shake at the same time.
  const Tween sink = Place().MoveTo({0, -1 - Place().LocalPosition().y, 0}, 2).Relative();
  sink.Ease(Ease::InOutSine).BackAndForth(Tween::Forever).Play(this);
}
void Diorama::OnDisabled() { KillTween(); }

void Diorama::KillTween() { StopTweens(Place()); }

void Diorama::Shake(bool IsEndShake) {
  shake_.Finish();
  const float seconds = IsEndShake ? 0.3f : 1.6f, strength = IsEndShake ? 2 : 0.1f;
  const Tween swings = Place().MoveTo({strength, strength, 0}, seconds).Relative();
  shake_ = swings.Shake(IsEndShake ? 20 : 40, true, 0.9f).Play(this);
}

void Diorama::Grow(int segmentIndex) {
  const auto segment = static_cast<std::size_t>(segmentIndex);
  Transform& building = GetItem(segmentIndex).Place();
  StopTweens(building);
  const float size = originalScales_.at(segment);
  building.SetScale({size * 1.15f, size * 0.35f, size});
  building.ScaleTo(size, 0.45f).Ease(Ease::OutBack, 2.4f).Play(this);
}

void Diorama::OnFrame() {
  if (IsAttackMode || !Pointer::WasPressed() || Pointer::IsOverUi()) return;
  std::size_t hit = itemContainers.size();
  float nearest = 0;
  for (std::size_t i = 0; i < itemContainers.size(); ++i) {
    const float depth = itemContainers[i]->Place().Position().z;
    if ((hit < itemContainers.size() && depth > nearest) || !IsHit(i, Pointer::Position())) continue;
    hit = i;
    nearest = depth;
  }
  if (hit < itemContainers.size()) Wobble(hit);
}

bool Diorama::IsHit(std::size_t segment, Vec2 finger) const {
  const Ref<Camera> camera = Camera::Main();
  const Cutout& building = *itemContainers[segment];
  if (!camera || !building.Object().IsActive()) return false;
  const float distance = camera->ToScreen(building.Place().Position()).z;
  const Vec3 touched = building.Place().ToLocal(camera->Place().Position() + camera->Toward(finger) * distance);
  return building.Covers({touched.x, touched.y});
}

void Diorama::Wobble(std::size_t segment) {
  Transform& building = itemContainers[segment]->Place();
  StopTweens(building);
  building.SetScale(originalScales_[segment]);
  const float wide = originalScales_[segment] * (1 + wobble);
  building.ScaleTo(wide, 0.3f).Shake(10).Play(this);
}

}  // namespace game
