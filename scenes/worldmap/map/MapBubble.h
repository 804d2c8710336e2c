#pragma once
#include <functional>
#include <optional>

#include "game/Game.h"

namespace scenes {

// A round button at the edge of the screen that points to a place of the map which is not seen.
class MapBubble : public engine::Component {
 public:
  // ---- placed by the author ----
  base::Ref<engine::GameObject> bubble;
  base::Ref<engine::Transform> arrow;
  std::function<std::optional<base::Vec2>()> target;  // none: it is not shown
  base::Ref<MapBubble> other;                         // this one makes room for it

 private:
  int LateOrder() const override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void Show(bool isShown);

  bool isVisible_ = false;
};

// Has room for a picture in its middle, `face`.
struct MapBubbleParts {
  MapBubble& bubble;
  engine::Button& button;
  engine::Rect& face;
};
MapBubbleParts AddMapBubble(engine::Rect& screen, const std::string& name);

}  // namespace scenes
