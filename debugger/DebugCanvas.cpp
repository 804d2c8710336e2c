#include "debugger/DebugCanvas.h"

#include "debugger/AccessProcess.h"
#include "debugger/CheatsManager.h"
#include "debugger/DebugCommands.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "game/levels/LevelScriptableObject.h"
#include "game/run/ball/mc.h"
#include "game/run/tower/LevelManager.h"
#include "scenes/kit/Kit.h"

namespace debugger {

void DebugCanvas::AddTo(Rect& screen) {
  DebugCanvas& canvas = screen.AddPanel("Level tools", Layout::Fill()).Object().Add<DebugCanvas>();
  canvas.tools_ = canvas.Object().Add<Group>();
  Rect& area = canvas.tools_->Area();
  const auto add = [&](const char* name, float height, const char* glyph) -> Button& {
    return kit::AddRoundButton(area, name, Layout::At({0, 0}, {96, 96}, {22, height}), Hue::Milk, glyph);
  };
  add("Play by itself", 520, "glyphs/play").Clicked.Add(DebugCommands::AutoPlay);
  add("Win", 410, "glyphs/check-fat").Clicked.Add(DebugCommands::Skip);
  canvas.level_ = kit::AddText(area, "Level file", Layout::TopLeft({360, 40}, {20, 8}), kit::Left(kit::Title(28)));
}

void DebugCanvas::OnFrame() {
  const bool isSeen = AccessProcess::ShowsEntries() && CheatsManager::Ball();
  tools_->SetAlpha(isSeen ? 1 : 0);
  tools_->SetInteractable(isSeen);
  tools_->SetBlocksTouches(isSeen);
  if (!isSeen) return;
  const LevelScriptableObject* level = LevelManager::Instance() ? LevelManager::Instance()->CurrentLevelSO() : nullptr;
  level_->SetText(level ? level->name : "");
}

}  // namespace debugger
