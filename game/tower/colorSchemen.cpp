#include "game/tower/colorSchemen.h"

#include "engine/render/Material.h"

namespace game {

Color colorSchemen::GetSplashColor() const { return mcRef ? mcRef->Color("_MidColor") : Color::White; }

}  // namespace game
