#include "engine/render/Light.h"

#include <vector>

namespace engine {

static std::vector<Light*>& Awake() {
  static std::vector<Light*>& all = *new std::vector<Light*>;  // outlives static objects
  return all;
}

base::Ref<Light> Light::Sun() { return Awake().empty() ? nullptr : Awake().back(); }
void Light::WokeUp() { Awake().push_back(this); }
void Light::FellAsleep() { std::erase(Awake(), this); }

base::Color Light::Color() const { return color_; }
void Light::SetColor(base::Color color) { color_ = color; }
float Light::Intensity() const { return intensity_; }
void Light::SetIntensity(float intensity) { intensity_ = intensity; }

}  // namespace engine
