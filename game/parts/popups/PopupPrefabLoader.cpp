/*
 * Looks a template up by name at once and wraps it in a load that is done from the start, so code
 * that polls IsDone goes on without waiting.
 */
#include "game/parts/popups/PopupPrefabLoader.h"

namespace game {

namespace {
class LoadOperation : public IPopupPrefabLoad {
 public:
  explicit LoadOperation(const std::string& path) : prefab_(engine::Template::Named(path)) {}
  bool IsDone() const override { return true; }
  engine::Template Prefab() const override { return prefab_; }

 private:
  engine::Template prefab_;
};
}  // namespace

std::unique_ptr<IPopupPrefabLoad> ResourcesPopupPrefabLoader::Load(const std::string& resourcesPath) {
  return LoadImmediate(resourcesPath);
}
std::unique_ptr<IPopupPrefabLoad> ResourcesPopupPrefabLoader::LoadImmediate(const std::string& resourcesPath) {
  return std::make_unique<LoadOperation>(resourcesPath);
}

}  // namespace game
