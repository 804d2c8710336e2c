#pragma once
#include <map>
#include <vector>

#include "base/Event.h"
#include "game/Game.h"
#include "game/meta/worldmap/map/WorldV3MapIndicators.h"

namespace game {
struct WorldV3ContinentModel;
}

namespace scenes {

// Builds the flags, faces and clocks on the map of the world. On the area that they lie in.
class MapMarks : public engine::Component {
 public:
  using Country = game::WorldV3CountryModel;
  base::Event<const Country&> Click;
  std::vector<base::Ref<engine::Rect>> panels;  // lie over the map: flags and faces are not seen half under them

  game::WorldV3UpgradeIndicatorView& AddUpgrade(const Country& country);
  game::WorldV3OpponentProfileView& AddProfile(const Country& country, const game::WorldV3PlayerModel& rival,
                                               bool isLatest);
  game::WorldV3AbstractCountryIndicatorView& AddPick(const Country& country, const game::WorldV3PlayerModel* owner,
                                                     int index);
  game::WorldV3QuestIndicatorView& AddQuest(const Country& country);
  game::WorldV3AbstractIndicatorView& AddCrown();  // over the player's ball; once, before all others

  void LiftPick(const Country& country);  // the ball comes to its place
  void ShowProgress(const Country& country, float progress);
  // Small, and pale when its continent is still locked; in place of the one before.
  void ShowFlag(const Country& country, bool isOpen);
  void ShowLock(const game::WorldV3ContinentModel* continent);  // that opens next; null: none
  void Clear();                                                 // all but the crown

 private:
  using Mark = game::WorldV3AbstractIndicatorView;
  void MakeLayers();
  template <class T>
  T& AddMark(engine::Rect& layer, const Country& country, const std::string& name, float size);
  void MakeButton(Mark& mark);
  base::Vec2 FreePlaceFor(const Mark& mark) const;
  void ClearAround(const Mark& mark);

  base::Ref<engine::Rect> flags_, faces_, top_;  // one over the other
  std::vector<base::Ref<Mark>> all_;
  std::map<const Country*, base::Ref<Mark>> picks_, lands_;  // the latter: small flags
  base::Ref<Mark> lock_, quest_;
};

}  // namespace scenes
