#pragma once
#include <functional>

#include "game/common/Game.h"

namespace game {

// Flashes its picture. Also while the game is paused.
class TuftFlash : public Component {
 public:
  float flashUp = 0.2f, flashDown = 0.7f, maxAlpha = 0.4f;

  void Highlight(std::function<void()> onFlashInComplete = {});  // calls back at the brightest moment

  // Adds a copy on top of the picture, which brightens it. The alpha of the returned group is the strength, and 0 at
  // first.
  static Group& AddHighlight(Picture& templateImage);

  // ---- for callers outside this game ----
  void ChangeImageColor(Color color);  // does not change the colour of the flash

 private:
  void OnCreated() override;
  void OnDestroyed() override;
  Ref<Picture> templateImage_;
  Ref<Group> highlightImage_;
};

// Fades a white text in and out, again and again.
class TuftTextFlash : public Component {
 public:
  float alphaChangePerFrame = 0.01f, startAlpha = 0;  // a negative start delays the text
  bool startFadingIn = true;

 private:
  void OnCreated() override;
  void OnFrame() override;
  Ref<Label> text_;
  bool fadeIn_ = true;
  float textAlpha_ = 0;
};

}  // namespace game
