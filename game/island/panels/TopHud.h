#pragma once
#include <string>

#include "game/common/Game.h"
#include "game/island/panels/MasterLayout.h"

namespace game {
class EventCollectionBar;
class MasterEventNavButton;
class ObjectActivator;

// The resources and buttons at the upper edge of the second mode's screens.
class TopHud : public Component {
 public:
  using Layout = MasterLayout;

  // ---- set in the scene; each has the states "normal", "ingame" and "hide" ----
  Ref<ObjectActivator> cash, star, shield, btnSetting, btnMap, btnHistory;
  Ref<Label> txtCoin, txtStar;
  Ref<EventCollectionBar> collectionBar;  // of the symbol event; has only the states "normal" and "hide"
  Ref<MasterEventNavButton> navButton;    // replaces `collectionBar` until the event is unlocked; has the same states

  void SetLayout(const std::string& key);  // `key`: such as "lobby" or "ingame"; unknown keys change nothing
  void SetLayout(Layout layout);
  void SetupCollectionBar();  // shows the current step of the symbol event; hides the bar while there is no event
  Ref<EventCollectionBar> GetCollectionBar() const { return collectionBar; }
  void SetCollectionBar(const std::string& state);  // sets the bar's state; does nothing if there is no event
  // Sets the button's state. Hides the button during the lessons, and once the event is unlocked.
  void SetNavButton(const std::string& state);
  void OnCashChange(int amount);  // updates the text; the same for stars
  void OnStarChange(int amount);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  Layout currentLayout_ = Layout::Lobby;
};

// Shows the player's shields, up to three.
class Shield : public Component {
 public:
  std::vector<Ref<Picture>> shields;
  float missing = 0;  // alpha of a missing shield

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnShieldChanged(int amount);
};

}  // namespace game
