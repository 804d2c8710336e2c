#pragma once
#include "game/config/BallConfigs.h"
#include "game/config/LevelEndConfigs.h"
#include "game/config/LookConfigs.h"
#include "game/config/ModeConfigs.h"
#include "game/config/SoundConfigs.h"
#include "game/config/TowerConfigs.h"
