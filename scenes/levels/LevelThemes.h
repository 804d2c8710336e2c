#pragma once

namespace game {
struct ColorThemeConfig;
}

namespace scenes {

const game::ColorThemeConfig& LevelThemes();  // colours of boss, bonus and mission levels

}  // namespace scenes
