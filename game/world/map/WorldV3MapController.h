#pragma once
#include "base/Event.h"
#include "base/Routine.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/WorldV3WorldOpenModel.h"
#include "game/world/state/WorldV3StateModel.h"

namespace game {
class WorldV3CountryView;
class WorldV3MapView;

// The map of the whole world. WorldV3Controller opens and closes it.
class WorldV3MapController : public SingletonMB<WorldV3MapController> {
 public:
  // ---- set in the scene ----
  Template map;  // has a WorldV3MapView; copied each time the map opens. Unset: nothing is shown
  std::vector<Ref<Button>> closeButtons;      // of the panels over the map; the back key presses them first
  Vec2 cameraLookAtCountryOffset = {0, -26};  // a panel covers the lower part of the map
  Ref<Transform> homeLight;  // the home screen's light, turned aside while the map is open; may be null

  const WorldV3CountryModel* PlayerCurrentCountry = nullptr;  // the country that is being filled; set it before Show

  void Show(const WorldV3WorldOpenModel& openModel);
  void UpdateView();  // redraws the map; call it when a country changes its owner
  const Ref<WorldV3MapView>& MapView() const { return view_; }                   // null while the map is closed
  WorldV3CountryView* GetCountryView(const WorldV3CountryModel* country) const;  // null: not on the map, or closed
  std::vector<WorldV3CountryView*> AllCountries() const;                         // empty while the map is closed
  void SetEnabled(bool isEnabled);  // false: closes the map; to open it, call Show
  bool IsShown() const { return static_cast<bool>(view_); }
  const WorldV3WorldOpenModel& WorldOpenModel() const { return worldOpenModel_; }  // of the last Show
  // The player taps the country to fill next, or starts the quest in this country. If a rival with shields owns the
  // country, the tap only breaks one shield, and the player can choose again.
  Event<const WorldV3CountryModel&, const WorldV3WorldOpenModel&> FillCountryClick;
  Event<const WorldV3CountryModel&> QuestClick;  // the player looks at the quest
  Event<> CloseClick;                            // the player closes the map
  void GoBack();                                 // call for the back key

  // Shows the panel of one of the player's countries; null: closes it. A swipe leads to the next country.
  void LookAfter(const WorldV3CountryModel* country, int direction = 0);
  void LookAfterNext(int direction);                        // 1: to the east, -1: to the west
  Event<const WorldV3CountryModel*, int> OwnCountryChange;  // 1, -1: as in LookAfterNext; 0: the panel opens or closes

  // Opens the activity log, which shows what rivals did to the player. `isAutomaticPrompt`: the game opens it, not the
  // player. This also happens before a choice if the player has lost a country.
  void ShowActivityLogPanel(bool isAutomaticPrompt);
  void TryShowActivityLogPanel(bool isAutomaticPrompt);  // shows the activity log if it has new entries
  void OnActivityPanelCloseClicked();                    // call when the player closes the activity log
  using Entries = std::vector<WorldV3AttackLogEntryModel>;
  Event<const Entries&, const Entries&, bool> ActivityLogOpen;  // old entries, new entries, isAutomaticPrompt
  Event<> ActivityLogClose;  // the panel must close: a choice or a reward needs its place

  // Ends the choice of a country: hides the marks of the other offered countries.
  void HidePickIndicatorsExceptFor(const WorldV3CountryModel& country);
  // Moves the player's ball to the country. The returned wait ends when the ball has landed.
  Wait AnimateHopSkinTo(const WorldV3CountryModel& country);
  // Covers the map with clouds. The caller may then close the map: the clouds stay until the returned object is
  // destroyed.
  Ref<GameObject> PlayStartLevelTransition();

  // ---- for callers outside this game ----
  void OnShieldClicked();  // shows the activity log if it has entries
  // Call when another control is dragged or covers the map: touches no longer move or zoom the map. Taps on countries
  // still work.
  void OnMusicPlayerDrag(bool isMusicPlayerDragged);
  void OnFlightModeOpenClose(bool isOpen) { OnMusicPlayerDrag(isOpen); }

 private:
  void OnDestroyed() override { SetEnabled(false); }
  void OnFrame() override;
  bool TakesTaps() const;
  void HandleMapClick(Vec2 point);
  void HandleCountryClick(const WorldV3CountryModel& country);
  void LookAt(Vec2 point, float delay = 0);
  void ChangeLookedAfter(const WorldV3CountryModel* country, int direction);
  void TurnHomeLight(bool isMapOpen);
  void TellLostCountries();

  Ref<WorldV3MapView> view_;
  Rotation homeLightOriginal_;
  const WorldV3CountryModel* lookedAfter_ = nullptr;
  WorldV3WorldOpenModel worldOpenModel_;
};

}  // namespace game
