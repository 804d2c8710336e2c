#pragma once
#include "base/Event.h"
#include "base/Routine.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/WorldV3WorldOpenModel.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace game {
class WorldV3CountryView;
class WorldV3MapView;

// The map of the whole world, which the player moves with his fingers. WorldV3Controller opens and closes it.
class WorldV3MapController : public SingletonMB<WorldV3MapController> {
 public:
  // ---- placed by the author ----
  Template map;                           // has a WorldV3MapView; is there while the map is open. None: nothing is seen
  std::vector<Ref<Button>> closeButtons;  // of the panels over it: what the back key presses first
  Vec2 cameraLookAtCountryOffset = {0, -26};  // the panel covers the lower part of the map
  Ref<Transform> homeLight;                   // turned aside while the map is open; may be missing

  const WorldV3CountryModel* PlayerCurrentCountry = nullptr;  // that he fills; set it before Show

  void Show(const WorldV3WorldOpenModel& openModel);
  void UpdateView();                                            // draws it anew; whenever a country changes hands, too
  const Ref<WorldV3MapView>& MapView() const { return view_; }  // none while the map is closed
  WorldV3CountryView* GetCountryView(const WorldV3CountryModel* country) const;  // null: not on it, or it is closed
  std::vector<WorldV3CountryView*> AllCountries() const;                         // none while the map is closed
  void SetEnabled(bool isEnabled);                                               // false: closes it
  bool IsShown() const { return static_cast<bool>(view_); }
  const WorldV3WorldOpenModel& WorldOpenModel() const { return worldOpenModel_; }  // how it was opened last
  // The player has chosen the country to fill next, or begins his quest there.
  Event<const WorldV3CountryModel&, const WorldV3WorldOpenModel&> FillCountryClick;
  Event<const WorldV3CountryModel&> QuestClick;  // he looks at what it brings
  Event<> CloseClick;                            // he has seen enough
  void GoBack();                                 // the back key
  // Something else on the screen is moved with a finger, or lies over the map: that does not move it.
  void OnMusicPlayerDrag(bool isMusicPlayerDragged);
  void OnFlightModeOpenClose(bool isOpen) { OnMusicPlayerDrag(isOpen); }

  // The player looks after one of his countries; null: he has finished. A swipe leads to the next one.
  void LookAfter(const WorldV3CountryModel* country, int direction = 0);
  void LookAfterNext(int direction);                        // 1: to the east, -1: to the west
  Event<const WorldV3CountryModel*, int> OwnCountryChange;  // the direction in which he went on; 0: he begins or ends

  // What rivals did to him: known before, and new. It opens by itself when something is new.
  void ShowActivityLogPanel(bool isAutomaticPrompt);
  void TryShowActivityLogPanel(bool isAutomaticPrompt);  // only when something is new
  void OnShieldClicked();                                // only when there is anything
  void OnActivityPanelCloseClicked();                    // he has read it
  using Entries = std::vector<WorldV3AttackLogEntryModel>;
  Event<const Entries&, const Entries&, bool> ActivityLogOpen;
  Event<> ActivityLogClose;  // it makes room for a choice, or for a reward

  // After a choice: the other countries that were offered step back, and the player's ball hops over.
  void HidePickIndicatorsExceptFor(const WorldV3CountryModel& country);
  Wait AnimateHopSkinTo(const WorldV3CountryModel& country);  // until it has landed
  // Clouds close over the map. It can be closed behind them; they stay until the object given back is destroyed.
  Ref<GameObject> PlayStartLevelTransition();

 private:
  void OnDestroyed() override { SetEnabled(false); }
  void OnFrame() override;
  bool TakesTaps() const;
  void HandleMapClick(Vec2 point);
  void HandleCountryClick(const WorldV3CountryModel& country);
  void LookAt(Vec2 point, float delay = 0);
  void ChangeLookedAfter(const WorldV3CountryModel* country, int direction);
  void TurnHomeLight(bool isMapOpen);

  Ref<WorldV3MapView> view_;
  Rotation homeLightOriginal_;
  const WorldV3CountryModel* lookedAfter_ = nullptr;
  bool isActivityLogOpen_ = false;
  WorldV3WorldOpenModel worldOpenModel_;
};

}  // namespace game
