#include "engine/scene/GameObject.h"

#include "engine/scene/Components.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"

namespace engine {
using detail::Found;
using detail::Where;

GameObject::GameObject(std::string name, const base::Pose& localPose, Scene& home, Transform* parent,
                       const TemplateEntry* madeFrom)
    : name_(std::move(name)), home_(&home), place_(new Transform), madeFrom_(madeFrom), building_(madeFrom) {
  place_->local_ = localPose;
  place_->object_ = this;
  ++home.objectsMade_;
  Attach(std::unique_ptr<Component>(place_));
  place_->Enter(parent, home);
  Lifecycle::Update(*this);
}

GameObject::~GameObject() {
  for (const Transform* child : place_->children_) delete &child->Object();
}

const std::string& GameObject::Name() const { return name_; }
void GameObject::SetName(std::string name) { name_ = std::move(name); }
const std::string& GameObject::Tag() const { return tag_; }
void GameObject::SetTag(std::string tag) { tag_ = std::move(tag); }
engine::Layer GameObject::Layer() const { return layer_; }
void GameObject::SetLayer(engine::Layer layer) { layer_ = layer; }

Transform& GameObject::Place() const { return *place_; }
Scene& GameObject::HomeScene() const { return *home_; }

void GameObject::KeepBetweenScenes() {
  keep_ = !home_->awake_;  // a scene wakes up as a whole
  place_->Move(nullptr, keep_ ? *home_ : Scenes::Kept(), Transform::Keep::World);
}

bool GameObject::IsActive() const { return active_; }
bool GameObject::IsActiveInScene() const { return activeInScene_; }
void GameObject::SetActive(bool active) {
  active_ = active;
  Lifecycle::Update(*this);
}

GameObject& GameObject::AddChild(std::string name, const base::Pose& localPose) {
  return *new GameObject(std::move(name), localPose, *home_, place_);
}

void GameObject::Attach(std::unique_ptr<Component> component) {
  Component& added = *component;
  added.object_ = this;
  Components::Register(added);
  components_.push_back(std::move(component));
  Lifecycle::Added(added);
}

Found GameObject::Find(detail::Cast cast, Where where) const {
  const Found own = Components::FirstOf(components_, cast);
  if (own.component || where != Where::Below) return own;
  for (const Transform* child : place_->Children()) {
    if (const Found found = child->Object().Find(cast, where); found.component) return found;
  }
  return {};
}

void GameObject::FindAll(detail::Cast cast, std::vector<Found>& all) const {
  Components::AddAllOf(components_, cast, all);
  for (const Transform* child : place_->Children()) child->Object().FindAll(cast, all);
}

std::vector<Found> GameObject::FindAll(detail::Cast cast) const {
  std::vector<Found> all;
  FindAll(cast, all);
  return all;
}

std::string GameObject::LogName() const {
  const Transform* parent = place_->parent_;
  return parent ? parent->Object().LogName() + "/" + name_ : name_;
}

void GameObject::PrepareDestroy() { Lifecycle::Destroyed(*this); }

}  // namespace engine
