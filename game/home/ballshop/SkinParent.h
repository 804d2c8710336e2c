#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/run/ballskins/SkinData.h"

namespace engine {
class ScrollArea;
}

namespace game {
class Skin;
class SkinButtonHolder;

// A page of the shop, with rows of balls.
class SkinParent : public Component {
 public:
  // ---- set in the scene ----
  ESkinType m_SkinType = ESkinType::CURRENCY;
  Ref<SkinButtonHolder> buttonHolder;
  Ref<engine::ScrollArea> scroll;
  // Centre of the first cell, measured from the middle of the page's upper edge, and the distance between cells. Y
  // points down.
  Vec2 firstCell, cellStep;
  std::size_t columns = 3;
  float cellScale = 1;

  const std::vector<Ref<Skin>>& Skins() const { return skins_; }
  void CreateSkin(const Template& cell, SkinData& skin);
  void PlaceSkins();  // call when columns or cells have changed
  bool CheckAllUnlockedSkin() const;
  std::vector<Ref<Skin>> GetLockedSkinByType() const;
  void FindSelectedSkin();
  void UpdateSkins();
  void UpdateBuyInfos(SkinData& skin);
  void OnLockedSkinClick();
  void ScrollTo(const Skin& cell);
  // This ball, and the locked balls that are fully visible after scrolling to it.
  std::vector<Ref<Skin>> LockedInViewWith(const Skin& cell) const;

 private:
  void OnEnabled() override;
  void ShowNewSkin();  // scrolls to an unlocked ball that the player has not used yet
  float TopOf(std::size_t index) const;
  void PlaceSkin(std::size_t index);
  float OffsetFor(const Skin& cell) const;
  std::vector<Ref<Skin>> skins_;
};

}  // namespace game
