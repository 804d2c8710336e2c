#pragma once
#include <map>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/world/map/WorldV3MapIndicators.h"

namespace game {
struct WorldV3ContinentModel;
}

namespace scenes {

// Adds the marks to the map of the world: flags, pictures of rivals, and the quest's remaining time. Place it on the
// area that contains them.
class MapMarks : public engine::Component {
 public:
  using Country = game::WorldV3CountryModel;
  base::Event<const Country&> Click;
  // Panels over the map. Small flags and faces of rivals are hidden where a panel would cover them. Set `panels` before
  // adding marks.
  std::vector<base::Ref<engine::Rect>> panels;

  game::WorldV3UpgradeIndicatorView& AddUpgrade(const Country& country);
  game::WorldV3OpponentProfileView& AddProfile(const Country& country, const game::WorldV3PlayerModel& rival,
                                               bool isLatest);
  game::WorldV3AbstractCountryIndicatorView& AddPick(const Country& country, const game::WorldV3PlayerModel* owner,
                                                     int index);
  game::WorldV3QuestIndicatorView& AddQuest(const Country& country);
  game::WorldV3AbstractIndicatorView& AddCrown();  // over the player's ball; call it once, before all other marks

  void LiftPick(const Country& country);  // moves the mark of AddPick above the arriving ball
  void ShowProgress(const Country& country, float progress);
  // A small flag, pale while its continent is locked. Replaces the country's earlier flag.
  void ShowFlag(const Country& country, bool isOpen);
  void ShowLock(const game::WorldV3ContinentModel* continent);  // on the continent that opens next; null: no lock
  void Clear();                                                 // removes all marks except the crown

 private:
  using Mark = game::WorldV3AbstractIndicatorView;
  void MakeLayers();
  template <class T>
  T& AddMark(engine::Rect& layer, const Country& country, const std::string& name, float size);
  void MakeButton(Mark& mark);
  base::Vec2 FreePlaceFor(const Mark& mark) const;
  void ClearAround(const Mark& mark);

  base::Ref<engine::Rect> flags_, faces_, top_;  // layers, from back to front
  std::vector<base::Ref<Mark>> all_;
  std::map<const Country*, base::Ref<Mark>> picks_, lands_;  // lands_: small flags
  base::Ref<Mark> lock_, quest_;
};

}  // namespace scenes
