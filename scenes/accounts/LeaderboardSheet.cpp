/*
 * Fills a fixed set of lines with leaderboard rows and shows them on a sheet while the game is
 * held. Open writes the rows, takes the hold and shows the sheet; the Close button and the back
 * key go through Close, which hides it and gives the hold back. The lines are made once and reused
 * at each opening.
 */
#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/common/Game.h"
#include "game/common/helpers/GamePause.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/run/hud/PlatformLeaderboard.h"
#include "scenes/accounts/AccountTemplates.h"
#include "scenes/accounts/PhoneSheet.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {

class LeaderboardSheet : public Component, public PlatformLeaderboard::Sheet {
 public:
  struct Line {
    Ref<Picture> ground, face;
    Ref<Label> name, score;
  };
  PhoneSheet sheet;
  std::vector<Line> lines;

  void Open(const std::vector<PlatformLeaderboard::Row>& rows) override {
    // Walks the lines, not the rows: with three lines, two rows hide the third line, and of five
    // rows the first three are shown.
    for (std::size_t i = 0; i < lines.size(); ++i) {
      const bool isThere = i < rows.size();
      lines[i].ground->Object().SetActive(isThere);
      if (isThere) Fill(lines[i], rows[i]);
    }
    GamePause::Hold(GamePause::Reason::Leaderboard);  // a phone's own sheet would send the game to the background
    sheet.Open();
  }
  void Close() {
    sheet.screen->SetActive(false);
    GamePause::Release(GamePause::Reason::Leaderboard);
  }

 private:
  static void Fill(const Line& line, const PlatformLeaderboard::Row& row) {
    line.ground->SetColor(row.isPlayer ? Color::Hex("E4F0FF") : Color::White);
    line.face->SetSprite(row.picture.empty() ? "avatars/fox" : row.picture);
    PlayerProfileView::ShowName(*line.name, row.name);
    line.score->SetText(AbbrevationUtility::AbbreviateScore(static_cast<double>(row.score)));
  }
  void OnCreated() override {
    Current = this;
    AppEvents::Frame.Add(this, [this] {
      // Runs in each frame, so the sheet has to be assigned before the first one. The activity
      // test comes first, so that a closed sheet doesn't take the back press from others.
      if (sheet.screen->IsActive() && Input::TakeBackPress()) Close();
    });
  }
  void OnDestroyed() override {
    Current = nullptr;
    // The object may be destroyed while the sheet is open, and the hold would then stay. This also
    // runs for a closed sheet, so Release is called without a hold as well.
    GamePause::Release(GamePause::Reason::Leaderboard);
  }
};

LeaderboardSheet::Line AddLine(Rect& sheet, float distance) {
  Picture& ground = sheet.AddChild<Picture>("Player", Layout::Top({900, 160}, distance));
  Rect& area = ground.Area();
  Picture& face = kit::AddAvatar(area, "Face", Layout::At({0, 0.5f}, {120, 120}, {30, 0}), "avatars/fox");
  // The name takes 186 to 616 of the 900, and the score 640 to 870.
  Label& name =
      kit::AddText(area, "Name", Layout::At({0, 0.5f}, {430, 64}, {186, 0}), kit::Left(kit::Plain(48)), "", kit::Ink);
  const TextStyle digits = kit::Grouped(kit::Plain(48));
  Label& score = kit::AddText(area, "Score", Layout::At({1, 0.5f}, {230, 64}, {30, 0}), digits, "", kit::Soft);
  return {ground, face, name, score};
}

}  // namespace

void AddLeaderboardSheet(Scene& scene) {
  GameObject& object = scene.AddObject("Leaderboard");
  object.KeepBetweenScenes();
  Canvas& canvas = object.Add<Canvas>();
  LeaderboardSheet& owner = object.Add<LeaderboardSheet>();
  owner.sheet = {canvas, 930, "Leaderboard", "Spin Drop: best score"};
  Rect& area = *owner.sheet.sheet;
  // The steps equal the line height of 160, so the lines touch. They end at 710, above the button,
  // which starts at 930 - 50 - 118 = 762.
  for (const float distance : {230.0f, 390.0f, 550.0f}) owner.lines.push_back(AddLine(area, distance));
  kit::AddButton(area, "Close", Layout::Bottom({420, 118}, 50), Hue::Milk, "CLOSE").Clicked.Add([&owner] {
    owner.Close();
  });
}

}  // namespace scenes
