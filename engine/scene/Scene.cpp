#include "engine/scene/Scene.h"

#include <chrono>
#include <map>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Lifecycle.h"

namespace engine {
using base::Wait;

namespace {
std::uint64_t scenesMade = 0;
}  // namespace

Scene::Scene(std::string name) : name_(std::move(name)), number_(scenesMade++) {}
Scene::~Scene() {
  for (const GameObject* object : std::vector(objects_)) delete object;
}
const std::string& Scene::Name() const { return name_; }
GameObject& Scene::AddObject(std::string name, const base::Pose& pose) {
  return *new GameObject(std::move(name), pose, *this, nullptr);
}
const std::vector<GameObject*>& Scene::TopObjects() const { return objects_; }
std::string Scene::LogName() const { return "scene " + name_; }

Scene& Scenes::Kept() {
  static Scene& kept = *new Scene("Kept");
  kept.awake_ = true;
  return kept;
}
Scene& Scenes::Prototypes() {
  static Scene& prototypes = *new Scene("Prototypes");
  return prototypes;
}
Scene& Scenes::Active() { return Kept(); }

}  // namespace engine
