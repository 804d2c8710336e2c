#include "spare/world/Minimap.h"

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Rect.h"
#include "sdk/analytics/DeviceUtils.h"

namespace game {

void Minimap::OnCreated() {
  if (instance_ && instance_ != this) return Object().Destroy();
  instance_ = *this;
}
void Minimap::Initialize() {
  Object().SetActive(true);
  mask->SetActive(true);
}
void Minimap::OnEnabled() {
  if (sdk::DeviceUtils::HasBottomSafeArea()) offsetBanner = 82;
  Rect& area = *Get<Rect>();
  area.SetPosition({area.Position().x, offsetBanner});
}

void MinimapCamera::Enable() {
  LogInfo("XX MinimapCamera.Enable");
  Object().SetActive(true);
}
void MinimapCamera::Disable() {
  LogInfo("XX MinimapCamera.Disable");
  Object().SetActive(false);
}

}  // namespace game
