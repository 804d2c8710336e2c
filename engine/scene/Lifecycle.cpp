#include "engine/scene/Lifecycle.h"

#include <algorithm>
#include <memory>

#include "engine/platform/Clock.h"
#include "engine/scene/Components.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {
struct Later {
  base::Ref<Destroyable> object;
  double gameTime;
};
struct State {
  std::vector<Component*> turns;        // the components of all running walks, those of the innermost walk last
  std::vector<Destroyable*> destroyed;  // not yet freed
  std::vector<Destroyable*> freeing;
  std::vector<Later> later;
};
State& Now() {
  static State& state = *new State;  // outlives static objects
  return state;
}
bool IsThere(Destroyable& object) { return static_cast<bool>(base::Ref<Destroyable>(object)); }
}  // namespace

// A walk over components that wait for callbacks, parents first.
class Turns {
 public:
  Turns() : begin_(Now().turns.size()) {}
  ~Turns() { Now().turns.resize(begin_); }
  Turns(const Turns&) = delete;
  Turns& operator=(const Turns&) = delete;

  void Add(Component& component) {
    Now().turns.push_back(&component);
    ++count_;
  }
  bool IsEmpty() const { return count_ == 0; }
  template <class Call>
  void Each(Call call) const {
    for (std::size_t i = 0; i < count_; ++i) call(*Now().turns[begin_ + i]);
  }
  template <class Call>
  void EachBackwards(Call call) const {
    for (std::size_t i = count_; i-- > 0;) call(*Now().turns[begin_ + i]);
  }

 private:
  std::size_t begin_;
  std::size_t count_ = 0;
};

void Lifecycle::SetAwake(Component& component, bool awake) {
  if (component.awake_ == awake) return;
  component.awake_ = awake;
  if (awake) {
    Components::Add(component);
    Guard(component, [&] { component.WokeUp(); });
  } else {
    Components::Remove(component);
    Guard(component, [&] { component.FellAsleep(); });
  }
}

void Lifecycle::TellCreated(Component& component) {
  if (component.created_ || component.destroyed_ || !component.object_->activeInScene_) return;
  component.created_ = true;
  Guard(component, [&] { component.OnCreated(); });
}

void Lifecycle::TellEnabled(Component& component) {
  component.waking_ = false;
  if (component.toldEnabled_ || !component.awake_ || !component.created_) return;
  component.toldEnabled_ = true;
  Guard(component, [&] { component.OnEnabled(); });
}

void Lifecycle::TellDisabled(Component& component) {
  if (!component.toldEnabled_ || component.awake_) return;
  component.toldEnabled_ = false;
  Guard(component, [&] { component.OnDisabled(); });
}

void Lifecycle::TellDestroyed(Component& component) {
  TellDisabled(component);  // in case a callback destroys a component that is falling asleep
  if (component.created_) {
    component.created_ = false;
    Guard(component, [&] { component.OnDestroyed(); });
  }
  component.StopRoutines();
}

void Lifecycle::Added(Component& component) {
  if (!component.object_->activeInScene_) return;
  SetAwake(component, component.enabled_);
  TellCreated(component);
  TellEnabled(component);
}

void Lifecycle::Switched(Component& component) {
  if (!component.object_ || !component.object_->activeInScene_ || component.destroyed_) return;
  SetAwake(component, component.enabled_);
  if (!component.waking_) TellEnabled(component);
  TellDisabled(component);
}

void Lifecycle::Update(GameObject& object) {
  const Transform* parent = object.place_->parent_;
  const bool around = parent ? parent->Object().activeInScene_ : object.home_->awake_;
  const bool active = around && object.active_ && !object.building_ && !object.destroyed_;
  if (active == object.activeInScene_) return;
  GameObject* const one = &object;
  if (active) {
    Wake({&one, 1});
  } else {
    Sleep({&one, 1});
  }
}

void Lifecycle::Activate(GameObject& object, Turns& turns) {
  if (!object.active_ || object.building_ || object.destroyed_ || object.activeInScene_) return;
  object.activeInScene_ = true;
  for (const auto& component : object.components_) {
    component->waking_ = true;
    turns.Add(*component);
    SetAwake(*component, component->enabled_ && !component->destroyed_);
  }
  for (Transform* child : object.place_->children_) Activate(child->Object(), turns);
}

void Lifecycle::Wake(Objects objects) {
  Turns turns;
  for (GameObject* object : objects) Activate(*object, turns);
  turns.Each(TellCreated);
  turns.Each(TellEnabled);
}

void Lifecycle::Deactivate(GameObject& object, Turns& turns) {
  if (!object.activeInScene_) return;
  object.activeInScene_ = false;
  for (const auto& component : object.components_) {
    turns.Add(*component);
    SetAwake(*component, false);
  }
  for (Transform* child : object.place_->children_) Deactivate(child->Object(), turns);
}

void Lifecycle::Sleep(Objects objects) {
  Turns turns;
  for (GameObject* object : objects) Deactivate(*object, turns);
  turns.EachBackwards([](Component& component) {
    TellDisabled(component);
    if (!component.object_->activeInScene_) component.StopRoutines();
  });
}

