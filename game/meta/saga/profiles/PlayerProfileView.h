#pragma once
#include <memory>
#include <string>

#include "base/Event.h"
#include "game/Game.h"

namespace engine {
class Camera;
}

namespace game {
struct PlayerProfile;

// Shows a player: his face, flag and name. What is not placed is not shown.
class PlayerProfileView : public Component {
 public:
  Ref<Picture> picture, flag;
  Ref<Label> name;

  void Show(const PlayerProfile& profile);
  // One that is too long for its area, even in the smallest letters, ends with "…".
  static void ShowName(Label& label, const std::string& name);

  // Shows it with all changes to come. One that stands in the world may face the camera, while it is active.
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
