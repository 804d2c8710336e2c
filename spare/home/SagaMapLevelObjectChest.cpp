/*
 * Switches between the closed and the open picture of a chest and checks that the scene supplies
 * them.
 */
#include "spare/home/SagaMapLevelObjectChest.h"

#include "engine/scene/GameObject.h"
#include "spare/home/SagaMapChestOpenningTween.h"

namespace game {

std::string SagaMapLevelObjectChest::ValidateReferences() const {
  // An empty text means no fault; the first fault found is returned.
  const std::string fault = BaseSagaMapLevelObjectChest::ValidateReferences();
  if (!fault.empty()) return fault;
  if (!chestOpenAnim || !chestClosed || !chestOpened) {
    return "missing one or more chest state visuals (_chestOpenAnim/_chestClosed/_chestOpened)";
  }
  return chestOpenAnim->Get<SagaMapChestOpenningTween>() ? ""
                                                         : "chest opening visual is missing SagaMapChestOpenningTween";
}

// Uses the three objects unchecked, so they must be set. The opening animation is off in both
// states.
void SagaMapLevelObjectChest::Show(bool opened) {
  chestClosed->SetActive(!opened);
  chestOpened->SetActive(opened);
  chestOpenAnim->SetActive(false);
  isChestOpened_ = opened;
}

}  // namespace game
