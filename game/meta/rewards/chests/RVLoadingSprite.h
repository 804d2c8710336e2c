#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// On a button for a video: while none has loaded, its picture is a wheel that turns.
class RVLoadingSprite : public Component {
 public:
  // ---- placed by the author ----
  std::string loadingSprite = "glyphs/arrows-clockwise";
  Ref<Picture> defaultImage;                           // none: the first one on its object
  Ref<Button> buttonRV;                                // none: its object's
  std::string defaultSprite = "icons/clapper-board!";  // what it shows otherwise
  bool handleInteractivity = false;                    // the button also takes no taps until then

 private:
  void OnCreated() override;
  void OnEnabled() override { Wait(); }
  void OnDisabled() override;
  void Wait();
  void SetReady(bool isReady);
  Playback check_, spin_;
};

}  // namespace game
