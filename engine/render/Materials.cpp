// The named materials, with the colours of the first theme.
#include "base/Log.h"
#include "engine/render/Material.h"

namespace engine {
using base::Color;

class Materials {
 public:
  static Material& Make(const std::string& name, const char* shader) {
    Shader::Values values{};
    values[13] = 1;  // opaque
    return *new Material(name, Shader::Named(shader), values);
  }
};

namespace {
const Color shade = Color::Hex("7466D6");

struct Named {
  const char* name;
  const char* shader;
  const char* color;  // in the light
  float gloss = 0.5f;
  const char* highlight = nullptr;  // null: 20 % lighter than `color`
  float hollow = 0;                 // only for ring pieces: makes the inlay darker instead of lighter
};
constexpr Named solids[] = {
    {"ring", "Ring", "2FD6C3"},
    {"ring fading", "Ring fading", "2FD6C3"},
    {"danger", "Ring", "A80F48", 0.6f, nullptr, 1},
    {"danger fading", "Ring fading", "A80F48", 0.6f, nullptr, 1},
    {"finish", "Ring", "FFC22E", 0.8f},
    {"unbreakable", "Ring", "B9B2EC"},
    {"glass", "Ring fading", "C9F4FF", 0.95f},
    {"gold", "Solid", "FFC62E", 0.9f},
    {"coin", "Solid", "FFE766", 0.9f},
    {"trunk", "Trunk", "FFF6E6", 0.25f},
    {"trunk fading", "Trunk fading", "FFF6E6", 0.25f},
    {"ball", "Ball", "FFB21E", 0.5f, "FFF3D6"},
    {"solid", "Solid", "B9B2EC"},
    {"solid fading", "Solid fading", "B9B2EC"},
};
constexpr Named flats[] = {
    {"plain", "Plain", "FFFFFF"},     {"plain fading", "Plain fading", "FFFFFF"},
    {"splat", "Splat", "FFB21E"},     {"flame", "Flame", "FFFFFF"},
    {"sticker", "Sticker", "FFFFFF"}, {"shadow", "Shadow", "1A4A7261"},  // on the ground
    {"cutout", "Cutout", "FFFFFF"},
};

std::vector<Material*> MakeAll() {
  std::vector<Material*> all;
  for (const Named& row : solids) {
    Material& material = *all.emplace_back(&Materials::Make(row.name, row.shader));
    const Color lit = Color::Hex(row.color);
    material.SetColor("_MidColor", lit);
    material.SetColor("_ColorMain", InShade(lit, shade));
    material.SetColor("_SpecColor", row.highlight ? Color::Hex(row.highlight) : Mix(lit, Color::White, 0.2f));
    material.SetNumber("_Gloss", row.gloss);
    material.SetNumber("_Hollow", row.hollow);
    if (std::string_view(row.name) == "glass") material.SetNumber("_Transparency", 0.6f);
    material.SetNumber("_GlobalLightIntensity", 1);
  }
  for (const Named& row : flats) {
    Material& material = *all.emplace_back(&Materials::Make(row.name, row.shader));
    material.SetColor("_Color", Color::Hex(row.color));
    material.SetColor("_Edge", Color::Hex("BDB2E8"));  // the side of paper
  }
  Material& land = *all.emplace_back(&Materials::Make("land", "Land"));
  land.SetColor("_Grass", Color::Hex("7FDB6A"));
  land.SetColor("_Leaves", Color::Hex("35B779"));
  land.SetColor("_Blossoms", Color::Hex("FF8FB4"));
  land.SetColor("_Light", Color::Hex("FFFF8C"));  // colour of the inlays of the grass
  all.emplace_back(&Materials::Make("toy", "Toy"));
  Material& water = *all.emplace_back(&Materials::Make("water", "Water"));
  water.SetColor("_OldColor", Color::Hex("19B3E6"));
  water.SetColor("_NewColor", Color::Hex("19B3E6"));
  all.emplace_back(&Materials::Make("ground", "Ground"));
  all.emplace_back(&Materials::Make("cloud", "Cloud"));
  all.emplace_back(&Materials::Make("country", "Country"));
  all.emplace_back(&Materials::Make("chosen country", "Country"))->SetNumber("_Lifted", 1);
  all.emplace_back(&Materials::Make("sea", "Sea"));
  Material& sky = *all.emplace_back(&Materials::Make("sky", "Unlit/SimpleGradient"));
  sky.SetColor("_TopColor", Color::Hex("4A6BFF"));
  sky.SetColor("_BottomColor", Color::Hex("BFF1FF"));
  sky.SetNumber("_GradientRange", 1);
  return all;
}
}  // namespace

Material& Material::Named(const std::string& name) {
  static const std::vector<Material*>& all = *new std::vector<Material*>(MakeAll());  // never freed
  for (Material* material : all) {
    if (material->name_ == name) return *material;
  }
  base::LogError("no material named '{}'", name);
  static Material& grey = Materials::Make("grey", "Plain");
  grey.SetColor("_Color", {0.5f, 0.5f, 0.5f, 1});
  return grey;
}

}  // namespace engine
