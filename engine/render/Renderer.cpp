#include "engine/render/Renderer.h"

#include <algorithm>

#include "engine/render/DrawList.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

const Overrides::Override* Overrides::Find(const std::string& property) const {
  for (const Override& one : all_) {
    if (one.property == property) return &one;
  }
  return nullptr;
}
bool Overrides::Has(const std::string& property) const { return Find(property) != nullptr; }
base::Color Overrides::Color(const std::string& property) const {
  const Override* const found = Find(property);
  return found ? found->color : base::Color::White;
}
float Overrides::Number(const std::string& property) const {
  const Override* const found = Find(property);
  return found ? found->color.r : 0;
}
void Overrides::SetColor(const std::string& property, base::Color color) {
  const auto known = std::ranges::find(all_, property, &Override::property);
  if (known != all_.end()) {
    known->color = color;
  } else {
    all_.push_back({property, color});
  }
}
void Overrides::Remove(const std::string& property) {
  std::erase_if(all_, [&](const Override& one) { return one.property == property; });
}

Renderer::~Renderer() {
  for (const Slot& slot : slots_) {
    if (slot.isOwn && slot.material) slot.material->Destroy();
  }
}

base::Ref<Mesh> Renderer::ShownMesh() const { return mesh_; }
void Renderer::SetMesh(base::Ref<Mesh> mesh) { mesh_ = mesh; }

Renderer::Slot& Renderer::At(int part) {
  const auto index = static_cast<std::size_t>(part);
  if (index >= slots_.size()) slots_.resize(index + 1);
  return slots_[index];
}

base::Ref<Material> Renderer::SharedMaterial(int part) const {
  const auto index = static_cast<std::size_t>(part);
  return index < slots_.size() ? slots_[index].material : nullptr;
}

void Renderer::SetMaterial(base::Ref<Material> material, int part) {
  Slot& slot = At(part);
  if (slot.material == material) return;
  if (slot.isOwn && slot.material) slot.material->Destroy();
  slot = {material, false};
}

Material& Renderer::OwnMaterial(int part) {
  Slot& slot = At(part);
  if (!slot.isOwn || !slot.material) {
    const Material& source = slot.material ? *slot.material : Material::Named("solid");
    slot = {source.Copy(source.LogName() + " of " + LogName()), true};
  }
  return *slot.material;
}

void Renderer::WokeUp() { DrawList::Join(*this); }
void Renderer::FellAsleep() { DrawList::Leave(*this); }

}  // namespace engine
