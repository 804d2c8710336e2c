#pragma once
#include <memory>
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"

namespace engine {
class Camera;
}

namespace game {
struct PlayerProfile;

// Shows a player's picture, flag and name. Each reference may be null.
class PlayerProfileView : public Component {
 public:
  Ref<Picture> picture, flag;
  Ref<Label> name;

  void Show(const PlayerProfile& profile);
  // Shrinks a long name. If it still does not fit, it ends with "…".
  static void ShowName(Label& label, const std::string& name);

  // Shows the profile, and its later changes. After Activate(true), the view faces `camera`, unless `camera` is null.
  void Initialize(std::shared_ptr<PlayerProfile> profile, Ref<engine::Camera> camera);
  void Activate(bool active) { isActive_ = active; }

 private:
  void OnLateFrame() override;
  void OnDestroyed() override { Leave(); }
  void Leave();

  std::shared_ptr<PlayerProfile> profile_;
  base::Subscription updates_;
  Ref<engine::Camera> camera_;
  bool isActive_ = false;
};

}  // namespace game
