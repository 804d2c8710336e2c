#include "engine/physics/Collider.h"

#include "engine/physics/Body.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Shapes.h"
#include "engine/physics/Space.h"
#include "engine/render/Mesh.h"

namespace engine {
using base::Vec3;

void Collider::SetTrigger(bool trigger) {
  if (trigger_ == trigger) return;
  trigger_ = trigger;
  Contacts::End(*this);
}
base::Ref<Body> Collider::MovedBy() const { return FindAbove<Body>(); }
Bounds Collider::WorldBounds() const { return BoundsAt(Place().ToWorld()); }

void Collider::ShapeChanged() {
  if (IsAwake()) Space::ShapeChanged(*this);
}
void Collider::WokeUp() { Space::Add(*this); }
void Collider::FellAsleep() {
  Contacts::End(*this);
  Space::Remove(*this);
}

Capsule RoundCollider::ShapeAt(const Matrix& pose) const {
  const float x = pose.x.Length(), y = pose.y.Length(), z = pose.z.Length();
  const bool ball = height_ == 0;
  const float radius = radius_ * (ball ? std::max({x, y, z}) : std::max(x, z));
  const float half = std::max(height_ * y / 2 - radius, 0.0f);
  const Vec3 along = half > 0 ? pose.y * (half / y) : Vec3();
  return {pose.origin - along, pose.origin + along, radius};
}
Bounds RoundCollider::BoundsAt(const Matrix& pose) const { return ShapeAt(pose).Around(); }
void RoundCollider::AddFacets(const Matrix& pose, const Bounds& region, std::vector<Facet>& facets) const {
  const Facet facet = Facet::Round(ShapeAt(pose));
  if (facet.Around().Overlaps(region)) facets.push_back(facet);
}

void SphereCollider::SetRadius(float radius) {
  radius_ = radius;
  ShapeChanged();
}
void CapsuleCollider::SetSize(float radius, float height) {
  radius_ = radius;
  height_ = height;
  ShapeChanged();
}

void MeshCollider::SetMesh(base::Ref<Mesh> mesh) {
  mesh_ = mesh;
  local_ = {};
  if (mesh) {
    for (const Mesh::Vertex& vertex : mesh->vertices) local_.Add(vertex.position);
  }
  ShapeChanged();
}

Bounds MeshCollider::BoundsAt(const Matrix& pose) const {
  if (local_.low.x > local_.high.x) return {};
  const Vec3 center = pose * local_.Center(), half = local_.Size() * 0.5f;
  const auto reach = [&](float x, float y, float z) {
    return std::abs(x) * half.x + std::abs(y) * half.y + std::abs(z) * half.z;
  };
  const Vec3 size{reach(pose.x.x, pose.y.x, pose.z.x), reach(pose.x.y, pose.y.y, pose.z.y),
                  reach(pose.x.z, pose.y.z, pose.z.z)};
  return {center - size, center + size};
}

void MeshCollider::AddFacets(const Matrix& pose, const Bounds& region, std::vector<Facet>& facets) const {
  if (!mesh_) return;
  const std::vector<Mesh::Vertex>& vertices = mesh_->vertices;
  for (const std::vector<int>& part : mesh_->parts) {
    for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
      const auto corner = [&](std::size_t at) { return pose * vertices[static_cast<std::size_t>(part[at])].position; };
      const Vec3 a = corner(i), b = corner(i + 1), c = corner(i + 2);
      Bounds around{a, a};
      around.Add(b);
      around.Add(c);
      if (!around.Overlaps(region)) continue;
      const Facet facet = Facet::Triangle(a, b, c);
      if (!facet.IsRound()) facets.push_back(facet);  // leaves out triangles without an area
    }
  }
}

}  // namespace engine
