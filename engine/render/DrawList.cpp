#include "engine/render/DrawList.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"

namespace engine {

namespace {
constexpr float fogDepth = 90;     // everything deeper than this below the top ring is hidden by fog
constexpr float shadowReach = 30;  // rings higher than this above the top ring cast no visible shadow

std::vector<Renderer*>& Awake() {
  static std::vector<Renderer*>& all = *new std::vector<Renderer*>;  // outlives static objects
  return all;
}
}  // namespace

void DrawList::Join(Renderer& renderer) { Awake().push_back(&renderer); }
void DrawList::Leave(Renderer& renderer) {
  std::vector<Renderer*>& all = Awake();
  *std::find(all.begin(), all.end(), &renderer) = all.back();
  all.pop_back();
}

bool DrawList::HasFire() const {
  return std::ranges::any_of(batches_, [](const Batch& batch) { return batch.shader->layer == Shader::Layer::Fire; });
}

bool DrawList::HidesSky() const {
  return std::ranges::any_of(batches_, [](const Batch& batch) { return batch.shader->hidesSky; });
}

void DrawList::Clear() {
  seen_.clear();
  batches_.clear();
  objects_.clear();
  sky_ = nullptr;
  rings_.Clear();
  onGround_.clear();
}

void DrawList::Gather(const CameraView& view, const RunLight* run, float shadowDistance) {
  Clear();
  eye_ = view.eye;
  shadowDistance_ = shadowDistance;
  for (const Renderer* renderer : Awake()) Look(*renderer, view, run);
  rings_.Finish();
  MakeBatches();
}

void DrawList::GatherOnly(const GameObject& thing, const CameraView& view) {
  Clear();
  eye_ = view.eye;
  for (const base::Ref<Renderer>& renderer : thing.FindAllBelow<Renderer>()) Look(*renderer, view, nullptr);
  rings_.Finish();
  MakeBatches();
}

// Draws pieces of rings that differ only in length with the mesh of the longest, in one call. Excludes much shorter
// pieces, which would get too many triangles.
void DrawList::ShareMeshes() {
  constexpr float mostBent = 3;
  const auto shared = [this](const Mesh* mesh) {
    const auto isLonger = [mesh](const Mesh* other) {
      return other->arc.HasFormOf(mesh->arc) && other->arc.angle <= mostBent * mesh->arc.angle;
    };
    return std::ranges::find_if(arcs_, isLonger);
  };
  arcs_.clear();
  for (const Seen& seen : seen_) {
    const bool isKnown = std::ranges::find(arcs_, seen.mesh) != arcs_.end();
    if (seen.shader->bendsArcs && seen.mesh->arc.ends > 0 && !isKnown) arcs_.push_back(seen.mesh);
  }
  std::ranges::sort(arcs_, std::greater(), [](const Mesh* mesh) { return mesh->arc.angle; });
  for (auto mesh = arcs_.begin(); mesh != arcs_.end();) {
    mesh = shared(*mesh) < mesh ? arcs_.erase(mesh) : mesh + 1;
  }
  for (Seen& seen : seen_) {
    if (seen.shader->bendsArcs && seen.mesh->arc.ends > 0) seen.mesh = *shared(seen.mesh);
  }
}

// Sorts meshes by number and not by address, so that two runs draw the same.
void DrawList::MakeBatches() {
  ShareMeshes();
  std::sort(seen_.begin(), seen_.end(), [](const Seen& a, const Seen& b) {
    return std::tie(a.shader->layer, a.shader, a.mesh->number_, a.part, a.depth) <
           std::tie(b.shader->layer, b.shader, b.mesh->number_, b.part, b.depth);
  });
  for (std::size_t i = 0; i < seen_.size(); ++i) {
    if (i == 0 || !seen_[i].SameBatch(seen_[i - 1])) {
      const Shader::Layer layer = seen_[i].shader->layer;
      const float depth = layer == Shader::Layer::Solid    ? seen_[i].depth
                          : layer == Shader::Layer::Cutout ? -seen_[i].depth
                                                           : 0;
      batches_.push_back({seen_[i].mesh, seen_[i].part, seen_[i].shader, static_cast<int>(i), 0, depth});
    }
    ++batches_.back().count;
    AddObject(seen_[i]);
  }
  // near objects first, because they hide the pixels behind them; cutouts are painted over each other
  std::sort(batches_.begin(), batches_.end(), [](const Batch& a, const Batch& b) {
    return std::tie(a.shader->layer, a.depth, a.first) < std::tie(b.shader->layer, b.depth, b.first);
  });
}

void DrawList::Look(const Renderer& renderer, const CameraView& view, const RunLight* run) {
  const Material* const first = renderer.SharedMaterial().Get();
  if (first && first->shader_->layer == Shader::Layer::Sky) {
    sky_ = first;
    return;
  }
  Mesh* const mesh = renderer.mesh_.Get();
  if (!mesh || !first) return;
  const Matrix& place = renderer.Place().ToWorld();
  if (run) {
    const float top = place.origin.y + mesh->radius_ * place.y.Length();
    if (top < run->height - fogDepth) return;
    const bool isPiece = mesh->arc.angle > 0 && first->shader_->layer == Shader::Layer::Solid;
    const bool throwsShadow =
        place.origin.y < run->height + shadowReach && (place.origin - view.eye).Length() < shadowDistance_;
    if (isPiece && throwsShadow) rings_.Add(place, mesh->arc);
  }
  const base::Vec3 scale = {place.x.Length(), place.y.Length(), place.z.Length()};
  const base::Vec3 half = (mesh->ends_[1] - mesh->ends_[0]) * 0.5f, middle = place * mesh->center_;
  const float box = base::Vec3{half.x * scale.x, half.y * scale.y, half.z * scale.z}.Length();
  const bool isInView = view.Sees(middle, std::min(mesh->radius_ * std::max({scale.x, scale.y, scale.z}), box));
  const float depth = Dot(middle - view.eye, view.forward);
  for (int part = 0; part < static_cast<int>(mesh->parts.size()); ++part) {
    const Material* const own = renderer.SharedMaterial(part).Get();
    const Material* const material = own ? own : first;
    if (material->shader_->layer == Shader::Layer::Ground) {
      onGround_.push_back({mesh, part, place});
    } else if (isInView) {
      const float arc = material->shader_->bendsArcs ? mesh->arc.angle : 0;
      seen_.push_back({material->shader_, mesh, part, &renderer, material, depth, arc});
    }
  }
}

// Rotates about the Y axis, so that the Z axis points toward the eye as closely as possible.
static Matrix TowardEye(const Matrix& place, base::Vec3 eye) {
  const base::Vec3 way = eye - place.origin;
  const float x = Dot(way, place.x) / Dot(place.x, place.x), z = Dot(way, place.z) / Dot(place.z, place.z);
  const float length = std::hypot(x, z);
  if (!(length > 0)) return place;
  return {(place.x * z - place.z * x) * (1 / length), place.y, (place.x * x + place.z * z) * (1 / length),
          place.origin};
}

void DrawList::AddObject(const Seen& seen) {
  const Matrix& place = seen.renderer->Place().ToWorld();
  Object& object =
      objects_.emplace_back(Object{seen.mesh->facesCamera ? TowardEye(place, eye_) : place, seen.material->values_});
  for (const Overrides::Override& one : seen.renderer->overrides.all_) {
    if (const Shader::Property* const property = seen.shader->Find(one.property)) {
      Write(object.values, *property, one.color);
    }
  }
  constexpr float degree = 3.14159265f / 180;
  if (!seen.shader->bendsArcs) return;
  object.values[3] = seen.arc * degree;
  const int above = rings_.Above(object.place.origin.y + seen.mesh->arc.top);
  object.values[7] = static_cast<float>(above);
  object.values[11] = above < 0 ? 0 : rings_.Heights()[static_cast<std::size_t>(above)];
}

}  // namespace engine
