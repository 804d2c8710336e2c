#include "game/master/base/VortelBase.h"

#include "base/Log.h"

namespace game {

static void Missing() { NotBuilt("the island of the second mode"); }

void VortelBase::Reset() { Missing(); }
void VortelBase::Build(int) { Missing(); }
void VortelBase::Block(bool) { Missing(); }
void VortelBase::Attack(int) { Missing(); }
void VortelBase::Steal() { Missing(); }
void VortelBase::RVDone(bool) { Missing(); }

}  // namespace game
