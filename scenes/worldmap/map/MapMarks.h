#pragma once
#include <map>
#include <vector>

#include "base/Event.h"
#include "game/Game.h"

namespace game {
struct WorldV3ContinentModel;
struct WorldV3CountryModel;
struct WorldV3PlayerModel;
}  // namespace game

namespace scenes {

class MapMark;

// The flags, faces and clocks on the map of the world: part of the interface, but each stays over its country and
// shrinks with the distance. On the area that they lie in.
class MapMarks : public engine::Component {
 public:
  using Country = game::WorldV3CountryModel;
  base::Event<const Country&> Click;
  base::Ref<engine::Rect> panel;  // lies over the map: flags and faces are not seen half under it

  void ShowOwn(const Country& country, bool popsUp);  // tells whether it can be upgraded
  void Highlight(const Country* country);             // of the own ones; null: none
  void ShowFilling(const Country& country, float progress, bool hasCrown);
  void ShowRival(const Country& country, const game::WorldV3PlayerModel& rival, bool isLast);
  void ShowFlag(const Country& country, bool isOpen);  // pale when its continent is still locked
  void ShowPick(const Country& country, const game::WorldV3PlayerModel* owner, int index);
  void HidePick(const Country& country);
  void LiftPick(const Country& country);                        // the ball comes to its place
  void ShowQuest(const Country& country);                       // with the time that is left
  void ShowLock(const game::WorldV3ContinentModel* continent);  // that opens next; null: none
  void Clear();

 private:
  void OnCreated() override;
  MapMark& AddMark(engine::Rect& layer, const Country& country, const std::string& name, float size);
  void MakeButton(MapMark& mark, const Country& country);
  base::Vec2 FreePlaceFor(const MapMark& mark) const;
  void ClearAround(const MapMark& mark);

  base::Ref<engine::Rect> flags_, faces_, top_;  // one over the other
  std::vector<base::Ref<MapMark>> all_;
  std::map<const Country*, base::Ref<MapMark>> own_, picks_;
  base::Ref<MapMark> highlighted_, lock_;
};

}  // namespace scenes
