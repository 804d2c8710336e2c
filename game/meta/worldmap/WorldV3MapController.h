#pragma once
#include "base/Event.h"
#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/WorldV3WorldOpenModel.h"

namespace game {
class WorldV3MapView;

// The map of the whole world, which the player moves with his fingers. WorldV3Controller opens and closes it.
class WorldV3MapController : public SingletonMB<WorldV3MapController> {
 public:
  Template map;  // placed by the author: has a WorldV3MapView, and is there while the map is open; none: nothing is seen

  const WorldV3CountryModel* PlayerCurrentCountry = nullptr;  // that he fills; set it before Show

  void Show(const WorldV3WorldOpenModel& openModel);
  void SetEnabled(bool isEnabled);  // false: closes it
  bool IsShown() const { return static_cast<bool>(view); }
  // The player has chosen the country to fill next, or begins his quest there.
  Event<const WorldV3CountryModel&, const WorldV3WorldOpenModel&> FillCountryClick;
  Event<const WorldV3CountryModel&> OwnCountryClick;  // he looks after it
  Event<> CloseClick;                                 // he has seen enough

  // After a choice: the other countries that were offered step back, and the player's ball hops over.
  void HidePickIndicatorsExceptFor(const WorldV3CountryModel& country);
  void AnimateHopSkinTo(const WorldV3CountryModel& country);
  // Clouds close over the map. It can be closed behind them; they stay until the object given back is destroyed.
  Ref<GameObject> PlayStartLevelTransition();

 private:
  void OnDestroyed() override { SetEnabled(false); }
  void UpdateView();
  void HandleMapClick(Vec2 point);
  void HandleCountryClick(const WorldV3CountryModel& country);

  Ref<WorldV3MapView> view;
  WorldV3WorldOpenModel worldOpenModel;
};

}  // namespace game
