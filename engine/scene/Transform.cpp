#include "engine/scene/Transform.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"

namespace engine {
using base::Rotation;
using base::Vec3;

namespace {
float Shrunk(float length, float scale) { return scale == 0 ? 0 : length / scale; }  // 0 for a flat object
}  // namespace

Vec3 Transform::Position() const { return ToWorld().origin; }
void Transform::SetPosition(Vec3 position) { SetLocalPosition(parent_ ? parent_->ToLocal(position) : position); }
Rotation Transform::Rotation() const {
  Refresh();
  return worldRotation_;
}
void Transform::SetRotation(const base::Rotation& rotation) {
  SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}
Vec3 Transform::Up() const { return Rotation() * Vec3::Up; }
Vec3 Transform::Right() const { return Rotation() * Vec3::Right; }
Vec3 Transform::Forward() const { return Rotation() * Vec3::Forward; }

Vec3 Transform::LocalPosition() const { return local_.position; }
void Transform::SetLocalPosition(Vec3 position) {
  if (position == local_.position) return;
  local_.position = position;
  Moved();
}
Rotation Transform::LocalRotation() const { return local_.rotation; }
void Transform::SetLocalRotation(const base::Rotation& rotation) {
  local_.rotation = rotation;
  Moved();
}
Vec3 Transform::Scale() const { return local_.scale; }
void Transform::SetScale(Vec3 scale) {
  if (scale == local_.scale) return;
  local_.scale = scale;
  Moved();
}

void Transform::Turn(Vec3 worldAxis, float degrees) { SetRotation(Rotation::Around(worldAxis, degrees) * Rotation()); }
void Transform::Orbit(Vec3 center, Vec3 worldAxis, float degrees) {
  const base::Rotation turn = Rotation::Around(worldAxis, degrees);
  SetPosition(center + turn * (Position() - center));
  SetRotation(turn * Rotation());
}

const Matrix& Transform::ToWorld() const {
  Refresh();
  return world_;
}
Vec3 Transform::ToWorld(Vec3 localPoint) const { return ToWorld() * localPoint; }
Vec3 Transform::ToLocal(Vec3 worldPoint) const {
  const Vec3 outside = parent_ ? parent_->ToLocal(worldPoint) : worldPoint;
  const Vec3 turned = local_.rotation.Inverse() * (outside - local_.position);
  return {Shrunk(turned.x, local_.scale.x), Shrunk(turned.y, local_.scale.y), Shrunk(turned.z, local_.scale.z)};
}
std::uint32_t Transform::Version() const {
  Refresh();
  return version_;
}

void Transform::Moved() {
  if (outdated_) return;  // if this transform is outdated, everything below it is, too
  outdated_ = true;
  for (Transform* child : children_) child->Moved();
}

void Transform::Refresh() const {
  if (!outdated_) return;
  const Matrix own{local_.rotation * Vec3{local_.scale.x, 0, 0}, local_.rotation * Vec3{0, local_.scale.y, 0},
                   local_.rotation * Vec3{0, 0, local_.scale.z}, local_.position};
  if (parent_) {
    const Matrix& outside = parent_->ToWorld();
    world_ = {outside.Turn(own.x), outside.Turn(own.y), outside.Turn(own.z), outside * own.origin};
    worldRotation_ = parent_->worldRotation_ * local_.rotation;
  } else {
    world_ = own;
    worldRotation_ = local_.rotation;
  }
  ++version_;
  outdated_ = false;
}

base::Ref<Transform> Transform::Parent() const { return parent_; }
const std::vector<Transform*>& Transform::Children() const { return children_; }

void Transform::SetParent(base::Ref<Transform> parent, Keep keep) {
  Transform* const above = parent.Get();
  Move(above, above ? above->Object().HomeScene() : Object().HomeScene(), keep);
}

void Transform::Move(Transform* parent, Scene& home, Keep keep) {
  const char* problem = Object().destroyed_ ? "the object is destroyed" : nullptr;
  for (Transform* at = parent; at && !problem; at = at->parent_) {
    if (at == this) problem = "the new parent is one of its own children";
    if (at->Object().destroyed_) problem = "the new parent is destroyed";
  }
  if (problem) return base::LogError("{} cannot move: {}", LogName(), problem);
  const Matrix world = ToWorld();
  const base::Rotation rotation = Rotation();
  Leave();
  Enter(parent, home);
  if (keep == Keep::World) {
    SetPosition(world.origin);
    SetRotation(rotation);
    const auto length = [&](Vec3 axis, Vec3 direction, float present) {
      const Vec3 end = parent ? parent->ToLocal(world.origin + axis) : world.origin + axis;
      const float along = Dot(end - local_.position, local_.rotation * direction);
      return along == 0 ? present : along;  // the parent is flat
    };
    SetScale({length(world.x, Vec3::Right, local_.scale.x), length(world.y, Vec3::Up, local_.scale.y),
              length(world.z, Vec3::Forward, local_.scale.z)});
  }
  Lifecycle::Update(Object());
}

void Transform::Leave() {
  if (parent_) {
    std::erase(parent_->children_, this);
  } else {
    std::erase(Object().home_->objects_, &Object());
  }
}

void Transform::Enter(Transform* parent, Scene& home) {
  parent_ = parent;
  if (parent) {
    parent->children_.push_back(this);
  } else {
    home.objects_.push_back(&Object());
  }
  Lifecycle::SetHome(Object(), home);
  Moved();
}

template <class Item>
static void Reorder(std::vector<Item*>& all, Item* item, int index) {
  std::erase(all, item);
  all.insert(all.begin() + std::clamp(index, 0, static_cast<int>(all.size())), item);
}

void Transform::SetChildIndex(int index) {
  if (parent_) {
    Reorder(parent_->children_, this, index);
  } else {
    Reorder(Object().home_->objects_, &Object(), index);
  }
}

}  // namespace engine
