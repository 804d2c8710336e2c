#include "game/island/rounds/Disk.h"

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/common/helpers/Objects.h"
#include "game/levels/rings/Tags.h"
#include "game/run/tower/RingBreak.h"

namespace game {

void DiskItem::SetVersus(bool shown) { SetActiveAll(Versus, shown); }
void DiskItem::Hit() {
  if (OnItemHitted) OnItemHitted(*this);
}

void Disk::OnCreated() {
  for (const Ref<DiskItem>& item : platformItems) {
    if (!item) continue;
    item->SetVersus(true);
    item->Object().SetActive(false);
  }
  for (const Ref<Renderer>& look : Object().FindAllBelow<Renderer>()) {
    if (look->Object().Tag() == tags::Fail) continue;
    if (look->Object().Name() == "NewLayer") {
      newDiskMesh_ = look;
    } else {
      allMeshRenderers_.push_back(look);
    }
  }
  ShowWhole(true);
}

void Disk::ShowWhole(bool whole) {
  if (!newDiskMesh_) return;
  newDiskMesh_->SetEnabled(whole);
  for (const Ref<Renderer>& look : allMeshRenderers_) {
    if (look) look->SetEnabled(!whole);
  }
}

static RingBreak::Way WayOf(Disk::DiskType type) {
  using enum Disk::DiskType;
  if (type == Asmr || type == Turning) return RingBreak::Way::IntoPicture;
  return type == Group ? RingBreak::Way::ToBothSides : RingBreak::Way::Outward;
}

static Routine FlyOff(std::vector<Ref<GameObject>> pieces, RingBreak::Way way) {
  constexpr float lasts = 1, speed = 100;
  for (const Ref<GameObject>& piece : pieces) {
    if (!piece) continue;
    for (const Ref<MeshCollider>& surface : piece->FindAllBelow<MeshCollider>()) surface->SetEnabled(false);
    piece->SetTag("Untagged");
    piece->Place().SetParent(nullptr, Transform::Keep::World);
  }
  float fall = 0;
  for (float time = 0; time < lasts;) {
    const float step = Clock::SmoothedFrameTime();
    const Ref<Camera> camera = Camera::Main();
    time += step;
    fall += step * Body::Gravity().y;
    float side = -1;  // changes with each piece
    for (const Ref<GameObject>& piece : pieces) {
      side = -side;
      if (!piece) continue;
      Transform& place = piece->Place();
      Vec3 aside = place.Rotation() * Vec3::Forward;
      if (camera && way == RingBreak::Way::IntoPicture) aside = camera->Place().Rotation() * Vec3::Forward;
      if (camera && way == RingBreak::Way::ToBothSides) aside = camera->Place().Rotation() * Vec3::Right * side;
      place.SetPosition(place.Position() + Vec3{aside.x * speed, fall, aside.z * speed} * step);
      place.SetLocalRotation(place.LocalRotation() * Rotation::Euler(45 * step, 90 * step, 20 * step));
    }
    co_await NextFrame();
  }
}

Routine Disk::destroyLayerCoroutine(Ref<Transform> ball, bool smashed, std::function<void()> onBroken) {
  const Ref<GameObject> disk = Object();
  ShowWhole(false);
  std::vector<Ref<GameObject>> flying;
  flying.reserve(Place().Children().size());
  for (Transform* piece : Place().Children()) flying.emplace_back(piece->Object());
  if (breaksLikeRings) {
    co_await BreakRing(disk, {.ball = ball, .seenFrom = Camera::Main(), .smashed = smashed, .way = WayOf(diskType)});
  } else {
    if (const Ref<Animator> animator = Get<Animator>()) animator->SetEnabled(false);
    co_await FlyOff(flying, WayOf(diskType));
  }
  if (onBroken) onBroken();
  for (const Ref<GameObject>& piece : flying) {
    if (piece) piece->Destroy();
  }
  if (disk) disk->Destroy();
}

void Disk::StartDestroyAnimation() {
  const Ref<Transform> tower = Place().Parent();
  Transform& lasting = tower ? *tower : Place();
  lasting.StartRoutine(destroyLayerCoroutine(nullptr, false, nullptr));
}

}  // namespace game
