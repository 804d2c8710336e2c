#include "engine/render/Shader.h"

#include <stdexcept>

namespace engine {

const std::vector<Shader>& Shader::All() {
  using enum Layer;
  static const std::vector<Property> solid = {{"_MidColor", 0, true},
                                              {"_ColorMain", 4, true},
                                              {"_SpecColor", 8, true},
                                              {"_Gloss", 12, false},
                                              // above 1: how small the highlight is; otherwise its brightness
                                              {"_Shininess", 12, false},
                                              {"_Transparency", 13, false},
                                              {"_Hollow", 14, false},
                                              {"_Flash", 15, false}};
  static const std::vector<Property> ball = {{"_MidColor", 0, true},       {"_ColorMain", 4, true},
                                             {"_SpecColor", 8, true},      {"_Skin", 12, false},
                                             {"_Transparency", 13, false}, {"_GlobalLightIntensity", 14, false},
                                             {"_Spin", 15, false}};
  static const std::vector<Property> plain = {
      {"_Color", 0, true}, {"_ColorMain", 0, true}, {"_Transparency", 13, false}};
  static const std::vector<Property> cutout = {// a frame if "_Frame" is above 0, with round corners and a background
                                               {"_Color", 0, true},
                                               {"_FrameColor", 4, true},
                                               {"_GroundColor", 8, true},
                                               {"_Frame", 12, false},
                                               {"_Transparency", 13, false}};
  static const std::vector<Property> splat = {{"_Color", 0, true},
                                              {"_Shape", 12, false},
                                              {"_Transparency", 13, false},
                                              // inner radius of the surface below; 0: a full ring
                                              {"_InnerRadius", 14, false},
                                              {"_OuterRadius", 15, false}};
  static const std::vector<Property> sticker = {{"_Color", 0, true},
                                                {"_Edge", 4, true},
                                                {"_Picture", 12, false},
                                                {"_Transparency", 13, false},
                                                {"_Blur", 14, false}};
  static const std::vector<Property> sky = {{"_TopColor", 0, true},
                                            {"_BottomColor", 4, true},
                                            {"_LevelProgress", 12, false},
                                            {"_HorizontalGradient", 15, false},
                                            {"_GradientRange", 14, false}};
  static const std::vector<Property> levelSky = {
      {"_MiddleColor", 0, true}, {"_OuterColor", 4, true}, {"_TopColor", 0, true}, {"_BottomColor", 4, true}};
  static const std::vector<Property> land = {
      {"_Grass", 0, true}, {"_Leaves", 4, true}, {"_Blossoms", 8, true}, {"_Light", 12, true}};
  static const std::vector<Property> water = {
      {"_OldColor", 0, true}, {"_NewColor", 4, true}, {"_ColorFade", 12, false}, {"_LevelNumber", 13, false}};
  static const std::vector<Property> country = {{"_FillStartPos", 0, true},
                                                {"_FillEndPos", 4, true},
                                                {"_FillAmount", 12, false},
                                                {"_BlendLerp", 15, false},
                                                {"_Lifted", 14, false}};
  static const std::vector<Shader> all = {
      {"Solid", "surface.vert", "solid.frag", Solid, solid},
      {"Solid fading", "surface.vert", "solid.frag", Fading, solid},
      {"Ring", "ring.vert", "ring.frag", Solid, solid, true},
      {"Ring fading", "ring.vert", "ring.frag", Fading, solid, true},
      {"Trunk", "surface.vert", "trunk.frag", Solid, solid},
      {"Trunk fading", "surface.vert", "trunk.frag", Fading, solid},
      {"Ball", "ball.vert", "ball.frag", Ball, ball},
      {"Plain", "surface.vert", "plain.frag", Solid, plain},
      {"Plain fading", "surface.vert", "plain.frag", Fading, plain},
      {"Shadow", "surface.vert", "plain.frag", Flat, plain},
      {"Splat", "surface.vert", "splat.frag", Flat, splat},
      {"Sticker", "surface.vert", "sticker.frag", Fading, sticker},
      {"Cutout", "surface.vert", "cutout.frag", Cutout, cutout},
      {"Flame", "flame.vert", "flame.frag", Fire, {{"_Transparency", 13, false}}},
      {"Toy", "toy.vert", "toy.frag", Solid, {{"_Foot", 0, true}, {"_Top", 4, true}}},
      {"Land", "land.vert", "land.frag", Solid, land},
      {"Water", "water.vert", "water.frag", Solid, water, false, true},  // drawn after the objects that hide it
      {"Country", "country.vert", "country.frag", Solid, country},
      {"Sea", "sea.vert", "sea.frag", Solid, {}},
      {"Cloud", "cloud.vert", "cloud.frag", Flat, {}},
      {"Ground", "ground.vert", "ground.frag", Ground, {}},
      {"Unlit/SimpleGradient", "screen.vert", "sky.frag", Sky, sky},
      {"Unlit/LevelBackgroundShader", "screen.vert", "sky.frag", Sky, levelSky},
  };
  return all;
}

const Shader& Shader::Named(const std::string& name) {
  for (const Shader& shader : All()) {
    if (shader.name == name) return shader;
  }
  throw std::logic_error("no shader named " + name);
}

const Shader::Property* Shader::Find(const std::string& property) const {
  for (const Property& known : properties) {
    if (property == known.name) return &known;
  }
  return nullptr;
}

base::Color ReadColor(const Shader::Values& values, const Shader::Property& property) {
  const float* const from = &values[static_cast<std::size_t>(property.place)];
  return property.isColor ? base::Color{from[0], from[1], from[2], from[3]} : base::Color{*from, *from, *from, *from};
}

void Write(Shader::Values& values, const Shader::Property& property, base::Color color) {
  float* const to = &values[static_cast<std::size_t>(property.place)];
  to[0] = color.r;
  if (!property.isColor) return;
  to[1] = color.g;
  to[2] = color.b;
  to[3] = color.a;
}

}  // namespace engine
