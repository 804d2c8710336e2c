/*
 * Finds templates by name while Load runs, so the operation it returns is already done.
 */
#include "game/ui/popups/PopupPrefabLoader.h"

namespace game {

namespace {
class LoadOperation : public IPopupPrefabLoad {
 public:
  explicit LoadOperation(const std::string& path) : prefab(engine::Template::Named(path)) {}
  // PopupInstances::Acquire therefore gets its template in the same call and never has to wait.
  bool IsDone() const override { return true; }
  engine::Template Prefab() const override { return prefab; }

 private:
  engine::Template prefab;
};
}  // namespace

std::unique_ptr<IPopupPrefabLoad> ResourcesPopupPrefabLoader::Load(const std::string& resourcesPath) {
  return std::make_unique<LoadOperation>(resourcesPath);
}

}  // namespace game
