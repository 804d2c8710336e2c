#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/PlayerInfo.h"

namespace game {
class RewardCounter;
class CurrencyFlyFx;

// Animates the second mode's rewards: they fly to their counters, are counted up, and are multiplied by the bet. Lies
// over all panels. GSUIEventHandler calls it.
class GSUIEffectManager : public Component {
 public:
  struct CollectItem {
    std::string type;    // such as "CASH"
    std::string sprite;  // such as "icons/coin"
    // The resource whose displayed amount grows as the pictures land. NONE: no amount is displayed.
    PlayerInfo::ResourceType resourceType = PlayerInfo::ResourceType::NONE;
  };

  // ---- set in the scene ----
  GSEvents* events = &GSEvents::Tower();
  Ref<Transform> container;    // parent of effects
  Ref<CurrencyFlyFx> flights;  // covers the whole screen
  std::vector<Template> effects;
  std::vector<CollectItem> collectorItems;
  Ref<RewardCounter> counter;
  // The badge with the bet. Its ObjectActivator needs the states "color_green", "color_purple" and "reward".
  Ref<GameObject> betMultiplier;
  Ref<Label> textBetMultiplier;

  bool IsShowMultiplierManually = false;  // true: ShowCounter does not hide the badge

  void ShowEffect(const std::string& name, float seconds);
  const Template* GetEffectByName(const std::string& name) const;  // null if there is none
  void ShowEffectTagged(const std::string& tag);  // moves objects with this GSUIWorldTag into `container` for good
  void ShowMultiplier(bool manual);               // shows the badge; unless `manual`, the next ShowCounter hides it
  void HideMultiplier();
  void ShowCounter(int amount);
  void ShowWithMultiplier(int amount, int multiplier);

  // Flies a reward from `source` to `target`, or to the picture of the target's GSUICollectorTarget. `source` is a
  // position on the canvas or in the world; as a text "x;y;z". If the text is empty, the reward starts at `counter`.
  void CollectItems(const std::string& source, Ref<GameObject> target, const std::string& key, int amount,
                    bool onCanvas, bool scatter, bool pop, char separator = ';');
  void CollectItems(Vec3 source, Ref<GameObject> target, const std::string& key, int amount, bool onCanvas,
                    bool scatter, bool pop);
  // Adds a reward to the displayed amount without a flight. Call it while no open panel has this amount, as in a fight:
  // the next panel then shows the sum.
  void CollectUnseen(const std::string& key, int amount);

  const CollectItem* GetItem(const std::string& key) const;  // ignores case; null if there is none
  static Vec2 GetCanvasPosition(Vec3 worldPosition);         // projected by the main camera

  // ---- for callers outside this game ----
  // Moves one picture of this type from `source` to `target`, then removes it.
  void ShowItem(const std::string& key, const std::string& source, const std::string& target, float seconds,
                bool onCanvas, char separator = ';');

 private:
  void OnCreated() override;
  void SetBadge(const std::string& state);
  void ShowPicture();
  Vec2 badgeHome_;
  std::string flown_;    // picture of the latest flight
  double flownAt_ = -1;  // start of the latest flight
};

}  // namespace game
