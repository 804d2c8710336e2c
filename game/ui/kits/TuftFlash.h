#pragma once
#include <functional>

#include "game/Game.h"

namespace game {

// Lights its picture up when told to, also while the game is paused.
class TuftFlash : public Component {
 public:
  float flashUp = 0.2f, flashDown = 0.7f, maxAlpha = 0.4f;

  void Highlight(std::function<void()> onFlashInComplete = {});  // calls back when it is brightest
  void ChangeImageColor(Color color);                            // the light keeps the colour that it had at first

  // A copy that lies on a picture and adds its light to it, as much as this group shows of it; nothing at first.
  static Group& AddHighlight(Picture& templateImage);

 private:
  void OnCreated() override;
  void OnDestroyed() override;
  Ref<Picture> templateImage_;
  Ref<Group> highlightImage_;
};

// Lets a white text come and go.
class TuftTextFlash : public Component {
 public:
  float alphaChangePerFrame = 0.01f, startAlpha = 0;  // below 0 it comes later
  bool startFadingIn = true;

 private:
  void OnCreated() override;
  void OnFrame() override;
  Ref<Label> text_;
  bool fadeIn_ = true;
  float textAlpha_ = 0;
};

}  // namespace game
