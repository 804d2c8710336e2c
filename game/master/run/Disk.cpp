#include "game/master/run/Disk.h"

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/kits/collections/Objects.h"
#include "game/tower/RingBreak.h"
#include "game/tower/Tags.h"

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
  for (Transform* piece : Place().Children()) pieces_.push_back(piece->Object());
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

Routine Disk::destroyLayerCoroutine(Ref<Transform> ball, bool smashed, std::function<void()> onBroken) {
  const Ref<GameObject> disk = Object();
  ShowWhole(false);
  const std::vector<Ref<GameObject>> flying = std::move(pieces_);
  co_await BreakRing(disk, {.ball = ball, .seenFrom = Camera::Main(), .smashed = smashed, .way = WayOf(diskType)});
  if (onBroken) onBroken();
  for (const Ref<GameObject>& piece : flying) {
    if (piece) piece->Destroy();
  }
  if (disk) disk->Destroy();
}

void Disk::StartDestroyAnimation() {
  const Ref<Transform> tower = Place().Parent();
  if (tower) tower->StartRoutine(destroyLayerCoroutine(nullptr, false, nullptr));
}

}  // namespace game
