#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {

// Has the two layouts of the navigation bar, of which the configuration chooses one. Keeps the bar above a banner, and
// tells others how far they have to make room for it.
class NavBarCanvasSwitcher : public Component {
 public:
  struct Bar {
    Ref<Group> navBarCanvas;
    Ref<Rect> rectTransform;                                        // moves up and down
    Ref<GameObject> rvIcon, RaceOver, newChallengeAvailableObject;  // badges
    Ref<Transform> challengeButtonTransform;                        // the missions' tab
  };
  Bar transparentCanvas, transparentCanvas_B;  // the old bar and the new one

  bool modifyBottomBar = true;
  float bottomModifierNoBanner = -80;           // how far it moves when there is no banner
  float bottomModifierTransparentNavBar = -80;  // and on phones whose own controls lie over the game
  float playButtonBannerOffset = 100;           // the room that others make above a banner

  Ref<Group> GetCanvasGroup();  // activates the bar
  Bar& Active();                // the only one, in a scene that has no other
  static bool ShouldUseNoBannerPosition();
  float GetPlayButtonOffset() const;
  static Vec2 GetDefaultDeltaSize() { return {0, 450}; }
  float Top();  // of the bar above the lower edge; 0 when the bar has nothing to show
  void ShowRVIcon() { Show(Active().rvIcon, true); }
  void HideRVIcon() { Show(Active().rvIcon, false); }
  void ShowRaceOverIcon() { Show(Active().RaceOver, true); }
  void HideRaceOverIcon() { Show(Active().RaceOver, false); }

  inline static Event<float> NavigationBarOffsetApplied;
  inline static bool HasAppliedNavigationBarOffset = false;
  inline static float CurrentNavigationBarOffset = 0;

 private:
  void OnCreated() override;
  static void Show(const Ref<GameObject>& badge, bool shown);
};

}  // namespace game
