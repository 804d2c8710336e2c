/*
 * Writes a multiplier as a letter mesh, either flat on a platform or upright and facing the
 * camera. The flat label is placed only on request, while the upright one turns again in each late
 * frame and picks one of two renderers by configuration.
 */
#include "game/run/finish/BonusEndMultiplierLabels.h"

#include "engine/render/Camera.h"
#include "engine/render/LetterMesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/LookConfigs.h"
#include "game/parts/meshes/PlatformMesh.h"

namespace game {

void BonusEndMultiplierPlatformLabel::SetText(const std::string& text) {
  if (label) label->SetMesh(LetterMesh(text));
}

void BonusEndMultiplierPlatformLabel::AdjustPosition() {
  constexpr float fromAxis = 0.83f, above = 0.03f;  // as shares of the ring's radius
  if (!platform) return;
  // The middle of the arc lies at half its angle: an angle of 90 gives a turn of 45.
  const Rotation toMiddle = Rotation::Yaw(platform->angle / 2);
  Place().SetRotation(Rotation::Looking(-(toMiddle * platform->Place().Right())));
  const Vec3 middle = toMiddle * Vec3::Right * fromAxis;
  Place().SetLocalPosition({middle.x, above, middle.z});
}

// Returns null if the chosen renderer is not set; SetText then writes nothing.
Ref<Renderer> BonusEndMultiplierBillboardLabel::ShowOne() {
  const bool colored = Config<GraphicSettingsConfig>().useColoredBonusEndMultiplierLabels;
  if (coloredLabel) coloredLabel->Object().SetActive(colored);
  if (labelOld) labelOld->Object().SetActive(!colored);
  return colored ? coloredLabel : labelOld;
}

void BonusEndMultiplierBillboardLabel::SetText(const std::string& text) {
  if (const Ref<Renderer> shown = ShowOne()) shown->SetMesh(LetterMesh(text));
}

void BonusEndMultiplierBillboardLabel::OnStart() {
  // Remembered at the start, so that a label that never had a parent is not taken for one whose
  // platform is gone.
  isOnPlatform_ = Place().Parent() != nullptr;
  ShowOne();
}

void BonusEndMultiplierBillboardLabel::OnLateFrame() {
  if (isOnPlatform_ && !Place().Parent()) return Object().SetActive(false);  // the platform has broken
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  constexpr float least = 0.00001f;  // the vector is shorter if the camera looks straight down
  const Vec3 forward = camera->Place().Forward(), toCamera = {-forward.x, 0, -forward.z};
  // Looking straight down leaves almost no horizontal direction to face, so the label takes the
  // default rotation.
  Place().SetRotation(toCamera.Length() < least ? Rotation() : Rotation::Looking(toCamera));
}

}  // namespace game
