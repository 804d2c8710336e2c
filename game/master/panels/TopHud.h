#pragma once
#include <string>

#include "game/Game.h"
#include "game/master/panels/MasterLayout.h"

namespace game {
class EventCollectionBar;
class MasterEventNavButton;
class ObjectActivator;

// What the player has, above all screens of the second mode, and the buttons beside it.
class TopHud : public Component {
 public:
  using Layout = MasterLayout;

  // ---- placed by the author; each knows the looks "normal", "ingame" and "hide" ----
  Ref<ObjectActivator> cash, star, shield, btnSetting, btnMap, btnHistory;
  Ref<Label> txtCoin, txtStar;
  Ref<EventCollectionBar> collectionBar;  // the same
  Ref<MasterEventNavButton> navButton;    // the same; in the place of the bar until the event is unlocked

  void SetLayout(const std::string& key);  // "lobby", "ingame" and so on; others change nothing
  void SetLayout(Layout layout);
  void SetupCollectionBar();  // for the present step, or hidden
  Ref<EventCollectionBar> GetCollectionBar() const { return collectionBar; }
  void SetCollectionBar(const std::string& state);  // while there is an event
  void SetNavButton(const std::string& state);      // hidden except while the event is still to come
  void OnCashChange(int amount);                    // writes it; the same for stars
  void OnStarChange(int amount);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  Layout currentLayout_ = Layout::Lobby;
};

// As many shields as the player has, three at most.
class Shield : public Component {
 public:
  std::vector<Ref<Picture>> shields;
  float missing = 0;  // how much is seen of one that the player lacks

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnShieldChanged(int amount);
};

}  // namespace game
