/*
 * Edits live game settings through a list of rows. Build creates the panel, and AddRows gives each
 * row a Control: a pair of functions that copy a variable into the widget and back. Init runs the
 * first of each pair; SetData runs the second ones in row order when SAVE arrives. The functions
 * refer directly to members of ChunkSetting and PlayerInfo, so a saved row changes the running
 * game at once.
 */
#include "debugger/PanelDebugController.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "game/island/rounds/ChunkSetting.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "scenes/kit/Kit.h"

namespace debugger {

namespace {
// AddTemplate registers the panel under this name, and Open looks it up and requests it by the
// same name, so they have to agree.
constexpr const char* name = "PanelDebug";
constexpr float rowHeight = 100;

// Leaves `number` untouched on failure. "3000000000" is refused because it exceeds the range of
// int.
bool Read(const std::string& text, int& number) {
  const auto read = base::ParseWhole(text);
  const bool fits = read && std::in_range<int>(*read);
  if (fits) number = static_cast<int>(*read);
  return fits;
}
bool Read(const std::string& text, float& number) {
  const auto read = base::ParseNumber(text);
  // A value too large for a float becomes infinity in the cast and is refused.
  const bool fits = read && std::isfinite(static_cast<float>(*read));
  if (fits) number = static_cast<float>(*read);
  return fits;
}
}  // namespace

void PanelDebugController::AddTemplate() { Templates().Add(name, &PanelDebugController::Build); }

void PanelDebugController::Open() {
  for (const Ref<GSUIEventHandler>& handler : All<GSUIEventHandler>()) {
    if (handler->events != &GSEvents::Tower()) continue;
    auto& known = handler->containerPrefabs;
    // Lists the template once per handler, so opening the panel again adds no duplicate.
    if (std::ranges::find(known, name, &Template::Name) == known.end()) known.push_back(Template::Named(name));
    return Send("UI", "OPEN", name);
  }
  LogWarning("This panel opens only in the second mode.");
}

// The widgets are filled only here, so later changes in the game do not show up in an open panel.
void PanelDebugController::Init(const std::vector<std::string>&) {
  for (const Control& control : controls_) control.show();
}

void PanelDebugController::SetData(const std::vector<std::string>& arguments) {
  if (arguments.at(0) != "SAVE") return;
  PlayerInfo& player = PlayerInfo::Instance();
  // Has to be read before the controls save, because they change both the amount and the maximum.
  const bool isFull = player.energyResource.amount >= player.energyMax;
  if (isFull) player.lastEnergyUpdate = Date::UtcNow();  // energy that the tester takes away starts to refill now
  // Stops at the first row that fails: with "abc" in "Disk gap", the six rows above it are already
  // changed and those below are not.
  if (std::ranges::all_of(controls_, [](const Control& control) { return control.save(); })) {
    player.SaveData(false);
  }
}

// ---- layout ----

void PanelDebugController::AddRows(Rect& content) {
  int rows = 0;
  const auto addRow = [&](const char* label) -> Rect& {
    // Rows are 90 high and start 100 apart, so the third one begins at 200.
    Rect& row = content.AddPanel(label, Layout::Top({900, rowHeight - 10}, rowHeight * static_cast<float>(rows++)));
    kit::AddText(row, "Text", Layout::At({0, 0.5f}, {480, 60}, {16, 0}), kit::Left(kit::Plain(38)), label, kit::Ink);
    return row;
  };
  const auto addField = [&](const char* label, std::function<std::string()> read,
                            std::function<bool(const std::string&)> write) {
    Rect& ground = kit::AddRow(addRow(label), "Field", Layout::At({1, 0.5f}, {370, 84}, {0, 0}), Hue::Lagoon);
    TextField& field = ground.AddChild<TextField>(label, Layout::Fill(22));
    // Runs long after AddRows has returned. The references lead to widgets and to members of the
    // two shared instances, not to locals of AddRows; `label` is kept as a bare pointer and
    // therefore has to be a literal.
    const auto save = [this, label, &field, write = std::move(write)] {
      const bool isNumber = write(field.Text());
      if (!isNumber)
        LogWarning("{}: \"{}\" is not a number, and is ignored for \"{}\"", LogName(), field.Text(), label);
      return isNumber;
    };
    controls_.push_back({[&field, read = std::move(read)] { field.SetText(read()); }, save});
  };
  const auto add = [&](const char* label, auto& number) {
    addField(
        label, [&number] { return Format("{}", number); },
        [&number](const std::string& text) { return Read(text, number); });
  };
  const auto addResource = [&](const char* label, Resource& resource) {
    const auto write = [&resource](const std::string& text) {
      int amount = 0;
      if (!Read(text, amount)) return false;
      resource.Add(amount, true);
      // updates the counters even if only the maximum has changed
      resource.OnVisibleChange.Raise(std::max(resource.visibleAmount, 0));
      resource.UpdateVisibleAmount();
      return true;
    };
    addField(label, [&resource] { return Format("{}", resource.amount); }, write);
  };
  const auto addFlag = [&](const char* label, bool& value) {
    Toggle& toggle = addRow(label).AddChild<Toggle>("Switch", Layout::At({1, 0.5f}, {152, 84}, {20, 0}));
    // Assigns first, then returns true: a switch has no text that could fail, so it never stops a
    // save.
    controls_.push_back({[&] { toggle.SetOn(value); }, [&] { return value = toggle.IsOn(), true; }});
  };

  ChunkSetting& tower = ChunkSetting::Instance();
  add("Difficulty begin", tower.difficultyBegin);
  add("Difficulty easy", tower.difficultyEasy);
  add("Difficulty mid", tower.difficultyMid);
  add("Difficulty hard", tower.difficultyHard);
  add("Min rotation", tower.minRotation);
  add("Max rotation", tower.maxRotation);
  add("Disk gap", tower.diskGap);
  add("Chunk gap", tower.chunkGap);
  add("Min disks", tower.minDiskAmount);
  add("Max disks", tower.maxDiskAmount);
  add("Collectibles", tower.collectibleAmount);
  add("Auto-play speed", tower.autoPlayMaxSpeed);
  add("Disks for a token", tower.autoPlayTokenPassAmount);
  PlayerInfo& player = PlayerInfo::Instance();
  // Comes before "Energy", so the new maximum is already set when the amount is saved.
  add("Energy max", player.energyMax);
  addResource("Energy", player.energyResource);
  add("Energy time (min)", player.energyTime);
  addResource("Cash", player.cashResource);
  addFlag("Ends on the wheel", tower.IsFinishDiskLuck);
  addFlag("Ends with its chunk", tower.IsEndChunkStay);
  addFlag("Unlimited energy", player.IsUnlimitedEnergy);
  addResource("Tokens", player.tokenResource);
}

void PanelDebugController::Build(GameObject& object) {
  auto& controller = object.Add<PanelDebugController>();
  GSUIPanel& panel = object.Add<GSUIPanel>();
  panel.controller = controller;
  panel.IsReused = false;
  panel.HasBack = true;
  Rect& screen = object.Add<Canvas>().SafeArea();
  Rect& window = kit::AddPanel(screen, "Window", {{0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}, {}, {1000, -240}}, "Tower");
  ScrollArea& list = window.AddChild<ScrollArea>("List", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 50}, {-60, -280}});
  controller.AddRows(list.Content());
  // Each row has added exactly one control, so 21 controls give a length of 2100. This has to
  // follow AddRows, which fills the list.
  list.SetLength(rowHeight * static_cast<float>(controller.controls_.size()));
  kit::AddButton(window, "Save", Layout::Bottom({420, 130}, 36), Hue::Leaf, "SAVE")
      .Clicked.Add(&controller, &PanelDebugController::OnSaveClick);
  kit::AddCloseButton(window).Clicked.Add(&controller, [] { Send("UI", "CLOSE"); });
}

}  // namespace debugger
