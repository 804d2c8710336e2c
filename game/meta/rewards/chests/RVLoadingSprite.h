#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// On a button for a video: while none has loaded, a wheel turns where its picture was.
class RVLoadingSprite : public Component {
 public:
  // ---- placed by the author ----
  std::string loadingSprite = "glyphs/arrows-clockwise";
  Color colorOnGrey = Color::White;  // of that sprite, while the button takes no taps
  Ref<Picture> defaultImage;         // none: the first one on its object
  Ref<Button> buttonRV;              // none: its object's
  bool handleInteractivity = false;  // the button also takes no taps until then

  void Wait();  // the last one has been used up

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
