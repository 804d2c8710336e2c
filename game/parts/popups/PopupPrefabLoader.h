#pragma once
#include <memory>
#include <string>

#include "engine/scene/Template.h"

namespace game {

// A popup's template that is being loaded.
class IPopupPrefabLoad {
 public:
  virtual ~IPopupPrefabLoad() = default;
  virtual bool IsDone() const = 0;
  virtual engine::Template Prefab() const = 0;  // call once IsDone is true; null if the template does not exist
};

class IPopupPrefabLoader {
 public:
  virtual ~IPopupPrefabLoader() = default;
  virtual std::unique_ptr<IPopupPrefabLoad> Load(const std::string& resourcesPath) = 0;
};

// Finds templates by name, without waiting.
class ResourcesPopupPrefabLoader : public IPopupPrefabLoader {
 public:
  std::unique_ptr<IPopupPrefabLoad> Load(const std::string& resourcesPath) override;
  static std::unique_ptr<IPopupPrefabLoad> LoadImmediate(const std::string& resourcesPath);
};

}  // namespace game
