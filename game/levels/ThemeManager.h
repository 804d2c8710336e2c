#pragma once
#include <vector>

#include "game/Game.h"
#include "game/levels/LevelType.h"

namespace game {
struct ColorTheme;
struct ColorThemeConfig;

// Gives a level colours of its own: boss, bonus and mission levels, and those that bring a theme.
class ThemeManager : public Component {
 public:
  inline static Ref<ThemeManager> Instance;

  const ColorTheme* colorTheme = nullptr;  // in use, or null
  bool used = false;
  Color green;

  void SetColorTheme(const ColorTheme* theme);
  void SelectColorTheme(int index, const std::vector<const ColorTheme*>& themes, LevelType type, bool additionalItems);
  void ApplyColorsNow();
  Color GetSplashColor() const;
  Color GetPlatformColor() const;
  Color GetGreenColor() const { return green; }
  void PrepareForNewLevel();
  void SuspendForLevelTransition();
  void RebindPlayerSkin();

 protected:
  void OnCreated() override;
  void OnDestroyed() override;
};

}  // namespace game
