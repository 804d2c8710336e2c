#include "game/master/VortelMaster.h"

#include "base/Log.h"

namespace game {

static void Missing() { NotBuilt("the controller of the second mode"); }

void VortelMaster::SetMode(const std::string&, float) { Missing(); }
void VortelMaster::Play() { Missing(); }
void VortelMaster::Pause(bool) { Missing(); }
void VortelMaster::Resume() { Missing(); }
void VortelMaster::Reset() { Missing(); }
void VortelMaster::ResetLost() { Missing(); }
void VortelMaster::ResetPosition() { Missing(); }
void VortelMaster::ToggleAutoPlay(bool) { Missing(); }
void VortelMaster::CheckStartPopups() { Missing(); }
void VortelMaster::SetValue(const std::string&, int, int) { Missing(); }
void VortelMaster::Revenge(const std::string&) { Missing(); }
void VortelMaster::AfterIS(bool, const std::string&) { Missing(); }

}  // namespace game
