/*
 * Writes multiplier texts as letter meshes, flat on a platform or upright and facing the camera.
 */
#include "game/presentation/levelend/BonusEndMultiplierLabels.h"

#include "engine/render/Camera.h"
#include "engine/render/LetterMesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/config/LookConfigs.h"

namespace game {

void BonusEndMultiplierPlatformLabel::SetText(const std::string& text) {
  if (label) label->SetMesh(LetterMesh(text));
}

void BonusEndMultiplierBillboardLabel::SetText(const std::string& text) {
  const bool colored = Config<GraphicSettingsConfig>().useColoredBonusEndMultiplierLabels;
  if (coloredLabel) coloredLabel->Object().SetActive(colored);
  if (labelOld) labelOld->Object().SetActive(!colored);
  // Only the visible label gets the new mesh; the other is hidden and keeps its old one.
  if (const Ref<Renderer> shown = colored ? coloredLabel : labelOld) shown->SetMesh(LetterMesh(text));
}

void BonusEndMultiplierBillboardLabel::OnLateFrame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vec3 forward = camera->Place().Forward();
  // Dropping the height keeps the label upright however far the camera tilts: a view along (0,
  // -0.6, 0.8) turns it towards (0, 0, -1).
  Place().SetRotation(Rotation::Looking(Vec3{-forward.x, 0, -forward.z}.Normalized()));
}

}  // namespace game
