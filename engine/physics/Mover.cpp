#include "engine/physics/Mover.h"

#include <numbers>

#include "engine/physics/Body.h"
#include "engine/physics/Contacts.h"
#include "engine/platform/Clock.h"

namespace engine {
using base::Rotation;
using base::Vec3;

// Turns a push into one round the world's Y axis, so that a wall does not change the ball's distance from the tower's
// centre.
static Vec3 AroundAxis(Vec3 position, Vec3 push) {
  const Vec3 along = Cross(Vec3::Up, position);  // its length is the distance from the axis
  const float across = Dot(along, push), length = push.Length();
  if (across * across < Dot(along, along) * length * length / 4) return push;  // the wall faces the axis
  const float angle = length * length / across;
  return Rotation::Yaw(angle * 180 / std::numbers::pi_v<float>) * position - position;
}

Mover::Mover() {
  neighbours_.reserve(100);
  facets_.reserve(3000);
}

void Mover::Move(Body& body) {
  body_ = &body;
  Transform& place = body.Place();
  const Vec3 placed = place.Position();
  FindParts(placed);
  if (parts_.empty()) return body.Fly();
  Follow(placed);
  if (body.kinematic_) {
    FindNeighbours(RegionAround(position_, position_, 0));
    EnterTriggers({});
  } else {
    Fly();
    if (position_ != placed) place.SetPosition(position_);
    body.TurnBySpin();
  }
  body.left_ = place.Position();
}

void Mover::FindParts(Vec3 position) {
  parts_.clear();
  for (const Space::Item* item : Space::Parts()) {
    if (item->body == body_) parts_.push_back({item->round, item->round->ShapeAt(item->collider->pose_) + -position});
  }
}

Bounds Mover::RegionAround(Vec3 from, Vec3 to, float reach) const {
  Bounds region;
  for (const Part& part : parts_) {
    for (const Vec3 at : {from, to}) {
      const Bounds bounds = (part.shape + at).Around();
      region.Add(bounds.low);
      region.Add(bounds.high);
    }
  }
  return region.Grown(reach + 2 * Skin);
}

void Mover::FindNeighbours(const Bounds& region) {
  neighbours_.clear();
  for (const Space::Item& item : Space::Items()) {
    const bool near = item.moved ? item.low <= region.high.y && item.high >= region.low.y  // may circle the tower
                                 : item.bounds.Overlaps(region);
    if (!near || item.body == body_ || (item.body && !item.body->DetectsCollisions())) continue;
    neighbours_.push_back({.collider = item.collider, .movement = {}});
    if (item.moved) neighbours_.back().movement.emplace(item.collider->before_, item.collider->pose_);
  }
  if (!neighbours_.empty()) PlaceNeighbours(region, 1);
}

void Mover::PlaceNeighbours(const Bounds& region, float share) {
  facets_.clear();
  for (Neighbour& one : neighbours_) {
    one.begin = facets_.size();
    const Matrix pose = one.movement && share < 1 ? one.movement->PoseAt(share) : one.collider->pose_;
    if (one.collider->BoundsAt(pose).Overlaps(region)) one.collider->AddFacets(pose, region, facets_);
    one.end = facets_.size();
  }
}

template <class Call>
void Mover::EachSolid(Call call) {
  for (const Part& part : parts_) {
    if (part.collider->IsTrigger()) continue;
    const Capsule shape = part.shape + position_;
    for (const Neighbour& one : neighbours_) {
      if (one.collider->IsTrigger()) continue;
      for (std::size_t i = one.begin; i < one.end; ++i) call(shape, Meeting{&part, &one, &facets_[i], {}});
    }
  }
}

void Mover::EnterTriggers(Vec3 way) {
  for (const Part& part : parts_) {
    const Capsule shape = part.shape + position_;
    for (const Neighbour& one : neighbours_) {
      if (!part.collider->IsTrigger() && !one.collider->IsTrigger()) continue;
      for (std::size_t i = one.begin; i < one.end; ++i) {
        if (!Passes(shape, way, facets_[i])) continue;
        Contacts::Enter(*part.collider, *one.collider);
        break;
      }
    }
  }
}

// Moves in pieces of half a radius, so that the body cannot pass through anything.
void Mover::Follow(Vec3 placed) {
  float piece = Bounds::Far;
  for (const Part& part : parts_) piece = std::min(piece, part.shape.radius / 2);
  const Vec3 left = body_->left_.value_or(placed);
  const bool jumped = std::abs(placed.y - left.y) > 2 * piece;
  position_ = jumped ? placed : Vec3{left.x, placed.y, left.z};

  const Arc arc(position_, placed);
  const Bounds region = RegionAround(position_, placed, arc.Length() / 2 + 2 * piece);
  FindNeighbours(region);
  float length = 0;
  for (const Neighbour& one : neighbours_) {
    if (one.movement) length = std::max(length, one.movement->Length(placed));
  }
  const bool around = length > 0;
  length += arc.Length();
  if (length == 0 || neighbours_.empty()) {
    position_ = placed;
    return;
  }

  const int pieces = static_cast<int>(std::clamp(std::ceil(length / piece), 1.0f, 500.0f));
  const float share = 1 / static_cast<float>(pieces);
  bool pushed = false;
  for (int i = 1; i <= pieces; ++i) {
    if (around) PlaceNeighbours(region, static_cast<float>(i) * share);
    const Vec3 way = arc.Next(position_, share) - position_;
    EnterTriggers(way);
    position_ += way;
    if (!body_->kinematic_) pushed |= PushOut(way + body_->velocity_ * (Clock::StepTime * share), share);
  }
  if (!pushed) position_ = placed;
}

void Mover::Fly() {
  body_->ChangeSpeed();
  Vec3 way = body_->velocity_ * Clock::StepTime;
  const Vec3 whole = way;
  const float length = way.Length();
  FindNeighbours(RegionAround(position_, position_, length + parts_[0].shape.radius));
  if (neighbours_.empty()) {
    position_ += way;
    return;
  }
  float left = Clock::StepTime;
  for (int i = 0; i < 4 && way != Vec3(); ++i) {
    Impact impact;
    Meeting first;
    EachSolid([&](const Capsule& shape, const Meeting& meeting) {
      if (Sweep(shape, way, *meeting.facet, impact)) first = meeting;
    });
    EnterTriggers(way * impact.time);
    position_ += way * impact.time;
    if (!first.facet) break;
    Land(way, first);
    left *= 1 - impact.time;
    way = body_->velocity_ * left;
  }
  EnterTriggers({});
  PushOut(whole, 0);
}

// Handles every contact at this moment, not only the first.
void Mover::Land(Vec3 way, Meeting first) {
  first.gap = Between(first.part->shape + position_, *first.facet);
  Touch(first);
  EachSolid([&](const Capsule& shape, Meeting other) {
    const Facet& facet = *other.facet;
    if (!IsInFront(shape, facet) || (!facet.IsRound() && !IsAgainst(way, facet.normal))) return;
    other.gap = Between(shape, facet);
    if (other.gap.distance < first.gap.distance + Skin / 10 && IsAgainst(way, other.gap.normal)) Touch(other);
  });
  StopAgainst(first.gap.normal);
}

void Mover::Touch(const Meeting& meeting) {
  const Vec3 center = (meeting.part->shape + position_).Center();
  Contacts::Touch(*meeting.part->collider, center, *meeting.neighbour->collider, meeting.gap);
}

void Mover::StopAgainst(Vec3 normal) {
  Vec3& velocity = body_->velocity_;
  if (!IsAgainst(velocity, normal)) return;
  velocity = body_->movesSideways_ ? velocity - normal * Dot(velocity, normal) : Vec3();
}

// Moves the body out of everything that it overlaps, the deepest first, except for surfaces that it is leaving: it may
// be rising through one.
bool Mover::PushOut(Vec3 way, float share) {
  constexpr float still = 1e-5f;
  bool pushed = false;
  for (int round = 0; round < 4; ++round) {
    Meeting deepest;
    deepest.gap.distance = -Skin / 10;
    EachSolid([&](const Capsule& shape, Meeting meeting) {
      const Facet& facet = *meeting.facet;
      if (!IsInFront(shape, facet)) return;
      meeting.gap = Between(shape, facet);
      if (meeting.gap.distance >= deepest.gap.distance) return;
      Vec3 closer = way;
      const std::optional<Movement>& movement = meeting.neighbour->movement;
      if (movement) closer = closer - movement->LastWay(meeting.gap.point, share);
      if (Dot(closer, meeting.gap.normal) > still || Dot(closer, facet.normal) > still) return;
      deepest = meeting;
    });
    if (!deepest.facet) break;
    position_ += PushOf(deepest);
    StopAgainst(deepest.gap.normal);
    Touch(deepest);
    pushed = true;
  }
  return pushed;
}

Vec3 Mover::PushOf(const Meeting& meeting) const {
  const Gap& gap = meeting.gap;
  const Vec3 straight = gap.normal * (Skin / 2 - gap.distance);
  if (std::abs(gap.normal.y) < 0.1f) return AroundAxis(position_, straight);
  if (body_->movesSideways_) return straight;
  // moves straight up or down until the distance to the nearest point is the sum of the two radii
  const float touching = meeting.part->shape.radius + meeting.facet->radius, distance = touching + gap.distance;
  const float height = distance * std::abs(gap.normal.y);
  const float aside = distance * distance - height * height;
  const float rise = std::sqrt(std::max(touching * touching - aside, 0.0f)) - height + Skin / 2;
  return {0, gap.normal.y > 0 ? rise : -rise, 0};
}

}  // namespace engine
