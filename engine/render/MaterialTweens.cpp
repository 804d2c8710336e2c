#include "engine/render/Material.h"
#include "engine/tween/Motion.h"

namespace engine {

Tween Material::ColorTo(const std::string& property, base::Color color, float seconds) {
  const auto get = [property](Material& material) { return material.Color(property); };
  const auto set = [property](Material& material, base::Color now) { material.SetColor(property, now); };
  return TweenTo(*this, get, set, color, seconds);
}

Tween Material::NumberTo(const std::string& property, float number, float seconds) {
  const auto get = [property](Material& material) { return material.Number(property); };
  const auto set = [property](Material& material, float now) { material.SetNumber(property, now); };
  return TweenTo(*this, get, set, number, seconds);
}

}  // namespace engine
