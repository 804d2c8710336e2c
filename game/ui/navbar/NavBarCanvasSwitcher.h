#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {

// Holds the two layouts of the navigation bar; the configuration chooses one. Keeps the bar above a banner, and tells
// other parts how much room it needs.
class NavBarCanvasSwitcher : public Component {
 public:
  struct Bar {
    Ref<Group> navBarCanvas;
    Ref<Rect> rectTransform;                                        // the part that moves up and down
    Ref<GameObject> rvIcon, RaceOver, newChallengeAvailableObject;  // badges
    Ref<Transform> challengeButtonTransform;                        // of the missions' tab
  };
  Bar transparentCanvas, transparentCanvas_B;  // the old and the new layout

  bool modifyBottomBar = true;
  float bottomModifierNoBanner = -80;           // moves the bar up or down if there is no banner
  float bottomModifierTransparentNavBar = -80;  // moves the bar up or down in any case
  float playButtonBannerOffset = 100;           // room that other parts leave above a banner

  Ref<Group> GetCanvasGroup();  // also activates the bar
  Bar& Active();                // the chosen layout, or the only one that the scene has
  static bool ShouldUseNoBannerPosition();
  float GetPlayButtonOffset() const;
  static Vec2 GetDefaultDeltaSize() { return {0, 450}; }
  float Top();  // height of the bar's top above the lower edge; 0 if the bar shows nothing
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
