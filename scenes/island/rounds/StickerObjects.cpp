/*
 * Puts a picture with a visible black edge on an object. The paper is a single mesh of stacked
 * squares, built on first use and shared by all stickers along with their material. Only the
 * number of the picture differs, and it is set as an override on each renderer.
 */
#include "scenes/island/rounds/StickerObjects.h"

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Stickers.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"

namespace scenes {
using namespace engine;
using namespace base;

// A stack of squares: black ones for the edge of the paper, with the picture on top.
static Mesh& MakePile() {
  constexpr int layers = 7;
  constexpr float thickness = 0.09f;
  Mesh& mesh = Mesh::Create("Sticker");
  mesh.parts.resize(1);
  // Goes from the back to the front: layer 6 lies at z = 0 and layer 0, the white one with the
  // picture, at -0.09, with 0.015 between neighbours. The front layer thus also comes last in the
  // index list.
  for (int layer = layers - 1; layer >= 0; --layer) {
    const int first = static_cast<int>(mesh.vertices.size());
    const float depth = thickness * static_cast<float>(layer) / (layers - 1);
    const Color side = layer == 0 ? Color::White : Color{0, 0, 0, 1};
    for (const float y : {-0.5f, 0.5f}) {
      for (const float x : {-0.5f, 0.5f}) {
        // The v coordinate runs against y, so the upper corners get v = 0 and the picture stands
        // upright.
        mesh.vertices.push_back({{x, y, depth - thickness}, -Vec3::Forward, {x + 0.5f, 0.5f - y}, side});
      }
    }
    for (const int corner : {0, 2, 1, 1, 2, 3}) mesh.parts[0].push_back(first + corner);
  }
  mesh.Upload();
  return mesh;
}

Renderer& AddSticker(GameObject& object, const std::string& sprite) {
  static Mesh& pile = MakePile();
  Renderer& look = object.Add<Renderer>();
  look.SetMesh(pile);
  look.SetMaterial(Material::Named("sticker"));
  // Without a name the override stays unset, and the caller can set it later through the returned
  // renderer.
  if (!sprite.empty()) look.overrides.SetNumber("_Picture", StickerNumber(sprite));
  return look;
}

void AddStickerTemplates(Templates& list) {
  list.Add("Sticker", [](GameObject& object) { AddSticker(object, ""); });
}

}  // namespace scenes
