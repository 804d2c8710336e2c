#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// For a button that shows a video: replaces its picture by a turning wheel until a video is loaded.
class RVLoadingSprite : public Component {
 public:
  // ---- set in the scene ----
  std::string loadingSprite = "glyphs/arrows-clockwise";
  Color colorOnGrey = Color::White;  // of `loadingSprite`, while the button is disabled
  Ref<Picture> defaultImage;         // null: the first picture on or below the object
  Ref<Button> buttonRV;              // null: the button on the object
  bool handleInteractivity = false;  // true: disables the button, too

  void Wait();  // call when a video is used up

 private:
  void OnCreated() override;
  void OnEnabled() override { Wait(); }
  void OnDisabled() override;
  void SetReady(bool isReady);
  void Tint(bool isInteractable);
  Ref<Picture> wheel_;
  Playback check_, spin_;
  bool isWaiting_ = false;  // for a video to load
};

}  // namespace game
