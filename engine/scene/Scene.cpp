#include "engine/scene/Scene.h"

#include <algorithm>
#include <chrono>
#include <map>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Template.h"

namespace engine {
using base::Wait;
using SteadyClock = std::chrono::steady_clock;

struct Loading {
  Scene* scene = nullptr;
  base::Ref<Scene> result = nullptr;
  base::RoutineHandle building = {};
  bool inPlaceOfOthers = false;
  bool held = false;
  bool begun = false;
  bool built = false;
  bool ended = false;
};

namespace {
constexpr auto timeInFrame = std::chrono::milliseconds(6);  // time per frame for building scenes
constexpr int callsInFrame = 20;

using BuildScene = std::function<base::Routine(Scene& scene)>;

struct State {
  std::map<std::string, BuildScene> known;
  std::vector<std::shared_ptr<Loading>> loading;  // in the order of the requests
  std::vector<Scene*> loaded;
  std::vector<Scene*> unloading;
  std::vector<Scene*> closed;  // to be freed
  Scene* active = nullptr;
  std::uint64_t scenes = 0;

  int breaths = 0;  // calls of Breathe since BeginBuilding
  SteadyClock::time_point firstBreath;
  bool countWork = false;
};
State& Now() {
  static State& state = *new State;  // outlives static objects
  return state;
}

base::Routine Run(std::shared_ptr<Loading> load, BuildScene build) {
  co_await build(*load->scene);
  load->built = true;
}
}  // namespace

Scene::Scene(std::string name, std::uint64_t number) : name_(std::move(name)), number_(number) {}
Scene::~Scene() {
  for (const GameObject* object : objects_) delete object;
}
const std::string& Scene::Name() const { return name_; }
GameObject& Scene::AddObject(std::string name, const base::Pose& pose) {
  return *new GameObject(std::move(name), pose, *this, nullptr);
}
GameObject& Scene::AddCopy(const Template& made, const base::Pose& pose) { return made.CopyInto(*this, nullptr, pose); }
const std::vector<GameObject*>& Scene::TopObjects() const { return objects_; }
std::string Scene::LogName() const { return "scene " + name_; }

Wait Breathe() {
  State& now = Now();
  if (now.countWork) return {.over = ++now.breaths < callsInFrame};
  const SteadyClock::time_point time = SteadyClock::now();
  if (++now.breaths == 1) now.firstBreath = time;
  return {.over = time - now.firstBreath < timeInFrame};
}

float SceneLoad::Progress() const {
  if (!loading_ || loading_->ended) return 1;
  if (loading_->built) return 0.9f;
  const auto objects = static_cast<float>(loading_->scene->objectsMade_);
  return 0.9f * objects / (objects + 100);  // an estimate: the number of objects is not known
}
void SceneLoad::Hold() {
  if (loading_) loading_->held = true;
}
void SceneLoad::Release() {
  if (loading_) loading_->held = false;
}
void SceneLoad::Cancel() {
  if (!loading_ || loading_->ended) return;
  loading_->building.Stop();
  loading_->begun = true;
  loading_->built = false;  // EndFrame removes a scene that is neither built nor being built
}
Wait SceneLoad::Ended() const {
  return base::Until([load = loading_] { return !load || load->ended; });
}
bool SceneLoad::HasFailed() const { return !loading_ || (loading_->ended && !loading_->result); }
base::Ref<Scene> SceneLoad::Result() const { return loading_ ? loading_->result : nullptr; }

void Scenes::Add(std::string name, BuildScene build) {
  if (Now().known.contains(name)) base::LogWarning("there are two scenes '{}': the later one is used", name);
  Now().known[std::move(name)] = std::move(build);
}

SceneLoad Scenes::Load(const std::string& name) { return Begin(name, true); }
SceneLoad Scenes::LoadBeside(const std::string& name) { return Begin(name, false); }

SceneLoad Scenes::Begin(const std::string& name, bool inPlaceOfOthers) {
  SceneLoad load;
  if (!Now().known.contains(name)) {
    base::LogError("there is no scene '{}'", name);
    return load;
  }
  load.loading_ = std::make_shared<Loading>();
  load.loading_->scene = new Scene(name, ++Now().scenes);
  load.loading_->inPlaceOfOthers = inPlaceOfOthers;
  Now().loading.push_back(load.loading_);
  return load;
}

Wait Scenes::Unload(Scene& scene) {
  if (!std::ranges::count(Now().loaded, &scene)) return {.over = true};
  Now().unloading.push_back(&scene);
  return base::Until([scene = base::Ref<Scene>(scene)] { return !scene; });
}

const std::vector<Scene*>& Scenes::Loaded() { return Now().loaded; }
Scene& Scenes::Active() { return Now().active ? *Now().active : Kept(); }
void Scenes::SetActive(Scene& scene) {
  Scene& old = Active();
  if (&old == &scene) return;
  Now().active = &scene;
  ActiveChanged.Raise(old, scene);
}
void Scenes::CountWork(bool count) { Now().countWork = count; }

Scene& Scenes::Kept() {
  static Scene* const kept = [] {
    auto* scene = new Scene("Kept", 0);
    scene->awake_ = true;
    return scene;
  }();
  return *kept;
}
Scene& Scenes::Prototypes() {
  static Scene& prototypes = *new Scene("Prototypes", 0);
  return prototypes;
}

void Scenes::BeginBuilding() { Now().breaths = 0; }

void Scenes::EndFrame() {
  State& now = Now();
  while (!now.unloading.empty()) {
    Scene& scene = *now.unloading.back();
    Lifecycle::Close(scene);
    Forget(scene);
  }

  BeginBuilding();
  for (std::size_t i = 0; i < now.loading.size(); ++i) Build(std::shared_ptr(now.loading[i]));
  std::erase_if(now.loading, [](const auto& load) { return load->ended; });

  const auto next = std::ranges::find_if(now.loading, [](const auto& load) { return !load->held; });
  if (next == now.loading.end() || !(*next)->built) return;
  const std::shared_ptr<Loading> load = *next;
  now.loading.erase(next);
  Activate(*load);
}

void Scenes::Build(const std::shared_ptr<Loading>& load) {
  if (!load->begun) {
    load->begun = true;
    load->building = base::Routines::Start(Run(load, Now().known[load->scene->Name()]), load->scene);
  }
  if (load->built || load->building.IsRunning()) return;
  load->ended = true;  // building has failed, or was cancelled
  Lifecycle::Close(*load->scene);
  Forget(*load->scene);
}

void Scenes::Activate(Loading& load) {
  State& now = Now();
  const std::vector<Scene*> others = load.inPlaceOfOthers ? now.loaded : std::vector<Scene*>();
  for (Scene* other : others) Lifecycle::Close(*other);
  now.loaded.push_back(load.scene);
  if (&Active() == &Kept() || load.inPlaceOfOthers) SetActive(*load.scene);
  for (Scene* other : others) Forget(*other);

  Lifecycle::Wake(*load.scene, Kept());
  load.result = load.scene;
  load.ended = true;
  SceneLoaded.Raise(*load.scene);
}

void Scenes::Forget(Scene& scene) {
  State& now = Now();
  std::erase(now.loaded, &scene);
  std::erase(now.unloading, &scene);
  if (now.active == &scene) SetActive(now.loaded.empty() ? Kept() : *now.loaded.back());
  Lifecycle::Close(scene);  // a second time, for objects added by the last callbacks
  scene.Expire();
  now.closed.push_back(&scene);
}

void Scenes::CloseAll() {
  State& now = Now();
  while (!now.loaded.empty()) {
    Scene& scene = *now.loaded.back();
    Lifecycle::Close(scene);
    Forget(scene);
  }
  Lifecycle::Close(Kept());
  Lifecycle::Close(Prototypes());
  Kept().awake_ = true;
  for (const auto& load : std::exchange(now.loading, {})) {
    load->ended = true;
    load->building.Stop();
    Lifecycle::Close(*load->scene);
    Forget(*load->scene);
  }
  now.active = nullptr;
}

void Scenes::FreeClosed() {
  for (const Scene* scene : std::exchange(Now().closed, {})) delete scene;
}

}  // namespace engine
