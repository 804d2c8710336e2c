#include "game/run/finish/BonusEndCloseTypeSwitch.h"

#include "engine/scene/GameObject.h"
#include "game/common/config/LevelEndConfigs.h"

namespace game {

void BonusEndCloseTypeSwitch::Setup() {
  const int type = Config<BonusEndContinue>().CloseType;
  if (type0) type0->SetActive(type != 1);
  if (type1) type1->SetActive(type == 1);
}

}  // namespace game
