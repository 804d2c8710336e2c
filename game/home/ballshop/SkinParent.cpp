/*
 * Arranges the balls of one shop page in a scrolling grid and answers questions about them. The
 * index of a cell in `skins_` is its place in the grid, and TopOf turns it into a height, so
 * placing, scrolling and the test for visible cells agree. Selections go on to SkinManager, and
 * taps on balls go to the buttons below the page.
 */
#include "game/home/ballshop/SkinParent.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/ScrollArea.h"
#include "game/home/ballshop/Skin.h"
#include "game/home/ballshop/SkinButtonHolder.h"
#include "game/home/ballshop/SkinManager.h"

namespace game {

// Gives the distance from the top of the content to the middle of the cell, not to its upper edge.
// The integer division yields the row: with 3 columns, index 7 is in row 2, two steps below the
// first.
float SkinParent::TopOf(std::size_t index) const {
  return firstCell.y + static_cast<float>(index / columns) * cellStep.y;
}

void SkinParent::CreateSkin(const Template& cell, SkinData& data) {
  // The cell sits in a panel of its own. PlaceSkin moves and scales this panel, so the cell's own
  // scale stays independent of `cellScale`.
  GameObject& object = cell.Copy(scroll->Content().AddPanel("Cell", {}).Place());
  const Ref<Skin> skin = object.Get<Skin>();
  skins_.push_back(skin);
  skin->onLockedClick.Add(this, &SkinParent::OnLockedSkinClick);
  skin->Init(data);
  PlaceSkin(skins_.size() - 1);
}

void SkinParent::PlaceSkin(std::size_t index) {
  const float x = firstCell.x + static_cast<float>(index % columns) * cellStep.x;
  Transform& place = *skins_[index]->Place().Parent();
  place.Get<Rect>()->SetLayout({{0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, {x, -TopOf(index)}, {}});
  place.SetScale(cellScale);
  // Each call sets the length for its own row, so cells must be placed in rising order for the
  // last row to decide.
  scroll->SetLength(TopOf(index) + cellStep.y * 0.6f);
}
void SkinParent::PlaceSkins() {
  for (std::size_t i = 0; i < skins_.size(); ++i) PlaceSkin(i);
}

// A page without cells does not count as complete.
bool SkinParent::CheckAllUnlockedSkin() const { return !skins_.empty() && GetLockedSkinByType().empty(); }

std::vector<Ref<Skin>> SkinParent::GetLockedSkinByType() const {
  std::vector<Ref<Skin>> locked;
  std::ranges::copy_if(skins_, std::back_inserter(locked),
                       [](const Ref<Skin>& skin) { return !skin->CurrentSkinData->isUnlocked; });
  return locked;
}

void SkinParent::FindSelectedSkin() {
  const auto found = std::ranges::find_if(skins_, [](const Ref<Skin>& it) { return it->CurrentSkinData->isSelected; });
  const Ref<SkinManager> skins = SkinManager::Instance();
  if (found != skins_.end() && skins) skins->ChangeSkinSelection(**found);
}

// Waits until the layout is done.
void SkinParent::OnEnabled() {
  CallAfter(this, Seconds(0.1), [this] { ShowNewSkin(); });
}

// Takes the first such ball in page order. If there is none, the page stays where it is.
void SkinParent::ShowNewSkin() {
  const auto found = std::ranges::find_if(skins_, [](const Ref<Skin>& it) {
    return it->CurrentSkinData->isUnlocked && !it->CurrentSkinData->hasBeenSelectedSinceUnlock;
  });
  if (found != skins_.end()) ScrollTo(**found);
}

void SkinParent::UpdateSkins() {
  for (const Ref<Skin>& skin : skins_) skin->CheckSkinStatus();
}
void SkinParent::UpdateBuyInfos(SkinData& skin) {
  if (buttonHolder) buttonHolder->UpdateBuyButtons(skin);
}
void SkinParent::OnLockedSkinClick() {
  if (buttonHolder) buttonHolder->CloseSkinButtons();
}

// Finds the nearest offset that shows the cell with room around it. With a step of 200, a window
// of 800 and a cell at 1000, the room is 136 and the range is 336 to 864: offset 0 becomes 336,
// and 500 stays.
float SkinParent::OffsetFor(const Skin& cell) const {
  const auto found = std::ranges::find_if(skins_, [&](const Ref<Skin>& it) { return it.Get() == &cell; });
  if (found == skins_.end()) return scroll->Offset();
  const float top = TopOf(static_cast<std::size_t>(found - skins_.begin())), window = scroll->Area().Size().y;
  // Half the window is the limit, because more room would put the lower bound of the clamp above
  // the upper one.
  const float room = std::min(cellStep.y * 0.68f, window / 2);  // a won ball grows for a moment
  return std::clamp(scroll->Offset(), top + room - window, top - room);
}

void SkinParent::ScrollTo(const Skin& cell) {
  const float offset = OffsetFor(cell);
  // The exact comparison works because the clamp returns an offset within the range unchanged.
  if (offset != scroll->Offset()) scroll->OffsetTo(offset, 0.25f).Play(this);
}

// Judges the view as it will be after ScrollTo, so it need not wait for the scrolling to end.
std::vector<Ref<Skin>> SkinParent::LockedInViewWith(const Skin& cell) const {
  const float from = OffsetFor(cell), to = from + scroll->Area().Size().y;
  std::vector<Ref<Skin>> seen;
  for (std::size_t i = 0; i < skins_.size(); ++i) {
    // Slightly less than a full step is tested: with a step of 200, a cell at 500 covers 402 to
    // 598. Cells partly outside the view are left out.
    const float top = TopOf(i) - cellStep.y * 0.49f, below = top + cellStep.y * 0.98f;
    // The given cell counts as locked even if its data is already unlocked.
    const bool isLocked = skins_[i].Get() == &cell || !skins_[i]->CurrentSkinData->isUnlocked;
    if (isLocked && top >= from && below <= to) seen.push_back(skins_[i]);
  }
  return seen;
}

}  // namespace game
