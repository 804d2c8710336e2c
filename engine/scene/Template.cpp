#include "engine/scene/Template.h"

#include <map>
#include <memory>

#include "base/Log.h"
#include "base/detail/RecordTypes.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace engine {

struct TemplateEntry {
  std::string name;
  std::function<void(GameObject& object)> build;
  mutable base::Ref<GameObject> prototype = nullptr;
};

static std::map<std::string, TemplateEntry>& All() {
  static auto& all = *new std::map<std::string, TemplateEntry>;
  return all;
}

void Templates::Add(std::string name, std::function<void(GameObject& object)> build) {
  TemplateEntry& entry = All()[name];
  if (entry.build) base::LogWarning("there are two templates '{}': the later one is used", name);
  if (entry.prototype) entry.prototype->Destroy();
  entry.name = std::move(name);
  entry.build = std::move(build);
}

Template Template::Named(const std::string& name) {
  const auto found = All().find(name);
  if (found != All().end()) return Template(&found->second);
  base::LogError("there is no template '{}'", name);
  return {};
}

const std::string& Template::Name() const {
  static const std::string none;
  return entry_ ? entry_->name : none;
}

GameObject& Template::Build(Scene& scene, Transform* parent, const base::Pose& localPose) const {
  if (!entry_) throw std::logic_error("cannot copy an empty template");
  auto& object = *new GameObject(entry_->name, localPose, scene, parent, entry_);
  try {
    entry_->build(object);
  } catch (...) {
    base::LogException("template " + entry_->name);
  }
  return object;
}

GameObject& Template::Copy(base::Ref<Transform> parent, const base::Pose& localPose) const {
  return CopyInto(parent ? parent->Object().HomeScene() : Scenes::Active(), parent.Get(), localPose);
}

GameObject& Template::CopyInto(Scene& scene, Transform* parent, const base::Pose& localPose) const {
  GameObject& copy = Build(scene, parent, localPose);
  copy.building_ = false;
  Lifecycle::Update(copy);
  return copy;
}

const GameObject& Template::Prototype() const {
  if (!entry_) throw std::logic_error("an empty template has no prototype");
  if (!entry_->prototype) entry_->prototype = Build(Scenes::Prototypes(), nullptr, {});
  return *entry_->prototype;
}

Template GameObject::MadeFrom() const { return Template(madeFrom_); }

const base::FieldType& FieldTypeOf(const Template*) {
  using base::FieldType;
  static const FieldType& text = base::FieldTypeOf(static_cast<const std::string*>(nullptr));
  static const FieldType type{
      .read =
          [](const FieldType&, void* field, base::detail::JsonReader& json) {
            std::string name;
            if (!text.read(text, &name, json)) return false;
            *static_cast<Template*>(field) = name.empty() ? Template() : Template::Named(name);
            return true;
          },
      .write =
          [](const FieldType&, const void* field, base::detail::JsonWriter& json) {
            text.write(text, &static_cast<const Template*>(field)->Name(), json);
          },
  };
  return type;
}

}  // namespace engine