void Lifecycle::Collect(GameObject& object, Turns& turns) {
  object.destroyed_ = true;
  for (const auto& component : object.components_) {
    component->destroyed_ = true;
    if (component->created_) turns.Add(*component);
  }
  for (Transform* child : object.place_->children_) Collect(child->Object(), turns);
}

void Lifecycle::ExpireParts(GameObject& object) {
  for (Transform* child : object.place_->children_) {
    ExpireParts(child->Object());
    child->Object().Expire();
  }
  for (const auto& component : object.components_) component->Expire();
}

bool Lifecycle::TellDestroyed(Objects objects) {
  Turns turns;
  for (GameObject* object : objects) Collect(*object, turns);
  turns.EachBackwards([](Component& component) { TellDestroyed(component); });
  return !turns.IsEmpty();
}

void Lifecycle::Destroyed(GameObject& object) {
  GameObject* const one = &object;
  Sleep({&one, 1});
  while (TellDestroyed({&one, 1})) {  // repeats for objects that a callback has moved below it
  }
  if (!IsThere(object)) return;  // a callback has destroyed the parent, and this object with it
  ExpireParts(object);
  object.place_->Leave();
}

void Lifecycle::Destroyed(Component& component) {
  SetAwake(component, false);
  TellDestroyed(component);
  if (!IsThere(component)) return;  // a callback has destroyed the object, and this component with it
  auto& all = component.object_->components_;
  const auto place = std::find_if(all.begin(), all.end(), [&](const auto& c) { return c.get() == &component; });
  place->release();  // FreeDestroyed deletes it
  all.erase(place);
}

void Lifecycle::SetHome(GameObject& object, Scene& scene) {
  if (object.home_ == &scene) return;
  for (const auto& component : object.components_) {
    if (component->awake_) Components::Remove(*component);
  }
  object.home_ = &scene;
  for (const auto& component : object.components_) {
    if (component->awake_) Components::Add(*component);
  }
  for (Transform* child : object.place_->children_) SetHome(child->Object(), scene);
}

void Lifecycle::Wake(Scene& scene, Scene& kept) {
  scene.awake_ = true;
  const std::vector<GameObject*> objects = scene.objects_;
  for (GameObject* object : objects) {
    if (!std::exchange(object->keep_, false)) continue;
    object->place_->Leave();
    object->place_->Enter(nullptr, kept);
  }
  Wake(objects);
}

void Lifecycle::Close(Scene& scene) {
  scene.awake_ = false;
  const std::vector<GameObject*> objects = scene.objects_;
  Sleep(objects);
  while (TellDestroyed(std::vector(scene.objects_))) {  // repeats for objects that a callback has moved into the scene
  }
  while (!scene.objects_.empty()) {
    GameObject& object = *scene.objects_.back();
    ExpireParts(object);
    object.place_->Leave();
    Free(object);
  }
}

void Lifecycle::Free(Destroyable& object) {
  if (!IsThere(object)) return;
  object.Expire();
  Now().destroyed.push_back(&object);
}

void Lifecycle::DestroyLater(Destroyable& object, float seconds) {
  Now().later.push_back({object, Clock::GameTime() + seconds});
}

void Lifecycle::DestroyDue() {
  std::vector<Later>& later = Now().later;
  for (std::size_t i = 0; i < later.size(); ++i) {
    if (later[i].object && later[i].gameTime <= Clock::GameTime()) later[i].object->Destroy();
  }
  std::erase_if(later, [](const Later& one) { return !one.object; });
}

void Lifecycle::FreeDestroyed() {
  std::vector<Destroyable*>&destroyed = Now().destroyed, &freeing = Now().freeing;
  do {
    Components::ForgetSleepers();
    std::swap(destroyed, freeing);
    for (const Destroyable* object : freeing) delete object;
    freeing.clear();
  } while (!destroyed.empty());  // destructors may destroy more objects
}

template <class Call>
static void TellAll(Call call) {
  for (Component* component : Components::Awake()) {
    if (component->IsAwake()) Lifecycle::Guard(*component, [&] { call(*component); });
  }
}
void Lifecycle::TellPause(bool paused) {
  TellAll([&](Component& component) { component.OnPause(paused); });
}
void Lifecycle::TellFocus(bool focused) {
  TellAll([&](Component& component) { component.OnFocus(focused); });
}
void Lifecycle::TellQuit() {
  TellAll([](Component& component) { component.OnQuit(); });
}

template <class Call>
void Lifecycle::TellAwake(const GameObject& object, Call call) {
  Turns turns;
  for (const auto& component : object.components_) turns.Add(*component);
  turns.Each([&](Component& component) {
    if (component.awake_) Guard(component, [&] { call(component); });
  });
}
void Lifecycle::TellContactBegin(GameObject& object, const Contact& contact) {
  TellAwake(object, [&](Component& component) { component.OnContactBegin(contact); });
}
void Lifecycle::TellContactEnd(GameObject& object, const Contact& contact) {
  TellAwake(object, [&](Component& component) { component.OnContactEnd(contact); });
}
void Lifecycle::TellTriggerEnter(GameObject& object, Collider& entered) {
  TellAwake(object, [&](Component& component) { component.OnTriggerEnter(entered); });
}

}  // namespace engine
