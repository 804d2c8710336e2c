#pragma once
#include "base/Event.h"
#include "base/Routine.h"
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// A cover for waiting. What is on it shows only while it is wholly there. Whatever is asked of it ends the fade before.
class TuftLoadingPanel : public Component {
 public:
  struct AnimationSettings {
    float duration = 0.3f;
    Ease easeType = Ease::Linear;
  };
  Ref<Group> fadeContent;  // may be missing, like the content
  Ref<GameObject> content;
  AnimationSettings fadeInSettings, fadeOutSettings;
  Event<TuftLoadingPanel&> FadeInStart, FadeInComplete, FadeOutStart, FadeOutComplete, TurnOnComplete, TurnOffComplete;

  void FadeIn();
  void FadeOut();
  void TurnOn();  // at once
  void TurnOff();

  // For routines that go on when it has faded, or is gone. Real time; they leave the content as it is.
  Routine FadeInAsync() { return FadeAsync(this, true); }
  Routine FadeOutAsync() { return FadeAsync(this, false); }

 private:
  void OnStart() override { Begin(); }
  void Begin();
  void Show(bool visible);
  float Alpha() const;
  void SetAlpha(float alpha);
  void ShowContent(bool visible);
  void EndFade();
  Tween FadeTo(float alpha, const AnimationSettings& settings);
  Routine FadeAsync(Ref<TuftLoadingPanel> self, bool in);
  Playback fade_;
  Turn asyncFade_;
  bool hasBegun_ = false;
};

}  // namespace game
