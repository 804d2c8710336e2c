#pragma once
#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// Holds the two layouts of the navigation bar; the configuration chooses one. Places the bar above the banner advert,
// and tells other parts how far they have to move up for the banner.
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
  float bottomModifierNoBanner = -80;           // moves the bar if the configuration disables banners; below 0: down
  float bottomModifierTransparentNavBar = -80;  // moves the bar in any case; below 0: down
  float playButtonBannerOffset = 100;           // how far other parts move up if the configuration enables banners

  Ref<Group> GetCanvasGroup();  // also activates the bar
  Bar& Active();                // the chosen layout, or the only one that the scene has
  static bool ShouldUseNoBannerPosition();
  float GetPlayButtonOffset() const;
  static Vec2 GetDefaultDeltaSize() { return {0, 450}; }
  // Height of the bar's top above the safe area's lower edge, also of a hidden bar. 0 while `rectTransform` is
  // inactive.
  float Top();
  void ShowRVIcon() { Show(Active().rvIcon, true); }
  void HideRVIcon() { Show(Active().rvIcon, false); }
  void ShowRaceOverIcon() { Show(Active().RaceOver, true); }
  void HideRaceOverIcon() { Show(Active().RaceOver, false); }

  inline static Event<float> NavigationBarOffsetApplied;
  inline static bool HasAppliedNavigationBarOffset = false;
  inline static float CurrentNavigationBarOffset = 0;

 private:
  void OnCreated() override;
  void Publish(float offset);
  void MakeRoom(bool hasBanner);  // the bar lies lower while the network has no banner
  static void Show(const Ref<GameObject>& badge, bool shown);

  bool hasRoom_ = true;  // for a banner, if the configuration allows any
};

}  // namespace game
