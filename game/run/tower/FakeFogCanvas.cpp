#include "game/run/tower/FakeFogCanvas.h"

#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Picture.h"
#include "game/common/config/LookConfigs.h"

namespace game {

void FakeFogCanvas::OnCreated() {
  if (!Config<ImprovedGraphicsConfig>().UseFog()) Object().SetActive(false);
}

void FakeFogCanvas::OnLateFrame() {
  if (image && referenceMaterial) image->SetColor(referenceMaterial->Color("_MidColor").WithAlpha(alpha));
}

}  // namespace game
