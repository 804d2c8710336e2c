#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/View.h"

namespace game {

// A loading screen that fades in and out. Show activates its trails, Hide deactivates them.
class LoadingView : public View<LoadingView> {
 public:
  std::vector<Ref<GameObject>> m_TrailParticles;

  void Show() override;
  void Hide() override;

 private:
  void SetTrails(bool active);
};

}  // namespace game
