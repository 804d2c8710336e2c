#pragma once
#include "base/Event.h"
#include "base/Routine.h"
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// A cover for waiting. FadeIn shows its content once the cover is fully opaque, and FadeOut hides the content first.
// Each call ends an earlier fade.
class TuftLoadingPanel : public Component {
 public:
  struct AnimationSettings {
    float duration = 0.3f;
    Ease easeType = Ease::Linear;
  };
  Ref<Group> fadeContent;  // may be null, like `content`
  Ref<GameObject> content;
  AnimationSettings fadeInSettings, fadeOutSettings;
  Event<TuftLoadingPanel&> FadeInStart, FadeInComplete, FadeOutStart, FadeOutComplete, TurnOnComplete, TurnOffComplete;

  void FadeIn();
  void FadeOut();

  // For routines to await. They end when the fade is over or the panel is destroyed. Unlike FadeIn and FadeOut, they
  // continue while the game is paused, and leave the content as it is.
  Routine FadeInAsync() { return FadeAsync(this, true); }
  Routine FadeOutAsync() { return FadeAsync(this, false); }

  // ---- for callers outside this game ----
  void TurnOn();  // without a fade
  void TurnOff();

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
