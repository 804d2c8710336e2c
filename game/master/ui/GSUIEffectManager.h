#pragma once
#include <string>
#include <vector>

#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/data/PlayerInfo.h"

namespace game {
class RewardCounter;
class CurrencyFlyFx;

// The rewards of the second mode: they fly to their counters, are counted up and multiplied by the bet. Lies over all
// panels; GSUIEventHandler asks it.
class GSUIEffectManager : public Component {
 public:
  struct CollectItem {
    std::string type;    // "CASH"
    std::string sprite;  // "icons/coin"
    // What is shown of it rises as the pieces land. NONE: they only fly.
    PlayerInfo::ResourceType resourceType = PlayerInfo::ResourceType::NONE;
  };

  // ---- placed by the author ----
  GSEvents* events = &GSEvents::Tower();
  Ref<Transform> container;    // of effects
  Ref<CurrencyFlyFx> flights;  // over the whole screen
  std::vector<Template> effects;
  std::vector<CollectItem> collectorItems;
  Ref<RewardCounter> counter;
  Ref<GameObject> betMultiplier;  // the badge, with an ObjectActivator: "color_green", "color_purple", "reward"
  Ref<Label> textBetMultiplier;

  bool IsShowMultiplierManually = false;  // the badge stays after a counter

  void ShowEffect(const std::string& name, float seconds);
  const Template* GetEffectByName(const std::string& name) const;  // null when there is none
  void ShowEffectTagged(const std::string& tag);                   // what has that GSUIWorldTag comes to the effects
  void ShowMultiplier(bool manual);  // manual: until it is hidden; otherwise for the next counter
  void HideMultiplier();
  void ShowCounter(int amount);
  void ShowWithMultiplier(int amount, int multiplier);

  // A reward flies from a place to a counter, or to the picture that its GSUICollectorTarget names. Places are points
  // of the canvas in its units, or of the world; as a text "x;y;z". An empty one: the big counter.
  void CollectItems(const std::string& source, Ref<GameObject> target, const std::string& key, int amount,
                    bool onCanvas, bool scatter, bool pop, char separator = ';');
  void CollectItems(Vec3 source, Ref<GameObject> target, const std::string& key, int amount, bool onCanvas,
                    bool scatter, bool pop);
  // While its counter is away, as in a fight, nothing flies. Once it is back, it shows this reward, too.
  void CollectUnseen(const std::string& key, int amount);
  // One picture of its kind moves from a place to another, and is gone.
  void ShowItem(const std::string& key, const std::string& source, const std::string& target, float seconds,
                bool onCanvas, char separator = ';');

  const CollectItem* GetItem(const std::string& key) const;  // in any case of letters; null when there is none
  static Vec2 GetCanvasPosition(Vec3 worldPosition);         // where the main camera sees it

 private:
  void OnCreated() override;
  void SetBadge(const std::string& state);
  void ShowPicture();
  Vec2 badgeHome_;
  std::string flown_;    // the picture of the latest flight
  double flownAt_ = -1;  // and when it began
};

}  // namespace game
